#pragma once

#include <QLibrary>

/// The functions of a system library that is opened when it is wanted: one that is linked is loaded at every start.
struct LateLibrary {
    QLibrary library;
    /// Whether everything that was resolved is there.
    bool complete = true;

    LateLibrary(const QString& name, int version) : library(name, version) {}

    template <class Function>
    Function resolve(const char* name)
    {
        const QFunctionPointer function = library.resolve(name);
        complete = complete && function;
        return reinterpret_cast<Function>(function);
    }
};
