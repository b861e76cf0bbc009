#pragma once

#include "ui/view/View.h"

#include <QPointer>

/// The changes that one `Animation::run` has gathered, on their way.
class PropertyAnimation {
public:
    /// The animation whose changes are being made right now, if any.
    static PropertyAnimation* gathering();
    static void gatherNothing(const std::function<void()>& changes);

    void gather(const std::function<void()>& changes);
    void add(View* view, View::Property property, const QRectF& target);
    void show(double progress);
    /// Puts everything at its target. False when something had been taken over meanwhile.
    bool land();

private:
    struct Track {
        QPointer<View> view;
        View::Property property;
        QRectF from;
    };

    bool stillMoves(const Track& track) const;

    static inline quint64 lastNumber = 0;
    const quint64 number_ = ++lastNumber;
    std::vector<Track> tracks_;
};
