#pragma once

#include "ui/view/View.h"

class Button;
class KLDropDown;

/// The tab at the edge of the result list, and the dark list of sections that it opens. Lies over the whole list.
class RapidIndex : public View {
public:
    RapidIndex();

    std::function<void(int index)> onSelect;

    /// Closes the list. Without titles the button goes too.
    void setTitles(const QStringList& titles);

protected:
    void layoutSubviews() override;

private:
    void open();

    Button* indexButton_;
    KLDropDown* ddIndex_;
    QStringList titles_;
};
