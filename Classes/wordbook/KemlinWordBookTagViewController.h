#pragma once

#include "kit/screens/BSTableViewController.h"

/// Lets the learner restrict the wordbook's list to one tag. Presented modally; the empty tag stands for all words.
class KemlinWordBookTagViewController : public BSTableViewController {
public:
    KemlinWordBookTagViewController(const QStringList& tags, QString currentTag,
                                    std::function<void(const QString& tag)> onChoose);

    static QString titleOfTag(const QString& tag) { return tag.isEmpty() ? "所有单词" : tag; }

private:
    void viewDidLoad() override;

    int numberOfRows(TableView&, int) override { return int(tags_.size()); }
    TableViewCell* cellForRow(TableView& table, IndexPath path) override;
    void didSelectRow(TableView&, IndexPath path) override;

    const QStringList tags_;
    const QString currentTag_;
    const std::function<void(const QString&)> onChoose_;
};
