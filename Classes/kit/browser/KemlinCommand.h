#pragma once

#include "kit/browser/InvokedUrlCommand.h"

/// A class of commands that pages can call. One object serves all the commands of its class from one web view.
class KemlinCommand {
public:
    virtual ~KemlinCommand() = default;

    /// False when the class has no such method. The engine hands method names over in lower case.
    virtual bool perform(const InvokedUrlCommand& command) = 0;
};
