#pragma once

#include "engine/model/Vocabulary.h"

#include <span>

namespace trans {

/// What the way a token was typed says about it. The search sees lower case only, so a table that wants to tell "Bill"
/// from "bill" lists the name with its capital.
struct Capital {
    bool isCapitalized = false;
    LabelId name = kInvalidLabelId; ///< Of the token as typed, if the table lists it so.
    bool isSurelyName = false;      ///< Nothing else, such as the start of the sentence, explains the capital.
};

/// One for each token of a sentence as it was typed. A word on its own and a headline have no names.
std::vector<Capital> findCapitals(std::span<const std::string_view> typed, const Vocabulary& source);

} // namespace trans
