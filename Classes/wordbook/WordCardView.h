#pragma once

#include "KLWordBookManager/WordEntry.h"
#include "ui/view/View.h"

class Button;
class Label;
class ScrollView;

/// The white card of the player: a word and its phonetic above a rule, its definition below.
class WordCardView : public View {
public:
    enum class Definition {
        Shown,
        Hidden,
        /// Hidden behind a button that reveals it.
        OnRequest,
    };

    WordCardView(std::function<void()> onOpenWord, std::function<void()> onPronounce);

    void setEntry(const WordEntry& entry, Definition definition);
    /// Fades the definition in, unless it shows already.
    void showIntp();
    bool showsDefinition() const;

protected:
    void layoutSubviews() override;

private:
    Label* word_;
    Button* open_;
    Button* pronounce_;
    Label* phonetic_;
    View* rule_;
    QString meanings_;
    ScrollView* definitionArea_;
    Label* definition_;
    Button* reveal_;
    Lifetime revealing_;
};
