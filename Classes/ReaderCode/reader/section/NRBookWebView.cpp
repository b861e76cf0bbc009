#include "reader/section/NRBookWebView.h"

#include "core/Files.h"
#include "core/Paths.h"

NRBookWebView::NRBookWebView() : WebView(Scripts::Off)
{
    userInteractionEnabled = false;
    scrollEnabled = false;
    setPageColor(Color::clear);
    addScript(QString::fromUtf8(Files::read(Paths::resources("reader/script.js")).value_or(QByteArray())));
}
