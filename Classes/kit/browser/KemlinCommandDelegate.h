#pragma once

#include <QString>

/// What commands may ask of the screen whose page has sent them. A screen without sound leaves them as they are.
class KemlinCommandDelegate {
public:
    virtual ~KemlinCommandDelegate() = default;

    virtual void showMp3Player() {}
    virtual void dismissMp3Player() {}
    virtual void playMp3() {}
    virtual void pauseMp3() {}
    /// From the caption with that id.
    virtual void playAtTimeId(int timeId) {}
    virtual void playAudioAtTime(double seconds) {}
    /// The list of captions, as JSON.
    virtual void setCaption(const QString& json) {}
    /// Relative to the page's folder.
    virtual void setAudioPath(const QString& path) {}
    /// Writes the player's state into the page.
    virtual void updateAudioState() {}
    /// Leaves for another item of the store.
    virtual void openBook(const QString& bookId) {}
    virtual void addToWordBookSucess() {}
    virtual void removeFromWordBookSucess() {}
    /// A command could not be read or carried out. `reason` is for people.
    virtual void commandFailed(const QString& reason) {}
};
