#pragma once

#include "lookup/KLDictWord.h"
#include "result/Voice.h"
#include "ui/lists/TableViewCell.h"

#include <array>

class DictResultWebView;
class SoundButton;

/// The first row of a result: head word, bookmark, phonetics that speak, the main dictionary's card, and the buttons
/// that fold and unfold all sections.
class SimpleDictResultCell : public TableViewCell {
public:
    enum class WordbookMark { Unavailable, Off, On };

    SimpleDictResultCell();

    std::function<void(Voice)> onAccent;
    std::function<void()> onGlobalPronounce;
    std::function<void()> onWordbook;
    std::function<void(bool fold)> onFoldAll;

    DictResultWebView* webview() const { return webview_; }
    void setWord(const KLDictWord& word, bool hasGlobalPronounce);
    void setWordbookMark(WordbookMark mark);
    void setShowsFoldButtons(bool shows);
    void setFoldButtonsEnabled(bool canFold, bool canUnfold);
    double rowHeight() const;

protected:
    void layoutSubviews() override;

private:
    Button* addFoldButton(const QString& title, const QString& icon, bool folds);
    void placeHead();
    double cardBottom() const;

    ImageView* wordbookMark_;
    Label* labelWord_;
    Button* btnAddToWordBook_;
    /// In the order of Voice.
    std::array<SoundButton*, 3> phonetics_;
    SoundButton* globalPronounce_;
    DictResultWebView* webview_;
    Button* btnFoldAll_;
    Button* btnUnFoldAll_;
    double headBottom_ = 0;
};
