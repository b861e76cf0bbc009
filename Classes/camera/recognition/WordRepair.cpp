/*
 * Strips punctuation from a read word and looks for a form of it that the dictionary knows.
 * TryDifferentWords lists the text itself, then the forms with an ending exchanged, then those
 * with one misreading undone; the first that isKnown accepts wins, so the order of the tables
 * decides between rival forms.
 */
#include "camera/recognition/WordRepair.h"

namespace {

struct Replacement {
    QLatin1StringView from;
    QLatin1StringView to;

    constexpr Replacement(const char* from, const char* to) : from(from), to(to) {}
};

// All matching endings are tried, not just the longest: "buses" gives "buse" through "s" and later
// "bus" through "ses".
constexpr Replacement kEndings[] = {
    {"ies", "y"},  {"s", ""},    {"ses", "s"},  {"ces", "c"}, {"shes", "sh"}, {"ches", "ch"}, {"oes", "o"},
    {"ves", "fe"}, {"ves", "f"}, {"zzes", "z"}, {"ed", "e"},  {"ed", ""},     {"ing", ""},    {"ing", "e"},
    {"er", "e"},   {"er", ""},   {"est", "e"},  {"est", ""},  {"ier", "y"},   {"iest", "y"},
};
constexpr Replacement kMisreadings[] = {{"c", "e"}, {"h", "b"}, {"m", "rn"}, {"l", "i"}};

} // namespace

QString WordRepair::CorrectSymbol2Alpha(QString text)
{
    return text.removeIf([](QChar character) { return QStringView(uR"(,."-';:()?)").contains(character); });
}

QString WordRepair::TryDifferentWords(const QString& text, const IsKnown& isKnown)
{
    QStringList candidates{text};
    for (const auto& [from, to] : kEndings) {
        if (text.endsWith(from))
            candidates.append(text.chopped(from.size()) + to);
    }
    for (const auto& [from, to] : kMisreadings) {
        // Each candidate has one place changed: "cac" gives "eac" and "cae", but not "eae".
        for (qsizetype place = text.indexOf(from); place >= 0; place = text.indexOf(from, place + 1))
            candidates.append(QString(text).replace(place, from.size(), to));
    }
    const auto known = std::ranges::find_if(candidates, isKnown);
    return known == candidates.end() ? text : *known;
}
