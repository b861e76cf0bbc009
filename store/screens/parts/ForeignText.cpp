#include "store/parts/ForeignText.h"

#include "store/parts/ForeignPage.h"
#include "ui/controls/Button.h"

#include <QPainter>

namespace {

/// A page can ask for any height, but has to be drawn whole.
constexpr double kTallest = 4000;

/// Where the text ends early, its last lines grow pale instead of being cut through.
class Fade : public View {
public:
    Fade()
    {
        setDrawsContent(true);
        userInteractionEnabled = false;
    }

protected:
    void draw(QPainter& painter) override
    {
        QLinearGradient paper(bounds().topLeft(), bounds().bottomLeft());
        paper.setColorAt(0, Color::withOpacity(Color::card, 0));
        paper.setColorAt(1, Color::card);
        painter.fillRect(bounds(), paper);
    }
};

} // namespace

ForeignText::ForeignText(double width)
    : page_(add<ForeignPage>()), fade_(add<Fade>()),
      btnWhole_(add<Button>("阅读全文", Button::Kind::Plain, [this] { onWholeWanted(); }))
{
    btnWhole_->setTitleColor(Color::accent);
    btnWhole_->setFrame(0, kTallest, width, Metric::row);
    fade_->setFrame(btnWhole_->frame().translated(0, -Metric::row));
    resize({width, 0});
    page_->scrollEnabled = false;
    page_->onContentHeightChanged = [this] { fit(); };
    fit();
}

void ForeignText::show(const QString& fragment)
{
    page_->show(fragment);
}

void ForeignText::fit()
{
    const double wanted = std::ceil(page_->contentHeight());
    const bool isCut = wanted > kTallest;
    btnWhole_->setHidden(!isCut);
    fade_->setHidden(!isCut);
    // A page without a size would never be measured.
    page_->setFrame(0, 0, width(), std::clamp(wanted, 1.0, kTallest));
    resize({width(), isCut ? btnWhole_->frame().bottom() : page_->height()});
    if (onHeightChanged)
        onHeightChanged();
}
