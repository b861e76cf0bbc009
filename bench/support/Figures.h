#pragma once

#include <QCoreApplication>
#include <QList>

double median(QList<double> values);

/// The memory of a process and of all that it has started, without the files that they share with other programs.
double memoryInMegabytes(qint64 process = QCoreApplication::applicationPid());
