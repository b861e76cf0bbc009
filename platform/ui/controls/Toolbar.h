#pragma once

#include "ui/view/Picture.h"
#include "ui/view/View.h"

class Button;

/// A white bar of equally wide buttons, for the bottom of a screen; `Metric::toolbar` high.
class Toolbar : public View {
public:
    enum class Divider { None, Line, Slash };

    explicit Toolbar(Divider divider = Divider::None);

    /// A named picture at the size that it has in this bar.
    static Picture icon(const QString& name);

    /// The title may be empty; then `name` is what screen readers say.
    Button* addButton(const Picture& icon, const QString& title, std::function<void()> onTap, const QString& name = {});

protected:
    void layoutSubviews() override;
    void draw(QPainter& painter) override;

private:
    QList<Button*> shownButtons() const;

    Divider divider_;
    QList<Button*> buttons_;
};
