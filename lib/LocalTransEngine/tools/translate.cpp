#include "engine/TransEngineApi.h"
#include "engine/config/Switches.h"

#include <iostream>

namespace {

constexpr char kUsage[] = R"(Usage: kemlin-translate DATA-FOLDER [PAIR] [-SWITCH VALUE...]...

Translates standard input line by line with the unpacked pack in DATA-FOLDER. Without a PAIR (c2e, e2c, ...) each line
goes from Chinese to English or from English to Chinese, whichever it looks like.

With "-v 2" every step is told on standard error. Switches replace values of the pack's configuration:
)";

} // namespace

int main(int argc, char** argv)
{
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    if (arguments.empty() || arguments.front().starts_with('-')) {
        std::cerr << kUsage << trans::Switches::explain();
        return 2;
    }
    const bool hasPair = arguments.size() > 1 && !arguments[1].starts_with('-');
    const auto switches = std::span(arguments).subspan(hasPair ? 2 : 1);

    trans::TransEngineApi engine(arguments.front());
    for (const std::string& pair : hasPair ? std::vector{arguments[1]} : std::vector<std::string>{"c2e", "e2c"}) {
        if (const trans::Status status = engine.loadPair(pair, switches); status != trans::Status::Ok) {
            std::cerr << "kemlin-translate: " << pair << ": " << trans::describe(status) << '\n';
            return 1;
        }
    }
    for (std::string line; std::getline(std::cin, line);) {
        const trans::Translation translation =
            hasPair ? engine.translate(line, arguments[1]) : engine.toTranslate(line);
        for (const auto& [step, text] : translation.trace.entries())
            std::cerr << step << ": " << text << '\n';
        std::cout << translation.text << std::endl;
    }
}
