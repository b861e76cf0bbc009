/*
 * Edits the address of the dictionary server in a single field. The bar button and the return key
 * both lead to save(), which closes the screen only once the address has been accepted.
 */
#include "shell/settings/ServerSettingsController.h"

#include "kit/widgets/SettingsList.h"
#include "settings/Servers.h"
#include "ui/controls/Button.h"
#include "ui/controls/TextField.h"
#include "ui/screens/Toast.h"

void ServerSettingsController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    setTitle("服务器");
    navigationBar()->setRightItem(NavigationBar::textButton("保存", [this] { save(); }));
    auto* list = view()->add<SettingsList>();
    list->fillSuperview();

    field_ = new TextField;
    field_->resize({0, Metric::row});
    field_->setStyle(Type::row);
    field_->setInsets({Metric::margin, 0, 4, 0});
    field_->setShowsClearButton(true);
    field_->setPlaceholder("dict.example.org");
    field_->setAccessibleName("服务器地址");
    field_->setText(Servers::address(Server::Dictionary));
    field_->onReturn = [this] { save(); };
    list->addGroup("地址");
    list->addRow(field_);
    list->addNote(
        "网络释义、发音、首页内容、在线翻译、同步和词典下载都来自服务器。留空则完全离线使用，不会发出任何请求。");
}

void ServerSettingsController::viewDidAppear(bool animated)
{
    BSBaseViewController::viewDidAppear(animated);
    // Waits until the screen has appeared, so that typing can begin without a tap on the field.
    field_->beginEditing();
}

void ServerSettingsController::save()
{
    // Blanks around a pasted address are dropped first. A refused address leaves the screen open
    // with the text as typed, ready to be corrected.
    if (!Servers::setAddress(Server::Dictionary, field_->text().trimmed()))
        return Toast::show("这不是有效的网址");
    // The whole address, since a scheme that was left out has been added.
    if (qEnvironmentVariableIsEmpty("KEMLIN_SERVER"))
        Toast::show("已保存 " + Servers::address(Server::Dictionary), Toast::kLasting);
    else
        Toast::show("已保存，本次运行仍使用启动时指定的服务器");
    dissmissSelfAnimated();
}
