/*
 * Thins out camera frames and sends one at a time to a background queue, which cuts out the
 * aimed-at part and reads it; a second callback then frees the scanner and reports the word.
 */
#include "camera/recognition/WordScanner.h"

#include "camera/recognition/WordReader.h"
#include "core/SerialQueue.h"
#include "stats/StatManager.h"

namespace {

constexpr int kFramesSkipped = 12;

SerialQueue& recognitionQueue()
{
    static auto* const queue = new SerialQueue("recognition");
    return *queue;
}

} // namespace

void WordScanner::offer(const QImage& frame, const QRect& wordBox)
{
    // The count stands first so that it also rises during a reading; after a slow one the next
    // frame is taken at once.
    if (framesPassed_++ < kFramesSkipped || busy_)
        return;
    framesPassed_ = 0;
    busy_ = true;
    StatManager::sharedInstance().onOCRUses();
    StatManager::sharedInstance().setOCRTime();
    recognitionQueue().run(
        lifetime_,
        [recogniser = recogniser_, frame, wordBox] {
            const QImage aimedAt = wordBox.isEmpty() ? QImage() : frame.copy(wordBox);
            return WordReader::entryFor(WordReader::wordAtCentre(*recogniser, aimedAt));
        },
        [this, wanted = Owner(wanted_)](const std::optional<KLDictWord>& entry) {
            // Cleared before wanted is tested, because a cancelled reading must also let the next
            // one start.
            busy_ = false;
            StatManager::sharedInstance().onOCRTotalTime();
            if (entry && wanted.alive())
                onWord(*entry);
        });
}
