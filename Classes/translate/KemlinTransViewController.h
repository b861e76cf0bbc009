#pragma once

#include "kit/screens/BSBaseViewController.h"
#include "translate/TransControllerView.h"
#include "translate/Translator.h"

class Button;
class KLDropDown;
class TransGuideBar;
class TransHistoryView;
class TransInputView;
class TransResultView;
struct TransHistoryItem;

/// The translation tab: the language pair as its title, the input box, and below it either the history or a result.
class KemlinTransViewController : public BSBaseViewController, private TransControllerViewDelegate {
protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewWillDisappear(bool animated) override;
    void viewDidLayoutSubviews() override;
    void touchesBegan(const Touch&) override { view()->endEditing(); }
    bool keyPressed(const QKeyEvent& key) override;
    void scrollToTop() override;

private:
    void initControls();
    void initNaviBar();
    void fixNaviBarView();
    void changeLanguage();
    void didChoosePair(int index);

    void beginTranslate(const QString& text);
    void showTranslation(const Translation& translation);
    void didSelectHistory(const TransHistoryItem& item);
    void clearInput();
    void setShowsOutput(bool shows);
    void openWord(const QString& word);
    void removeFullScreen();

    void pronounce() override;
    void doCopy() override;
    void enterFullScreen() override;
    void shareTranslation() override;

    Button* title_ = nullptr;
    KLDropDown* pairList_ = nullptr;
    TransInputView* input_ = nullptr;
    TransHistoryView* history_ = nullptr;
    TransResultView* output_ = nullptr;
    TransGuideBar* guide_ = nullptr;
    View* fullScreen_ = nullptr;
    Translator translator_;
};
