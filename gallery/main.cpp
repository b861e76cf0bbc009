// A window with every control.
//   gallery               to try them
//   gallery FILE.png      saves all its pages side by side, without a display

#include "Pages.h"

#include "kit/browser/Links.h"
#include "ui/screens/TabBarController.h"
#include "ui/screens/Window.h"
#include "ui/web/WebView.h"

#include <QGuiApplication>
#include <QPainter>

namespace {

// Has to equal the number of tabs added in main: it sets the width of the sheet and tells which
// page is the last.
constexpr int kPageCount = 6;

void savePages(Window& window, TabBarController& tabs, const QString& path, QImage sheet = {})
{
    // Waits a second for the page to load and draw, then adds it to the sheet and queues itself
    // for the next tab. The sheet travels by value from call to call.
    MainQueue::after(&window, std::chrono::seconds(1), [&window, &tabs, path, sheet]() mutable {
        QImage page = window.grabWindow();
        // Makes one unit one pixel, so that a dense display does not shrink the page on the sheet.
        page.setDevicePixelRatio(1);
        const int pitch = page.width() + 16;
        if (sheet.isNull()) {
            // Created at the first page, once its size is known. Pages are parted by 16 pixels,
            // and the gap after the last is cut off.
            sheet = QImage(kPageCount * pitch - 16, page.height(), QImage::Format_RGB32);
            sheet.fill(Color::secondary);
        }
        QPainter(&sheet).drawImage(tabs.selectedIndex() * pitch, 0, page);
        if (tabs.selectedIndex() + 1 == kPageCount)
            return QCoreApplication::exit(sheet.save(path) ? EXIT_SUCCESS : EXIT_FAILURE);
        tabs.setSelectedIndex(tabs.selectedIndex() + 1);
        savePages(window, tabs, path, sheet);
    });
}

} // namespace

int main(int argc, char** argv)
{
    const QString path = argc > 1 ? QString::fromLocal8Bit(argv[1]) : QString();
    if (!path.isEmpty()) {
        qputenv("QT_QPA_PLATFORM", "offscreen");
        qputenv("QT_QUICK_BACKEND", "software");
    }
    // Both preparations, like the variables above, come before the application object is made.
    Window::prepare();
    WebView::prepare(Links::pageSchemes());
    QCoreApplication::setApplicationName("Kemlin gallery");
    const QGuiApplication application(argc, argv);

    Window window;
    const auto tabs = makeScreen<TabBarController>();
    tabs->addTab("控件", "square_grid_2x2", makeControlsPage);
    tabs->addTab("文字", "doc_text", makeTextPage);
    tabs->addTab("列表", "square_list", makeListPage);
    tabs->addTab("图片", "photo", makePicturesPage);
    tabs->addTab("地图", "map", makeMapPage);
    tabs->addTab("翻页", "book", makeGridPage);
    window.setRootController(tabs);
    window.show();
    // The window and the tabs are held by reference, which works because they outlive exec.
    if (!path.isEmpty())
        savePages(window, *tabs, path);
    return QGuiApplication::exec();
}
