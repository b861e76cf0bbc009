#pragma once

#include "ui/view/View.h"

class Button;
class ImageView;
class Label;
class TableView;

/// A bubble whose arrow points at a rectangle: a tip, or a frame for what is put into `contentView()`.
///
/// Set it up, then call `setPopoverSize` and `showInView`. It disposes of itself when it has been dismissed, which
/// Escape does, and a tap anywhere unless it has a close button.
class CustomPopView : public View {
public:
    // ---- Tips, which nothing shows yet

    static CustomPopView* showAutoDismissedTips(const QString& text, const QRectF& rect, bool isBottom, View* host);
    /// With an icon's address there is room for an icon, which is the caller's to fill.
    static CustomPopView* showCanBeClickedTips(const QString& text, const QRectF& rect, bool isBottom, View* host,
                                               std::function<void()> onClicked,
                                               const std::optional<QString>& iconUrlString = {});

    // ---- The bubble

    /// `frame` is the host's bounds.
    explicit CustomPopView(const QRectF& frame);

    /// Before the bubble goes.
    std::function<void()> onClicked;
    std::function<void()> onDismissed;
    /// Goes three seconds after it was shown.
    bool isAutoDismiss = false;
    /// Touches beside the bubble reach the host.
    bool isUserEnabled = false;
    bool isNeedBounceAnimation = false;
    /// Stands above the rectangle, with the arrow along its bottom edge.
    bool isBottom = false;
    /// Turns the arrow's picture upside down.
    bool isAngleReverse = false;
    /// How far the frame's picture reaches above and below the text area.
    double topShadowHeight = 2;
    double bottomShadowHeight = 4;
    /// From the host's left and right edges.
    double gapToBound = 8;

    /// Each makes its part.
    void setIsNeedClose(bool needed);
    void setIsNeedIcon(bool needed);
    void setIsNeedClick(bool needed);
    void setIsNeedTableView(bool needed);

    View* contentView() const { return contentView_; }
    ImageView* frameImageView() const { return frameImageView_; }
    ImageView* angleImageView() const { return angleImageView_; }
    Label* titleLabel() const { return titleLabel_; }
    /// Hidden at first, in the title's place.
    Label* customLabel() const { return customLabel_; }
    /// Null unless asked for.
    TableView* tableView() const { return tableView_; }
    Button* closeButton() const { return closeButton_; }
    ImageView* iconImageView() const { return iconImageView_; }

    /// With the room for the icon and the close button.
    QSizeF popoverSize() const { return popoverSize_; }
    /// The size of the text area; lays the parts out.
    void setPopoverSize(QSizeF size);
    /// `rect` is in the host.
    void showInView(View* host, const QRectF& rect);
    /// Fades out.
    void dismiss();
    void remove();

    bool touchBegan(const Touch&) override { return true; }
    void touchEnded(const Touch&) override;
    bool keyPressed(const QKeyEvent& key) override;
    bool takesTaps() const override { return true; }

private:
    static CustomPopView* makeTip(const QString& text, bool isBottom, const View& host);
    void showAsTip(View* host, const QRectF& rect);
    void place(const View& host, const QRectF& rect);
    void appear();
    /// Keeps touches from the host while the bubble fades.
    void shieldHost(bool shields);
    void viewDidClick();

    View* contentView_;
    ImageView* frameImageView_;
    ImageView* angleImageView_;
    Label* customLabel_;
    Label* titleLabel_;
    TableView* tableView_ = nullptr;
    Button* closeButton_ = nullptr;
    ImageView* iconImageView_ = nullptr;
    TapGesture* click_ = nullptr;
    View* shield_ = nullptr;
    QSizeF popoverSize_{0, 0};
    bool leaving_ = false;
    Lifetime showing_;
};
