#pragma once

#include "camera/recognition/Recogniser.h"
#include "core/Lifetime.h"
#include "lookup/KLDictWord.h"

/// Picks frames from a camera's stream and has them read in the background: every thirteenth at most, one at a time.
class WordScanner {
public:
    explicit WordScanner(std::shared_ptr<Recogniser> recogniser) : recogniser_(std::move(recogniser)) {}

    /// A word that the dictionary knows was read, perhaps the same as before.
    std::function<void(const KLDictWord&)> onWord;

    /// For every frame. `wordBox` is the part of it that is aimed at.
    void offer(const QImage& frame, const QRect& wordBox);
    /// Drops the reading that is under way.
    void cancel() { wanted_.renewLifetime(); }

private:
    std::shared_ptr<Recogniser> recogniser_;
    int framesPassed_ = 0;
    bool busy_ = false;
    Lifetime wanted_;
    Lifetime lifetime_;
};
