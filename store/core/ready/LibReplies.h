#pragma once

#include "storecore/model/BSResponseObject.h"

// Entries of lists that the app does not ask for: nothing calls them yet.

struct BSMsgLibBrief : BSResponseObject {
    explicit BSMsgLibBrief(const QJsonValue& json = {});
};

struct BSMsgLibEntry : BSResponseObject {
    explicit BSMsgLibEntry(const QJsonValue& json = {});
};
