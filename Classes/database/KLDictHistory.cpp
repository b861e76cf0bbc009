#include "database/KLDictHistory.h"

bool DictQueryHistoryItem::deleteFromDB() const
{
    return KLDictHistory::sharedInstance().deleteDictQueryHistory(*this);
}

bool TransHistoryItem::deleteFromDB() const
{
    return KLDictHistory::sharedInstance().deleteTransHistory(*this);
}
