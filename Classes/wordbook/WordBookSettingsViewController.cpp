#include "wordbook/WordBookSettingsViewController.h"

#include "KLWordBookManager/KLWordBook.h"
#include "KLWordBookManager/ReviewSettings.h"
#include "kit/widgets/SettingItemCell.h"
#include "kit/widgets/SettingsList.h"

#include <set>

WordBookSettingsViewController::WordBookSettingsViewController()
{
    setHidesTabBar(true);
}

void WordBookSettingsViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    setTitle("单词本设置");
    auto* list = view()->add<SettingsList>();
    list->fillSuperview();

    list->addGroup();
    list->addSwitch({}, "新单词自动加入复习计划", ReviewSettings::addsAutomatically(),
                    ReviewSettings::setAddsAutomatically);

    list->addGroup("每天开始复习的新单词");
    for (const int words : std::set{10, 20, 30, 50, 100, ReviewSettings::dailyQuota()})
        quotaRows_[words] = list->addLink({}, QStringLiteral("%1个").arg(words), [this, words] { chooseQuota(words); });
    list->addNote("超出的单词会排到之后几天。");
    markQuota();
}

void WordBookSettingsViewController::chooseQuota(int words)
{
    ReviewSettings::setDailyQuota(words);
    KLWordBook::sharedInstance().makeRemWordsToReviewPlan(this);
    markQuota();
}

void WordBookSettingsViewController::markQuota()
{
    using Indicator = SettingItemCell::Indicator;
    for (const auto& [words, row] : quotaRows_.asKeyValueRange())
        row->setIndicator(words == ReviewSettings::dailyQuota() ? Indicator::Check : Indicator::None);
}
