#include "translate/LanguagePair.h"

#include "settings/DictSettings.h"

std::span<const LanguagePair> LanguagePair::all()
{
    // clang-format off
    static const LanguagePair pairs[] = {
        {0, "auto", "语言自动检测", "AUTO",     "chn"},
        {1, "e2c",  "英语 » 中文",  "EN2ZH_CN", "chn"},
        {2, "c2e",  "中文 » 英语",  "ZH_CN2EN", "eng"},
        {3, "j2c",  "日语 » 中文",  "JA2ZH_CN", "chn"},
        {4, "c2j",  "中文 » 日语",  "ZH_CN2JA", "jap"},
        {5, "k2c",  "韩语 » 中文",  "KR2ZH_CN", "chn"},
        {6, "c2k",  "中文 » 韩语",  "ZH_CN2KR", "ko"},
        {7, "f2c",  "法语 » 中文",  "FR2ZH_CN", "chn"},
        {8, "c2f",  "中文 » 法语",  "ZH_CN2FR", "fr"},
    };
    // clang-format on
    return pairs;
}

const LanguagePair& LanguagePair::at(int index)
{
    return all()[index >= 0 && index < std::ssize(all()) ? index : 0];
}

const LanguagePair& LanguagePair::chosen()
{
    return at(DictSettings::sharedInstance().translanguageType());
}
