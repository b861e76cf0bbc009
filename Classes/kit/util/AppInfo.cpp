/*
 * Answers from build macros, which must be string literals for `keyfrom` to join them.
 */
#include "util/AppInfo.h"

QString AppInfo::version()
{
    return KEMLIN_VERSION;
}

QString AppInfo::keyfrom()
{
    return "zlexa." KEMLIN_VERSION "." KEMLIN_EDITION;
}
