#pragma once

#include "lookup/KLDictWord.h"
#include "ui/view/View.h"

class Button;
class Label;

class OCRResultViewDelegate {
public:
    virtual ~OCRResultViewDelegate() = default;

    virtual void doPronounce(const QString& word) = 0;
    virtual void lockOCR() = 0;
    virtual void unlockOCR() = 0;
    virtual void queryWeb(const QString& word) = 0;
    /// These three come once the wordbook has answered.
    virtual void addWordToWordBookSucess() = 0;
    virtual void deleteWordFromWordBookSucess() = 0;
    virtual void changeOfWordBookFailed(bool adding) = 0;
};

/// The card over the camera's picture: a word with its meanings, and buttons to hear it, hold it and keep it.
class OCRResultView : public View {
public:
    explicit OCRResultView(OCRResultViewDelegate& delegate);

    /// Shows the card.
    void setWord(const KLDictWord& word);
    /// Hides it, unlocked.
    void reset();

private:
    void addTexts();
    void addButtons();
    void updateButtons();
    void actionLock();
    void actionWordBook();

    OCRResultViewDelegate& delegate_;
    Label* labelWord_ = nullptr;
    Label* labelPhonetic_ = nullptr;
    Label* labelExplain_ = nullptr;
    Button* btnLock_ = nullptr;
    Button* btnWordBook_ = nullptr;
    KLDictWord currentWord_;
    bool isLocked_ = false;
    bool changingWordBook_ = false;
};
