#pragma once

#include "ui/view/View.h"

/// The column of letters along a table's right edge. A touch on it, or a slide along it, picks one.
class LetterIndex : public View {
public:
    static constexpr double kColumnWidth = 20;

    explicit LetterIndex(std::function<void(int index)> onPick);

    void setTitles(const QStringList& titles);

    bool touchBegan(const Touch& touch) override;
    bool takesTaps() const override { return true; }

protected:
    void draw(QPainter& painter) override;

private:
    double pitch() const;
    double top() const;
    void pickAt(double y);

    std::function<void(int)> onPick_;
    QStringList titles_;
};
