// The window of the stand-in's peer apps: shows what a link has brought, and goes back to the app with the answer.

#include "core/Json.h"
#include "core/Multipart.h"
#include "standin/protocols/PeerService.h"
#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/screens/NavigationController.h"
#include "ui/screens/Window.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QProcess>

using namespace std::chrono_literals;
using standin::PeerService;

namespace {

constexpr double kPictureHeight = 180;
constexpr int kMostLines = 8;

class PeerScreen : public ViewController {
public:
    explicit PeerScreen(const QString& link) : link_(link) {}

private:
    void viewDidLoad() override
    {
        view()->setBackgroundColor(Color::card);
        // Some desktops show the clipboard only to the active window.
        MainQueue::after(this, 200ms, [this] {
            if (const QMimeData* held = QGuiApplication::clipboard()->mimeData())
                record_ = held->data(PeerService::kRecordType);
            ask("/peers/look", false, [this](const QJsonObject& wish) { show(wish); });
        });
    }

    void ask(const QString& path, bool agree, std::function<void(const QJsonObject&)> done)
    {
        const auto body =
            Multipart::encode({{"link", link_.toUtf8()}, {"record", record_}, {"agree", agree ? "1" : "0"}});
        Http::send(this, body.request(qEnvironmentVariable("KEMLIN_SERVER") + path),
                   [done](const Http::Response& response) {
                       if (response.ok())
                           done(Json::parse(response.body).toObject());
                       else
                           QCoreApplication::exit(EXIT_FAILURE);
                   });
    }

    void show(const QJsonObject& wish)
    {
        setTitle(wish["target"].toString() + "（替身）");
        const double width = view()->width() - 2 * Metric::margin;
        auto* text = view()->add<Label>(wish["text"].toString().left(1000), Type::meaning);
        text->setNumberOfLines(kMostLines);
        text->setFrame(Metric::margin, Metric::margin, width, text->heightForWidth(width));
        const QImage picture = QImage::fromData(QByteArray::fromBase64(wish["picture"].toString().toLatin1()));
        if (!picture.isNull()) {
            view()
                ->add<ImageView>(picture, ImageView::Mode::AspectFit)
                ->setFrame(Metric::margin, text->frame().bottom() + Metric::cardMargin, width, kPictureHeight);
        }

        const double step = Metric::button + Metric::cardMargin;
        const QRectF last(Metric::margin, view()->height() - Metric::margin - Metric::button, width, Metric::button);
        view()
            ->add<Button>(wish["isLogin"].toBool() ? "好" : "发送", Button::Kind::Primary, [this] { answer(true); })
            ->setFrame(last.translated(0, -step));
        view()->add<Button>("取消", Button::Kind::Secondary, [this] { answer(false); })->setFrame(last);
    }

    void answer(bool agree)
    {
        view()->userInteractionEnabled = false;
        ask("/peers/answer", agree, [this](const QJsonObject& back) {
            const QByteArray record = QByteArray::fromBase64(back["record"].toString().toLatin1());
            if (!record.isEmpty()) {
                auto* content = new QMimeData;
                content->setData(PeerService::kRecordType, record);
                QGuiApplication::clipboard()->setMimeData(content);
            }
            // Straight to the program beside this one: a person who only tries the app has not installed it.
            QProcess::startDetached(QCoreApplication::applicationDirPath() + "/kemlin", {back["link"].toString()});
            Window::shared()->hide();
            // The clipboard lasts only as long as its owner, and the app has yet to read it.
            MainQueue::after(this, record.isEmpty() ? 0s : 10s, [] { QCoreApplication::exit(); });
        });
    }

    const QString link_;
    QByteArray record_;
};

} // namespace

int main(int argc, char** argv)
{
    Window::prepare();
    const QGuiApplication application(argc, argv);
    Window window;
    window.setTitle("替身应用");
    window.setRootController(
        makeScreen<NavigationController>(makeScreen<PeerScreen>(QCoreApplication::arguments().value(1))));
    window.show();
    return QGuiApplication::exec();
}
