#pragma once

#include "grid/turn/CurlFrame.h"
#include "grid/turn/FlatFrame.h"
#include "ui/view/FrameTicker.h"
#include "ui/view/View.h"

#include <QImage>

#include <variant>

class EAGLView;

class EAGLViewProtocol {
public:
    virtual ~EAGLViewProtocol() = default;

    /// Exactly one of the two for every settle, before the view hides.
    virtual void EAGLViewDidFlipFinish(EAGLView&, FlipDirection) {}
    virtual void EAGLViewDidFlipCancel(EAGLView&, FlipDirection) {}
};

/// Draws a page turn from two pictures: the top one turns and uncovers the bottom one. Without OpenGL it slides off.
///
/// It follows a finger or an angle, settles by itself, and then hides.
class EAGLView : public View {
public:
    EAGLView();
    /// A running settle still reports its end.
    ~EAGLView() override;

    EAGLViewProtocol* eaglDelegate = nullptr;
    /// Stands in for a missing picture, and shows through a transparent one that is loaded afterwards.
    QColor clearColorRGB = Color::white;
    bool needShadow = true;
    /// A curl settles on a bow instead of a straight line.
    bool isBeizerTans = false;
    /// The look of the pages passed over, instead of the packaged one.
    QString midTextruePath;

    /// Upright pictures of the whole view.
    void reloadTopTextureWithImage(const QImage& image);
    void reloadBottomTextureWithImage(const QImage& image);
    void switchTopBottom();
    QImage getTopImage() const { return top_; }
    QImage getBottomImage() const { return bottom_; }
    /// The colour of the top picture's margin.
    QColor paperColor() const;

    /// How many pages the next flat flip passes, seven at most. Every settle leaves it at 1.
    int pagePass() const { return pagePass_; }
    void setPagePass(int pages) { pagePass_ = std::min(pages, FlatPose::kMostPagesPassed); }

    /// Shows the top picture lying flat.
    void redraw();
    void flipBookWithFinger(FlipOrientation corner, QPointF finger, bool columnStyle);
    void flipToRota(FlipOrientation orientation, float rota);

    /// From where the page is now, on to the end or back.
    void finishFlip();
    void cancelFlip();
    /// A flat flip that rises to `rota` before it falls back.
    void cancelFlipAfterTo(float rota);
    bool isAnimating() const { return ticker_.isActive(); }
    /// Ends a settle now.
    void stopAnimation();

    using Pose = std::variant<FlatPose, CurlPose>;
    const Pose& pose() const { return pose_; }
    /// 0 while the top picture lies flat, 1 once it has gone.
    double progress() const;

protected:
    QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData*) override;

private:
    void show(const Pose& pose);
    void settle(bool cancel);
    template <class Settle>
    void startAnimation(Settle settle, bool cancel);
    FlatPose flatPose();
    FlipDirection direction() const;

    QImage top_;
    QImage bottom_;
    QImage middle_;
    Pose pose_;
    int pagePass_ = 1;
    bool cancels_ = false;
    /// Set by whatever draws, so that a turn that starts inside the callback of the former stays in sight.
    bool inUse_ = false;
    FrameTicker ticker_;
};

/// A file, or else a name of the table of pictures. Null for an empty path.
QImage pictureAt(const QString& path);
/// Laid on `ground` where it is transparent; a null picture gives the plain ground.
QImage opaquePicture(const QImage& picture, QColor ground);
