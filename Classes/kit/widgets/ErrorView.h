#pragma once

#include "kit/widgets/StateView.h"

/// A page that could not be loaded. It does not hide itself when `didChooseOption` is called.
class ErrorView : public StateView {
public:
    explicit ErrorView(std::function<void()> didChooseOption)
    {
        showFailure("Sorry,页面加载失败", "请您检查网络是否连接或重新加载", std::move(didChooseOption));
    }
};
