#pragma once

#include "kit/browser/KemlinCommand.h"

/// What the store's pages can ask for: sound, words, the wordbook, a few stored values, and facts of the device.
/// docs/lessons.md lists the commands and their answers.
class BSPageCommands : public KemlinCommand {
public:
    using KemlinCommand::KemlinCommand;

    bool perform(const InvokedUrlCommand& command, Done done) override;

private:
    class Call;

    void playAudio(const Call& call);
    void playAudioAtTime(const Call& call);
    void setAudioPath(const Call& call);
    void wordInWordBook(const Call& call);
    void addWordToWordBook(const Call& call);
    void deleteWordInWordBook(const Call& call);
    void queryWord(const Call& call);
    void queryWordsWithPosition(const Call& call);
    void logForCloudbookInnerAction(const Call& call);
    void storeCloudBookData(const Call& call);
    void getCloudBookValueWithKey(const Call& call);
    void getDeviceInfo(const Call& call);

    /// A command that only hands its last argument, a text, to the screen.
    template <void (KemlinCommandDelegate::*Operation)(const QString&)>
    void handOver(const Call& call);
    /// One that has no argument.
    template <void (KemlinCommandDelegate::*Operation)()>
    void tell(const Call& call);
    void drop(const Call&) {}

    void answer(const Call& call, const QString& function, const QJsonArray& arguments);
    void refuse() { delegate.commandFailed(kMalformed); }
};
