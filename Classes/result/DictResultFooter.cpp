/*
 * Lays four alternative lines over one another and shows the one that fits the web state, if there
 * is one. The offer and the failure line share one callback, so a first request and a retry take
 * the same road.
 */
#include "result/DictResultFooter.h"

#include "result/WaitingLine.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"

namespace {

// The button comes back without a parent; the constructor adds it to the footer.
Button* blueLine(const QString& title, const QString& icon, const std::function<void()>& onTap)
{
    auto* button = new Button(title, Button::Kind::Plain, onTap);
    button->setStyle(Type::value);
    button->setTitleColor(Color::accent);
    button->setPicture(Picture::icon(icon, 16, Color::accent));
    return button;
}

Label* hintLine(const QString& text)
{
    auto* label = new Label(text, Type::value, Color::hint);
    label->setAlignment(Qt::AlignHCenter);
    return label;
}

} // namespace

DictResultFooter::DictResultFooter(const std::function<void()>& invokeWebQuery)
    : offer_(blueLine("点击此处查看全部解释", "cloud_download", invokeWebQuery)),
      loading_(new WaitingLine("正在从云端加载更多解释...")),
      failure_(blueLine("网络连接失败，点击重新获取更多解释", "wifi_slash", invokeWebQuery)),
      noServer_(hintLine("这种语言需要词典服务器，可在设置中填写"))
{
    // The lines fill one row, and the card margin below them stays empty.
    resize({Metric::screenWidth, Metric::row + Metric::cardMargin});
    for (View* line : {offer_, loading_, failure_, noServer_}) {
        addSubview(line);
        line->setFrame(0, 0, width(), Metric::row);
    }
    // None of the lines stands for Done, so the footer starts out blank.
    setState(DictLookup::WebState::Done);
}

void DictResultFooter::setState(DictLookup::WebState state)
{
    using enum DictLookup::WebState;
    offer_->setHidden(state != Offered);
    loading_->setHidden(state != Loading);
    failure_->setHidden(state != Failed);
    noServer_->setHidden(state != NoServer);
}
