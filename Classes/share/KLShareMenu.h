#pragma once

#include "share/ShareTargets.h"
#include "ui/screens/DismissibleView.h"

/// The grid of targets that rises from the bottom of the window. It serves once and then removes itself.
class KLShareMenu : public DismissibleView {
public:
    /// The menu that the item asks for, in front of everything; it goes away with its owner. Null when there is no
    /// target.
    static KLShareMenu* show(Owner owner, const ShareItem& item);

    ~KLShareMenu() override;

    static double calculateHeight(qsizetype entries);
    void cancelBtnPressed();
    void dismiss() override { cancelBtnPressed(); }
    bool touchBegan(const Touch& touch) override;
    bool keyPressed(const QKeyEvent& key) override;

private:
    KLShareMenu(Owner owner, ShareItem item, const QList<KLShareMenuItem>& entries);

    void addEntry(const KLShareMenuItem& entry, qsizetype index);
    void rise();
    void shareItemPressed(const KLShareMenuItem& entry);

    Owner owner_;
    Owner::Hook hook_ = 0;
    ShareItem item_;
    View* mask_;
    View* panel_;
    bool closing_ = false;
    Lifetime sliding_;
};
