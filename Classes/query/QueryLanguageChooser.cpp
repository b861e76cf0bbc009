/*
 * Offers the query languages in a drop-down and applies the chosen one. The setting is the one
 * source of the current language: the mark in the list and the short title are both read from it.
 */
#include "query/QueryLanguageChooser.h"

#include "lookup/KLDictQuerier.h"
#include "query/IndexQueryInputView.h"
#include "settings/DictSettings.h"
#include "stats/DictStatistics.h"

namespace {

/// In the order of QueryLanguage.
const QStringList kLanguagesArray{"中英互译", "中法互译", "中日互译", "中韩互译"};

int currentIndex()
{
    // Serves as index into `kLanguagesArray`, so a new language needs its entry at the matching
    // place.
    return static_cast<int>(DictSettings::sharedInstance().queryLanguage());
}

} // namespace

QueryLanguageChooser::QueryLanguageChooser()
    : KLDropDown({QPointF(0, IndexQueryInputView::kFullHeight), sizeFor(kLanguagesArray)}, kLanguagesArray)
{
    onSelect = [this](int index) { choose(index); };
}

void QueryLanguageChooser::open()
{
    setLastSelectdIndex(currentIndex());
    toggle();
}

QString QueryLanguageChooser::shortTitle()
{
    // "中英互译" gives "中英".
    return kLanguagesArray[currentIndex()].left(2);
}

void QueryLanguageChooser::choose(int index)
{
    DictStatistics::logBasicEventWithType(EventType::Action, "dict_change_language");
    if (index == currentIndex())
        return;
    const auto language = static_cast<QueryLanguage>(index);
    // Setting and querier change before the callback, so a layout pass started there reads the new
    // title.
    DictSettings::sharedInstance().queryLanguage.set(language);
    KLDictQuerier::sharedInstance().setLanguage(language);
    if (onLanguageChanged)
        onLanguageChanged();
}
