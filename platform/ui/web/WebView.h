#pragma once

#include "ui/view/View.h"

#include <QJsonArray>
#include <QUrl>

class WebPage;

/// A web page: one of the app's own (a packaged file or a text), or one from the web.
///
/// Everything about a page is known later, never inside a call. An own page reaches the files of its folder and the
/// web, stays where it is whatever is tapped, and can send reports with `host.tell(name, value)`.
///
/// A page draws, and notices its size, only while it is in a window and not hidden. To keep one out of sight and at
/// work, set its alpha to 0 or move it aside.
class WebView : public View {
public:
    /// With scripts off, only those given to `addScript` run, in a world of their own where timers never fire, and an
    /// own page reaches nothing but its folder.
    enum class Scripts { On, Off };
    /// Undefined when the function threw or answered nothing, or the page went before it could answer.
    using Answer = std::function<void(const QJsonValue&)>;

    struct Link {
        /// Of a tapped link in an own page, or to an own scheme, exactly as it is written. Otherwise percent-encoded.
        QString text;
        /// False when a script of the page went there.
        bool tapped = true;
        /// False when it may be someone else's than the page at `url()`: a foreign frame's, or that of a site being
        /// left.
        bool isFromPage = true;
        /// From a frame of an own page, which shows a file of the same folder.
        bool isFromFrame = false;
    };

    /// Before the application object exists. Scripts can reach `onLink` only by the schemes that are named here.
    static void prepare(const QStringList& linkSchemes);
    /// Starts the engine, which costs the main thread 0.1 s, so that the first real page need not.
    static void warmUp();
    /// False until a first page has been loaded: before that, every page waits for the engine's start.
    static bool isWarm();

    explicit WebView(Scripts scripts = Scripts::On);
    ~WebView() override;

    // ---- Loading. Of two loads the later wins: nothing more is heard of the earlier one.

    /// Own pages of one folder share a process, and wait for each other there, unless their lanes differ.
    int lane = 0;
    /// Lets an own page with scripts off show pictures from the web.
    bool showsWebPictures = false;

    /// `file` is a path inside `folder`, and `rest` what follows it in a link: "?query#fragment", or a part of that.
    void loadFile(const QString& folder, const QString& file, const QString& rest = {});
    /// Of any size. It stands in `base`, a folder inside `folder`, and may refer to all of `folder`.
    void loadHtml(const QString& html, const QString& folder = {}, const QString& base = {});
    /// http and https only; anything else fails.
    void loadUrl(const QUrl& url);
    void reload();
    void stopLoading();
    bool canGoBack() const;
    bool canGoForward() const;
    void goBack();
    void goForward();

    bool isLoading() const { return state_ == State::Loading; }
    bool isLoaded() const { return state_ == State::Loaded; }
    QUrl url() const;
    /// What was asked for last. When that has failed, `url()` is still the page before it, to which one can go back.
    QUrl wantedUrl() const;
    QString title() const;
    bool showsOwnPage() const;
    /// Ends when the next load begins.
    Owner currentPage() const { return load_; }

    std::function<void()> onLoadStarted;
    /// For an own page, its height is known by now. Comes again when a page is brought back after a crash.
    std::function<void()> onLoadFinished;
    std::function<void()> onLoadFailed;
    /// From 0 to 1.
    std::function<void(double)> onProgress;
    /// The title or the address has changed, and with it perhaps the ways back and forward.
    std::function<void()> onPlaceChanged;

    // ---- Links

    /// Asked before a page from the web goes on to another http or https address. Unset, it may.
    std::function<bool(const QUrl&, bool tapped)> shouldLoad;
    /// Every other link, none of which is followed.
    std::function<void(const Link&)> onLink;
    /// A script of an own page wants to go to a file of its folder. Where this is set, frames may show such files too.
    std::function<void(const QString& file, const QString& rest)> onFileWanted;

    // ---- Scripts

    /// Runs at the start of every page loaded from now on.
    void addScript(const QString& source);
    /// Calls a function of the page, such as "render" or "book.moveTo". Calls keep their order and wait for the load.
    void call(Owner owner, const QString& function, const QJsonArray& arguments = {}, Answer answer = {});
    /// Like a call, for a page that has no function of ours. `expression` is a constant: values go in by `call`.
    void evaluate(Owner owner, const char* expression, Answer answer);
    /// What an own page said with `host.tell`.
    std::function<void(const QString& name, const QJsonValue& value)> onMessage;
    /// Calls `drawn` when the calls and the size given so far are on the screen: a script's answer comes earlier.
    /// Never, if the page goes first.
    void whenDrawn(Owner owner, std::function<void()> drawn);

    // ---- Size and scrolling

    /// Of an own page, as it last reported.
    double contentHeight() const { return contentHeight_; }
    std::function<void()> onContentHeightChanged;
    /// False inside a list: drags, the wheel and keys move the list instead.
    bool scrollEnabled = true;
    double scrollOffset() const;
    void scrollToTop();
    /// What shows where the page paints nothing: white at first, and clear is allowed.
    void setPageColor(QColor color);

    bool touchBegan(const Touch& touch) override;
    void touchMoved(const Touch& touch) override;
    void touchEnded(const Touch& touch) override;
    void touchCancelled(const Touch& touch) override;
    bool wheel(const Wheel& wheel) override;
    bool secondaryClick(QPointF point) override;
    bool keyPressed(const QKeyEvent& key) override;
    bool selectsTextAt(QPointF point) const override;

protected:
    void geometryChange(const QRectF& now, const QRectF& before) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    friend class WebPage;
    enum class State { Empty, Loading, Loaded, Stopped };

    bool coversPageByFailure() const;
    void open(const QUrl& url);
    void want(const QUrl& url);
    bool isWanted(const QUrl& url) const;
    void beginLoad();
    void engineEndedLoad(const QUrl& url, bool loaded);
    void endLoad(bool loaded);
    void endLoadWithLink(const QUrl& link);
    bool mayNavigate(const QUrl& url, bool tapped, bool mainFrame);
    bool mayOpenFile(const QUrl& url, bool mainFrame);
    void reportLink(const Link& link);
    void hear(const QString& kind, const QJsonValue& value);
    void recover();
    int expect(Owner owner, Answer answer);
    void ask(int ticket, const QString& expression);
    void whenLoaded(int ticket, std::function<void()> step);
    void resolve(int ticket, const QJsonValue& value);
    void abandonAnswers();
    bool offerEscape();
    void followPan(const PanGesture& pan, Gesture::Phase phase);
    void scrollBy(double distance);

    const Scripts scripts_;
    WebPage* page_;
    State state_ = State::Empty;
    QUrl wanted_;
    /// A page from the web runs on until the one that replaces it has come.
    bool leavingSite_ = false;
    /// By a finger or by Return, since the page last went anywhere.
    bool wasPressed_ = false;
    bool mayPaste_ = true;
    double contentHeight_ = 0;
    int lastTicket_ = 0;
    int crashes_ = 0;
    std::map<int, Answer> answers_;
    std::vector<std::function<void()>> waitingForLoad_;
    Timer crashMemory_;
    /// Runs while the page considers an Escape.
    Timer escapeWait_;
    /// A page's text is served for as long as this lasts.
    Lifetime source_;
    Lifetime load_;
    Lifetime coasting_;
};
