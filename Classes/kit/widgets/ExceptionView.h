#pragma once

#include "ui/screens/Toast.h"

/// Says that a request failed, wherever the person is by now.
inline void showExceptionView()
{
    Toast::show("网络异常，请稍后再试", std::chrono::seconds(2));
}
