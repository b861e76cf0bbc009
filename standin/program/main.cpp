#include "core/Files.h"
#include "core/Json.h"
#include "core/Signals.h"
#include "standin/BookPage.h"
#include "standin/protocols/AdService.h"
#include "standin/protocols/LoginService.h"
#include "standin/protocols/MobileSiteService.h"
#include "standin/protocols/PeerService.h"
#include "standin/protocols/StoreService.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QProcess>
#include <QTemporaryDir>

#include <csignal>
#include <iostream>
#include <sys/prctl.h>

using namespace standin;

namespace {

const QMap<QString, Fault> kFaultsByName = {
    {"slow", Fault::Slow},         {"trickling", Fault::Trickling},
    {"broken", Fault::Broken},     {"empty", Fault::Empty},
    {"nonsense", Fault::Nonsense}, {"error", Fault::ServerError},
    {"refusing", Fault::Refusing}, {"dropping", Fault::Dropping},
    {"hanging", Fault::Hanging},   {"unanswered", Fault::Unanswered},
};

// The split is at the last '=', so a path may hold some itself: "/imp/request.s?op=ms=slow" spoils
// "/imp/request.s?op=ms" with "slow". An unknown fault name stops the whole start.
void addFaults(StandIn& server, const QStringList& wishes)
{
    for (const QString& wish : wishes) {
        const auto fault = kFaultsByName.find(wish.section('=', -1));
        if (fault == kFaultsByName.end())
            throw std::runtime_error("no such fault: " + wish.toStdString());
        server.fail(wish.section('=', 0, -2), *fault, {.delay = std::chrono::seconds(4)});
    }
}

/// Writes the app's share configuration, and makes the peer apps the handlers of their schemes for whoever has `folder`
/// among their data folders.
void prepareSharing(StandIn& server, const QString& configuration, const QString& folder)
{
    const QJsonObject values = server.with<SharingService>([](auto& service) { return service.configuration(); });
    // The peer program is expected in the same directory as this executable.
    const QString peer = QCoreApplication::applicationDirPath() + "/kemlin-standin-peer";
    if (!PeerService::install(folder, peer) || !Files::write(configuration, Json::write(values).toUtf8()))
        throw std::runtime_error("cannot prepare the peer apps");
}

// Gives back the program's own exit code. The event loop has to run in the meantime, since the
// servers answer the program from this process.
int run(const QStringList& command)
{
    QProcess program;
    program.setProcessChannelMode(QProcess::ForwardedChannels);
    program.setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGTERM); });
    program.start(command.first(), command.sliced(1));
    if (!program.waitForStarted(-1))
        throw std::runtime_error("cannot run " + command.first().toStdString());
    QObject::connect(&program, &QProcess::finished, qApp, &QCoreApplication::quit);
    QCoreApplication::exec();
    // After a signal it is still running, and keeps its servers until it has ended.
    program.terminate();
    program.waitForFinished();
    // An exit code means something only after a normal exit; a program ended by a signal counts as
    // a failure.
    return program.exitStatus() == QProcess::NormalExit ? program.exitCode() : EXIT_FAILURE;
}

// The server comes first, because the certificate, the share configuration and the addresses are
// all taken from it. The variables come last, when the files they point to exist.
int serve(const QStringList& arguments, const QStringList& command)
{
    QCommandLineParser options;
    options.setApplicationDescription("Answers for all of Kemlin's servers on this machine.");
    options.addHelpOption();
    options.addOptions({
        {"port", "The port for HTTP.", "number", "0"},
        {"secure-port", "The port for HTTPS.", "number", "0"},
        {"fail", "Spoils the answers for a path: " + kFaultsByName.keys().join(", ") + '.', "path=fault"},
        {"books", "Offers the ePub and TXT files of a folder in the book store, for free.", "folder"},
        {"all-ads", "Serves a boot ad and an animation besides the banners; both show from the next launch on."},
        {"update", "Announces a newer version."},
        {"run", "Last option: runs a program against the stand-in and ends with it.", "program"},
    });
    // A separate --run does not get this far, as main cuts the arguments before it; the option is
    // declared for the help text. Unknown options and --help end the process here.
    options.process(arguments);

    StandIn server(options.value("port").toUShort(), options.value("secure-port").toUShort());
    addFaults(server, options.values("fail"));
    for (const QString& books : options.values("books")) {
        if (server.with<StoreService>([&](StoreService& store) { return store.addBooksOfFolder(books); }) == 0)
            throw std::runtime_error("no ePub or TXT files in " + books.toStdString());
    }
    // Banners are on for every run of this program, although the service by itself offers nothing.
    server.with<AdService>([all = options.isSet("all-ads")](auto& ads) { ads.offer = {true, all, all}; });
    server.with<MobileSiteService>([&](auto& site) { site.hasUpdate = options.isSet("update"); });
    Signals::onQuit(QCoreApplication::quit);
    const QTemporaryDir folder;
    const QString certificate = folder.filePath("stand-in.pem");
    if (!folder.isValid() || !Files::write(certificate, server.certificate()))
        throw std::runtime_error("cannot write the certificate");
    const QString page = folder.filePath("page.svg");
    if (!Files::write(page, drawBookPage()))
        throw std::runtime_error("cannot write the page for the camera");
    const QString sharing = folder.filePath("share.json");
    prepareSharing(server, sharing, folder.path());
    // The temporary folder stands first, so its handlers are found before the system's. Setting
    // the variable replaces the built-in default, which is why that default is spelled out for
    // when it was unset.
    const QString dataFolders =
        folder.path() + ':' + qEnvironmentVariable("XDG_DATA_DIRS", "/usr/local/share:/usr/share");

    // Setting the variables in this process is enough for a program started later, which inherits
    // them. Without a program they are printed as shell lines instead, each flushed at once for a
    // reader on a pipe.
    for (const auto& [name, value] :
         {std::pair("KEMLIN_SERVER", server.address()), std::pair("KEMLIN_SERVER_LOGIN", server.secureAddress()),
          std::pair("KEMLIN_SHARE_CONFIG", sharing), std::pair("XDG_DATA_DIRS", dataFolders),
          std::pair("KEMLIN_TRUSTED_CA", certificate), std::pair("KEMLIN_SPARE_CAMERA", page)}) {
        qputenv(name, value.toLocal8Bit());
        if (command.isEmpty())
            std::cout << "export " << name << '=' << value.toStdString() << std::endl;
    }
    // Goes to stderr, so that stdout holds nothing but the export lines and a shell can evaluate
    // it.
    std::cerr << "Log in as " << LoginService::kDemoAccount << " with the password " << LoginService::kDemoPassword
              << "\nWhat is shared shows at " << server.address().toStdString() << "/shared\n";
    return command.isEmpty() ? QCoreApplication::exec() : run(command);
}

} // namespace

int main(int argc, char** argv)
{
    const QCoreApplication application(argc, argv);
    const QStringList arguments = QCoreApplication::arguments();
    const qsizetype split = arguments.indexOf("--run");
    try {
        return split < 0 ? serve(arguments, {}) : serve(arguments.first(split), arguments.sliced(split + 1));
    } catch (const std::exception& error) {
        std::cerr << "kemlin-standin: " << error.what() << '\n';
        return EXIT_FAILURE;
    }
}
