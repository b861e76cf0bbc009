#pragma once

#include "storecore/model/Book.h"
#include "ui/lists/TableViewCell.h"

class Button;
class ProgressView;

/// One file of an item that has several, in the look of its download's status.
class BSSubBookCell : public TableViewCell {
public:
    static constexpr double kHeight = Metric::tallRow;

    BSSubBookCell();

    /// Download, pause, go on, open, update or delete.
    std::function<void()> onMainButton;
    std::function<void()> onCancel;

    /// While tidying up, a downloaded file's button deletes it.
    void show(const Book& part, bool isEditingMode);
    void setLast(bool isLast);

protected:
    void layoutSubviews() override;

private:
    Label* title_;
    ImageView* updateIndicator_;
    Label* facts_;
    ProgressView* progressView_;
    Label* labelStatus_;
    Button* btnDown_;
    Button* btnClose_;
    View* separator_;
};
