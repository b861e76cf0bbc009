/*
 * Fills the system's sheet with text, link and picture, and turns its result into finished or
 * cancelled. No form or login step comes first.
 */
#include "share/sharers/SystemSinaWeiboSharer.h"

#include "share/sharers/SinaWeiboSharer.h"

void SystemSinaWeiboSharer::share()
{
    if (item.kind == ShareItem::Kind::UserInfo)
        sendDidFail("这里没有用户信息");
    else
        send();
}

QString SystemSinaWeiboSharer::initialText() const
{
    if (const auto post = SinaWeiboSharer::campaignPost(item.title))
        return *post;
    return isPicture() ? "@Kemlin词典" : postOf({item.title.isEmpty() ? item.text : item.title});
}

void SystemSinaWeiboSharer::presentUI()
{
    sheet_ = ComposeSheet::make();
    QString text = initialText().left(textLimit().maximum);
    // Cutting at the limit can split a surrogate pair, so a lone first half is dropped. After
    // that, one unit goes at a time until the sheet takes the text.
    while (!text.isEmpty() && (text.back().isHighSurrogate() || !sheet_->setInitialText(text)))
        text.chop(1);
    if (!item.url.isEmpty())
        sheet_->addURL(item.url);
    if (!item.image.isNull())
        sheet_->addImage(item.image);

    Owner(this).whenEnded([sheet = sheet_.get()] { sheet->dismiss(); });
    sheet_->present(this, [this](bool posted) { posted ? sendDidFinish() : sendDidCancel(); });
}
