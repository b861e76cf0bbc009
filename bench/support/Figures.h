#pragma once

#include <QCoreApplication>
#include <QList>

double median(QList<double> values);

/// Their share depends on how the system has cached them, and is given back when memory is short.
enum class MappedFiles { LeftOut, Counted };

/// The memory of a process and of all that it has started, with shared pages counted once.
double memoryInMegabytes(qint64 process = QCoreApplication::applicationPid(), MappedFiles files = MappedFiles::LeftOut);
