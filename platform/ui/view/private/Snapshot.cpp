#include "ui/view/private/Snapshot.h"

#include "ui/view/private/ScaleInQt.h"

#include <QQuickItemGrabResult>
#include <QQuickWindow>

namespace {

/// A page that fails, or a window that is put away meanwhile, never reports.
constexpr std::chrono::seconds kPatience{2};

/// Deletes itself once it has answered.
class Snapshot : public Lifetime {
public:
    Snapshot(View& view, Owner owner, std::function<void(const QImage&)> done)
        : view_(&view), done_(owner.guard(std::move(done)))
    {
        MainQueue::after(waiting_, kPatience, [this] { grab(); });
        awaitDrawing(view);
        oneHasDrawn();
    }

private:
    void awaitDrawing(View& view)
    {
        if (!view.isVisible())
            return;
        ++undrawn_;
        view.whenDrawn(waiting_, [this] { oneHasDrawn(); });
        for (View* inner : view.subviews()) {
            // A page that works out of sight is not in the picture.
            if (inner->opacity() > 0)
                awaitDrawing(*inner);
        }
    }

    void oneHasDrawn()
    {
        if (--undrawn_ == 0)
            grab();
    }

    void grab()
    {
        waiting_.endLifetime();
        if (view_ && view_->window() && view_->window()->isVisible() && !view_->size().isEmpty()) {
            view_->layoutIfNeeded();
            grab_ = view_->grabToImage((view_->size() * scaleInQt()).toSize());
        }
        if (!grab_)
            return MainQueue::post(this, [this] { finish(); });
        QObject::connect(grab_.get(), &QQuickItemGrabResult::ready, grab_.get(),
                         [this] { MainQueue::post(this, [this] { finish(); }); });
        MainQueue::after(this, kPatience, [this] { finish(); });
    }

    void finish()
    {
        const std::unique_ptr<Snapshot> self(this);
        QImage picture = grab_ ? grab_->image() : QImage();
        grab_.reset();
        picture.setDevicePixelRatio(Metric::scale());
        done_(picture);
    }

    QPointer<View> view_;
    std::function<void(const QImage&)> done_;
    QSharedPointer<QQuickItemGrabResult> grab_;
    /// The views that have yet to draw, and one for the walk that counts them.
    int undrawn_ = 1;
    Lifetime waiting_;
};

} // namespace

void takeSnapshot(View& view, Owner owner, std::function<void(const QImage&)> done)
{
    new Snapshot(view, owner, std::move(done));
}
