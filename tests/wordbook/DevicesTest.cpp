/*
 * Runs the wordbook in separate processes, feeds them random commands and compares their databases
 * with a simple model or with the server. Commands go out as lines and each is confirmed by one
 * line, so counting answers tells how far a process has got. One case kills the process again and
 * again and checks that confirmed changes survive; the other lets two processes sync with one
 * account until they agree. A process starts with the first command sent to it and again after a
 * kill, always in the same container.
 */
#include "WordBookFixture.h"

#include "standin/protocols/LoginService.h"

#include <QCoreApplication>
#include <QProcess>

#include <random>

namespace {

const QString kAccount = QStringLiteral("ann");

/// Each kept word with its review stage; -1 when it is out of the plan.
using Stages = QMap<QString, int>;

struct Command {
    QString verb;
    QString word = "-";

    // The model of what each command does. Adding puts an absent word, or one out of the plan, at
    // stage 1 and leaves a planned one alone. Remembering moves a planned word up a stage; from 9
    // it leaves the plan with -1 but is still kept. Other verbs, such as sync, change nothing.
    void applyTo(Stages& stages) const
    {
        const int stage = stages.value(word, -1);
        if (verb == "add" && stage < 0)
            stages[word] = 1;
        else if (verb == "delete")
            stages.remove(word);
        else if (verb == "remember" && stage > 0)
            stages[word] = stage == 9 ? -1 : stage + 1;
    }
};

/// The wordbook in a process of its own.
class Device {
public:
    Device(TestServer& server, const QString& name) : container_(Paths::temporary(name))
    {
        // The child reads these by position: container, server address, account, then the cookies
        // that make it logged in from the start.
        arguments_ = {container_, server.url(kSyncPath + "?requestNum=7").toString(), kAccount};
        server.with<standin::LoginService>([&](auto& login) {
            login.addAccount(kAccount, "secret");
            for (const QNetworkCookie& cookie : login.cookiesFor(kAccount))
                arguments_.append(cookie.toRawForm(QNetworkCookie::NameAndValueOnly) + "; path=/");
        });
        process_.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    }
    ~Device() { kill(); }

    void send(const Command& command)
    {
        // After a kill, the next command brings the device back with the data it left behind.
        if (process_.state() == QProcess::NotRunning)
            process_.start(QCoreApplication::applicationDirPath() + "/wordbook-device", arguments_);
        process_.write((command.verb + ' ' + command.word + '\n').toUtf8());
    }

    bool answer()
    {
        // Output may arrive in pieces, so reading waits for a whole line. A false result means
        // that the command was answered but refused.
        while (!process_.canReadLine()) {
            if (!process_.waitForReadyRead(60'000))
                throw std::runtime_error("the device does not answer");
        }
        return process_.readLine() == "ok\n";
    }

    bool run(const Command& command)
    {
        send(command);
        return answer();
    }

    /// Answers how many more commands it had confirmed.
    qsizetype kill()
    {
        process_.kill();
        process_.waitForFinished();
        // Answers already written before the kill are still in the pipe and count as confirmed. A
        // device that was never started has nothing to read.
        return process_.isOpen() ? process_.readAll().count('\n') : 0;
    }

    Stages stages() const
    {
        // Reads the file directly, so the device should not be writing: it has been killed or has
        // confirmed its last command.
        Database file(container_ + "/Documents/wordbookPro.db", {}, Database::Prepare());
        EXPECT_EQ(file.value("PRAGMA integrity_check"), "ok");
        Stages stages;
        // A word without a review row gets -1 from the join. Deleted words may still have a row
        // marked as removed, which must not count as kept.
        for (const auto& row : file.query("SELECT WORD, ifnull(PROGRESS, -1) FROM WORDBOOK"
                                          " LEFT JOIN REMTABLE USING (WORD, USERNAME) WHERE OP <> 'remove'")) {
            EXPECT_FALSE(stages.contains(row.text(0))) << row.text(0) << " is there twice";
            stages[row.text(0)] = int(row.integer(1));
        }
        return stages;
    }

private:
    const QString container_;
    QStringList arguments_;
    QProcess process_;
};

class Devices : public testing::Test {
protected:
    // The seed repeats the random choices of a run, but not how far a device had got at the moment
    // of a kill.
    Devices() { std::cout << "--gtest_random_seed=" << seed_ << '\n'; }

    int below(int limit) { return std::uniform_int_distribution(0, limit - 1)(random_); }

    Command anyChange()
    {
        const QStringList verbs = {"add", "add", "delete", "remember", "remember"};
        // Only 25 words are in use, so commands often meet words that were already added, deleted
        // or remembered.
        return {verbs[below(verbs.size())], "word" + QString::number(below(25))};
    }

    Stages onServer()
    {
        const auto words = server.with<standin::WordBookService>([](auto& service) { return service.words(kAccount); });
        Stages stages;
        for (const auto& [word, details] : words.asKeyValueRange())
            stages[word] = details.progress.toInt();
        return stages;
    }

    TestServer server;

private:
    // Must stay above the generator, which is initialised from it; members are initialised in the
    // order they are declared.
    const int seed_ = testing::UnitTest::GetInstance()->random_seed();
    std::mt19937 random_{unsigned(seed_)};
};

} // namespace

TEST_F(Devices, AKilledOneKeepsExactlyWhatItConfirmed)
{
    Device device(server, "device");
    Stages expected;
    for (int life = 0; life < 60; ++life) {
        QList<Command> commands;
        for (int count = 0; count < 150; ++count)
            commands.append(below(8) == 0 ? Command{below(4) == 0 ? "sync" : "start"} : anyChange());
        for (const Command& command : commands)
            device.send(command);
        // All 150 commands are already sent and at most 100 answers are awaited here, so the
        // device usually still has work when it is killed.
        qsizetype confirmed = 1 + below(100);
        for (int count = 0; count < confirmed; ++count)
            device.answer();
        QThread::usleep(below(3000));
        confirmed += device.kill();

        // With 40 confirmed, commands 0 to 39 must have taken effect and command 40 may have. If
        // the file differs, that single one is tried; a second unconfirmed change would fail the
        // comparison.
        for (const Command& command : commands.first(confirmed))
            command.applyTo(expected);
        const Stages found = device.stages();
        // The command under way may have been written without being confirmed.
        if (found != expected && confirmed < commands.size())
            commands[confirmed].applyTo(expected);
        ASSERT_EQ(found.toStdMap(), expected.toStdMap()) << "life " << life;
    }
    EXPECT_GT(server.requests(kSyncPath).size(), 30) << "the kills must fall among syncs";

    ASSERT_TRUE(device.run({"sync"}));
    // After all the kills, one full sync must leave the device, the server and the model with the
    // same words.
    EXPECT_EQ(device.stages().toStdMap(), expected.toStdMap());
    EXPECT_EQ(onServer().toStdMap(), expected.toStdMap());
}

TEST_F(Devices, TwoOnOneAccountEndWithTheSameWords)
{
    Device first(server, "first");
    Device second(server, "second");
    first.run({"add", "apple"});
    first.run({"add", "pear"});
    second.run({"add", "plum"});
    // Three syncs are needed: the first device uploads, the second takes that and adds its own
    // changes, and the first then fetches those.
    const auto exchange = [&] { return first.run({"sync"}) && second.run({"sync"}) && first.run({"sync"}); };
    ASSERT_TRUE(exchange());
    second.run({"delete", "apple"});
    second.run({"remember", "pear"});
    ASSERT_TRUE(exchange());
    EXPECT_EQ(first.stages().toStdMap(), (std::map<QString, int>{{"pear", 2}, {"plum", 1}}));

    for (int round = 0; round < 25; ++round) {
        // Both change the same few words, and their syncs run into each other.
        for (Device* device : {&first, &second}) {
            for (int count = 0; count < 40; ++count)
                device->send(below(6) == 0 ? Command{"start"} : anyChange());
            device->send({"sync"});
        }
        // Forty changes and one sync make 41 answers for each device. Their results are ignored,
        // because a sync may be refused here.
        for (int count = 0; count <= 40; ++count) {
            first.answer();
            second.answer();
        }
        // A sync is refused while one that was only started is still under way.
        for (Device* device : {&first, &second, &first})
            ASSERT_TRUE(waitUntil([&] { return device->run({"sync"}); }));
        // Which device wins a conflict is left open; both only have to match the server.
        ASSERT_EQ(first.stages().toStdMap(), onServer().toStdMap()) << "round " << round;
        ASSERT_EQ(second.stages().toStdMap(), onServer().toStdMap()) << "round " << round;
    }
}
