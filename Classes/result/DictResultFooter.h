#pragma once

#include "result/DictLookup.h"
#include "ui/view/View.h"

/// The line under the last section: the offer to ask the server, the wait for it, or its failure with a retry.
class DictResultFooter : public View {
public:
    explicit DictResultFooter(const std::function<void()>& invokeWebQuery);

    void setState(DictLookup::WebState state);

private:
    View* offer_;
    View* loading_;
    View* failure_;
    View* noServer_;
};
