#pragma once

#include "ui/view/View.h"

class Button;
class ImageView;
class Label;

/// A row of a table: white, with a picture and two texts if they are asked for. Anything else goes into
/// `contentView()`, and is placed by an override of `layoutSubviews` that calls the base first.
class TableViewCell : public View {
public:
    enum class Style {
        Default,  ///< one line, with the detail as a value at the right
        Subtitle, ///< the detail as a second line
    };
    enum class Accessory { None, Chevron, Checkmark };

    explicit TableViewCell(Style style = Style::Default);

    /// As large as the cell.
    View* contentView() const { return content_; }
    /// Each is made at its first use. They are placed after `cellForRow`; a later change needs `setNeedsLayout`.
    Label* textLabel();
    Label* detailTextLabel();
    ImageView* imageView();
    void setAccessory(Accessory accessory);

    /// Under the finger, or reached by the arrow keys.
    bool isHighlighted() const { return highlighted_; }
    virtual void setHighlighted(bool highlighted);
    /// Behind the content while highlighted; clear for a row that shows nothing.
    QColor highlightColor = Color::pressed;

    QString accessibleValue() const override;
    QAccessible::State accessibleState() const override;

protected:
    void layoutSubviews() override;
    /// The text label's, unless a name is set.
    QString shownText() const override;

private:
    friend class TableView;
    static constexpr double kDeleteButtonWidth = 72;

    void setSeparator(QColor color, double inset);
    void prepareDeleteButton(std::function<void()> onDelete);
    /// Slides that much of the delete button in, over the content: the word that is to go stays in sight.
    void revealDelete(double uncovered);
    void putDeleteButtonAway();
    void layOutTexts(double left, double right);

    const Style style_;
    View* content_;
    View* separator_;
    Label* text_ = nullptr;
    Label* detail_ = nullptr;
    ImageView* image_ = nullptr;
    ImageView* accessoryView_ = nullptr;
    Button* delete_ = nullptr;
    Accessory accessory_ = Accessory::None;
    double separatorInset_ = 0;
    double revealed_ = 0;
    bool highlighted_ = false;
};
