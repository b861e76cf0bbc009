/*
 * Builds a fixed-size panel once, in its constructor: a text on top, a progress bar below it and a
 * cancel button along the bottom edge. The owner drives the text and the bar through their
 * accessors, and hears of a cancel through a callback.
 */
#include "readerready/CustomWatingView.h"

#include "readerready/MoreViewUtil.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/ProgressView.h"

namespace {
constexpr QSizeF kSize{240, 116};
}

CustomWatingView::CustomWatingView()
    : textLabel_(add<Label>(QString(), Type::value, Color::white)), progressView_(add<ProgressView>())
{
    resize(kSize);
    setAccessibleRole(QAccessible::Dialog);
    setBackdrop({.fill = Color::dark, .radius = Metric::buttonRadius});

    const double inner = width() - 2 * Metric::margin;
    textLabel_->setAlignment(Qt::AlignHCenter);
    textLabel_->setFrame(Metric::margin, Metric::margin, inner, Type::value.lineHeight);
    ViewUtil::updateFontOfView(textLabel_);
    progressView_->setFrame(Metric::margin, 52, inner, progressView_->height());

    auto* cancel = add<Button>("取消", Button::Kind::Plain, [this] {
        // Called through a copy, so that a handler may replace the member, or dispose of the
        // panel, without destroying the function that is running. With no handler set, a press
        // does nothing.
        if (const auto pressed = waitingCancelButtonPressed)
            pressed();
    });
    cancel->setTitleColor(Color::white);
    cancel->setFrame(0, height() - Metric::row, width(), Metric::row);
    cancel->addHairline(Qt::TopEdge, Color::darkSeparator);
}
