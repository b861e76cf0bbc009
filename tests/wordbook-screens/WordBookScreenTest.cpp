/*
 * Turns steps that the wordbook cases share into taps, drags and direct calls on the launched app.
 * Helpers that change something wait for it to finish or for the screen to rest, so a case can go
 * on at once. Rows are read back from the visible cells, and their comparison is repeated until it
 * holds or time runs out.
 */
#include "WordBookScreenTest.h"

#include "auth/AuthServer.h"
#include "core/UserDefaults.h"
#include "standin/protocols/LoginService.h"
#include "wordbook/KLWordbookCell.h"

namespace {

QStringList rowsWhere(const std::function<bool(const View&)>& wanted)
{
    // The map sorts by the top edge, so its values come out from top to bottom whatever order the
    // views are found in.
    QMap<double, QString> byHeight;
    for (const View* view : person::showingViews()) {
        if (dynamic_cast<const KLWordbookCell*>(view) && wanted(*view))
            byHeight.insert(view->frameInWindow().top(), view->accessibleName());
    }
    return byHeight.values();
}

} // namespace

WordBookScreenTest::WordBookScreenTest()
{
    // Has to be set before launch, so that the first-use hint stays away from cases that don't ask
    // for it.
    UserDefaults::standard().set("notFirstUseWordBook", true);
    launch();
}

void WordBookScreenTest::keep(const QStringList& words)
{
    for (const QString& word : words)
        book.addWord(Owner::app(), word, "ˈ" + word, "n. 关于" + word + "\\nvt. 第二行");
    settle();
}

void WordBookScreenTest::openTab()
{
    person::tap("单词本");
    person::waitForPart("所有单词(");
    person::waitForRest();
}

void WordBookScreenTest::logIn()
{
    using standin::LoginService;
    // An empty optional means that no error came back. The login page is not involved.
    ASSERT_FALSE(answerOf<std::optional<LoginError>>([](auto done) {
        AuthServer::sharedInstance().loginWithUserName(Owner::app(), LoginService::kDemoAccount,
                                                       LoginService::kDemoPassword, done);
    }));
}

void WordBookScreenTest::pull()
{
    // The drag starts at a fixed point, so the list must have stopped moving first.
    person::waitForRest();
    person::drag({160, 180}, {160, 440});
}

QStringList WordBookScreenTest::rows()
{
    return rowsWhere([](const View&) { return true; });
}

QStringList WordBookScreenTest::tickedRows()
{
    person::waitForRest();
    return rowsWhere([](const View& row) { return row.accessibleState().checked; });
}

testing::AssertionResult WordBookScreenTest::rowsBecome(const QStringList& expected)
{
    if (waitUntil([&] { return rows() == expected; }))
        return testing::AssertionSuccess();
    // Rows are read again here, so the message shows them as they were after the wait ran out.
    return testing::AssertionFailure() << "the rows are " << rows().join(", ").toStdString();
}
