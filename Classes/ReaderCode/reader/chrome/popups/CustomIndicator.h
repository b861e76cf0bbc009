#pragma once

#include "ui/view/View.h"

class ImageView;
class Label;
class Spinner;

/// The reader's dark box in the middle of the window: a toast that goes by itself, or the waiting ring, which keeps
/// all input from the app until it is hidden. There is one, and what is shown last replaces what was there.
///
///     CustomIndicator::showIndicatorOnTimerWithType(CustomIndicator::Type::Text, "已无可读章节");
class CustomIndicator : public View {
public:
    enum class Type {
        Loading,
        LastPage,
        Favoured,
        Unfavoured,
        Comment,
        Shared,
        Downloaded,
        AllDownloaded,
        Offline,
        Text
    };

    /// It goes with the window.
    static CustomIndicator* initGlobalInstance();
    static void uninitGlobalInstance();

    static void showIndicatorOnTimerWithType(Type type, const QString& text);
    /// The waiting ring. Nothing calls these three yet.
    static void showLoadingView();
    static void hideLoadingView();
    /// A text in a box of this size.
    static void showIndicatorOnTimerString(const QString& text, QSizeF size);

    void showWaitingDialogOnString(const QString& text, Type type, QSizeF customSize = {});
    /// Shows the ring in the box as it is.
    void showWaitingDialog();
    void hideWaitingDialog();

    View* mainView() const { return box_; }

    bool touchBegan(const Touch&) override { return true; }
    bool wheel(const Wheel&) override { return true; }

private:
    CustomIndicator();

    void arrange(QSizeF boxSize, QSizeF signSize);
    void setBlocks(bool blocks);
    void playToast(double startScale);

    View* box_;
    Spinner* activityIndicator_;
    ImageView* imageView_;
    Label* titleLable_;
    Lifetime showing_;
};
