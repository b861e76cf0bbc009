#pragma once

#include <QStringList>

#include <string>
#include <vector>

/// What this process becomes at its end: another program of the same folder. That one gets the variables that this one
/// was started with, without those that it has set for itself.
class Successor {
public:
    /// Before anything sets a variable.
    Successor();

    /// After everything has been saved and let go. `token` is the start token, if any. Returns only when it fails.
    void become(const char* program, const QStringList& arguments = {}, const QByteArray& token = {}) const;

private:
    std::vector<std::string> variables_;
};
