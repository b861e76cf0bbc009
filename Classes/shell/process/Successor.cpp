/*
 * Copies the environment at construction and later replaces the running process with another
 * program that gets this copy, so variables set in between do not reach it. Open descriptors and
 * child processes would outlive that switch, which is why they are dealt with just before it.
 */
#include "process/Successor.h"

#include "process/StartToken.h"

#include <sys/wait.h>
#include <unistd.h>

namespace {

/// The web engine's processes end when what ties them to this one is closed, and are then taken leave of: the successor
/// would not know them.
void letGoOfEverything()
{
    constexpr int kFirstAfterStandardError = 3;
    constexpr int kLongestWaitMs = 1000;
    close_range(kFirstAfterStandardError, ~0U, 0);
    // `waitpid` gives 0 while children still run and -1 once none is left, so the wait ends early,
    // or after about a second: 1000 rounds of 1 ms.
    for (int waited = 0; waited < kLongestWaitMs && waitpid(-1, nullptr, WNOHANG) >= 0; ++waited)
        usleep(1000);
}

// The pointers lead into `texts`, which must stay alive and unchanged while they are used.
// `execve` finds the end of each array by the closing null.
std::vector<char*> pointersTo(std::vector<std::string>& texts)
{
    std::vector<char*> pointers;
    for (std::string& text : texts)
        pointers.push_back(text.data());
    pointers.push_back(nullptr);
    return pointers;
}

} // namespace

Successor::Successor()
{
    for (char** variable = environ; *variable; ++variable)
        variables_.emplace_back(*variable);
}

void Successor::become(const char* program, const QStringList& arguments, const QByteArray& token) const
{
    const QString folder = QFileInfo(QFile::symLinkTarget("/proc/self/exe")).path();
    std::vector<std::string> words{QFile::encodeName(folder + '/' + program).toStdString()};
    for (const QString& argument : arguments)
        words.push_back(argument.toStdString());
    std::vector<std::string> variables = variables_;
    if (!token.isEmpty())
        variables.push_back(std::string(StartToken::kVariable) + '=' + token.toStdString());
    letGoOfEverything();
    execve(words.front().c_str(), pointersTo(words).data(), pointersTo(variables).data());
}
