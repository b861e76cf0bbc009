#pragma once

#include "ui/lists/TableViewCell.h"

/// A row that stands for an empty list: a drawing and one sentence.
class KLDictNoResultCell : public TableViewCell {
public:
    KLDictNoResultCell(const QString& icon, const QString& title);
};
