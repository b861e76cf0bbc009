#pragma once

#include "KLWordBookManager/WordEntry.h"
#include "kit/screens/BSBaseViewController.h"

class Button;
class Label;
class Toolbar;
class WordCardView;

/// Shows words one at a time on a card: to browse, to play by themselves, or to review.
class KLPlayWordsViewController : public BSBaseViewController {
public:
    enum class Mode { Browse, Playing, Review, Paused };

    /// `words` is not empty.
    KLPlayWordsViewController(QList<WordEntry> words, qsizetype startIndex, Mode mode);

    /// Takes a list that is at least as long, and stays on the same word. A review keeps its own words.
    void updateWordList(const QList<WordEntry>& words);

private:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewWillDisappear(bool animated) override;
    void viewDidLayoutSubviews() override;
    void touchesBegan(const Touch&) override;
    bool keyPressed(const QKeyEvent& key) override;

    void buildBars();
    void changeMode(Mode mode);
    void showControls(bool shown);
    void updateAllButtons();
    void showOtherWord();
    void updateWordCard();
    void showReviewDone();

    bool isSlideShow() const { return mode_ == Mode::Playing || mode_ == Mode::Paused; }
    bool canMove(int step) const;
    void move(int step);
    void playPause();
    void startNextWordTimer();
    void stopTimers();

    void remWord();
    void asyncPronounce();
    void gotoDict();

    /// In a review, those that have not been remembered yet.
    QList<WordEntry> words_;
    qsizetype index_;
    Mode mode_;

    Label* indexLabel_ = nullptr;
    WordCardView* card_ = nullptr;
    Toolbar* settingsBar_ = nullptr;
    Toolbar* bottomBar_ = nullptr;
    Button* loopButton_ = nullptr;
    Button* intervalButton_ = nullptr;
    Button* definitionButton_ = nullptr;
    Button* shuffleButton_ = nullptr;
    Button* previousButton_ = nullptr;
    Button* playButton_ = nullptr;
    Button* nextButton_ = nullptr;
    Toolbar* reviewBar_ = nullptr;

    Timer nextWordTimer_;
    Timer showIntpTimer_;
    Timer controlsTimer_;
    /// Ends with the word that is pronounced: nobody wants to hear it under the next one.
    Lifetime pronunciation_;
};
