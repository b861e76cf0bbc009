#pragma once

#include "ui/web/WebView.h"

/// The web view of a section. It runs none of a book's scripts and hears no input: the reader's own script moves it and
/// selects in it.
class NRBookWebView : public WebView {
public:
    NRBookWebView();
};
