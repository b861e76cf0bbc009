/*
 * Checks the text exchanged with the sync server, with no network involved. Requests are compared
 * character by character with the expected form, answers are read into either actions or an error,
 * and repeated actions for a word are merged. Every time is measured from one fixed moment, since
 * review times travel as an age in seconds.
 */
#include "KLWordBookManager/KLWordBookSync.h"
#include "KLWordBookManager/ReceivedActions.h"
#include "testsupport/Waiting.h"

#include <QTimeZone>

using namespace KLWordBookSync;

namespace {

const QDateTime kNow = QDateTime::fromSecsSinceEpoch(1'700'000'000).toUTC();

// Wraps the actions in an answer that reads as a success. If it were taken for a refusal, the
// access to the variant would throw.
SyncActions actionsOf(const QByteArray& actions)
{
    const QByteArray answer = "<r><operation/><actionlist>" + actions + "</actionlist></r>";
    return std::get<SyncAnswer>(readAnswer(answer, kNow)).actions;
}

} // namespace

TEST(Protocol, WritesRequestsAsTheServerExpectsThem)
{
    // With no changes to send, the operation is update and the action list is left out; with
    // changes it becomes commit.
    EXPECT_EQ(formBody(formatXml({}, {"0", "0"}, kNow)),
              "data=%3C%3Fxml%20version%3D%221.0%22%20encoding%3D%22utf-8%22%20%3F%3E%3Crequest%3E%3Ctype%3Ewords%3C%2F"
              "type%3E%3Coperation%3Eupdate%3C%2Foperation%3E%3CmaxLocalTimestamp%3E0%3C%2FmaxLocalTimestamp%3E%3C"
              "maxRemLocalTimestamp%3E0%3C%2FmaxRemLocalTimestamp%3E%3C%2Frequest%3E&version=2");
    // Spaces become %20, not a plus sign, and a real plus is escaped, while the marks at the end
    // stay as they are.
    EXPECT_EQ(formBody("café & +~*'();:,"), "data=caf%C3%A9%20%26%20%2B%7E*'();:,&version=2");

    // Three shapes of change: a word with details and review, one with review only, and a
    // deletion. A review 90 seconds ago is sent as 90; one 50 seconds ahead is sent as 0, never as
    // a negative age. The time of adding stays absolute.
    const SyncActions changes = {{"a", true, {"[ə]", "n.", ";x", kNow}, {"3", kNow.addSecs(-90)}},
                                 {"b", true, {}, {"-1", kNow.addSecs(50)}},
                                 {"c", false}};
    EXPECT_EQ(
        formatXml(changes, {"7", "8"}, kNow),
        R"(<?xml version="1.0" encoding="utf-8" ?><request><type>words</type><operation>commit</operation>)"
        "<maxLocalTimestamp>7</maxLocalTimestamp><maxRemLocalTimestamp>8</maxRemLocalTimestamp><actionlist>"
        R"(<action type="add"><word><![CDATA[a]]></word><wordInfo><phonetic><![CDATA[[ə]]]></phonetic>)"
        "<trans><![CDATA[n.]]></trans><tags><![CDATA[;x]]></tags><addtime>1700000000</addtime><flag>1</flag>"
        "</wordInfo><remInfo><progress><![CDATA[3]]></progress><remModifyTime>90</remModifyTime></remInfo></action>"
        R"(<action type="add"><word><![CDATA[b]]></word><remInfo><progress><![CDATA[-1]]></progress>)"
        "<remModifyTime>0</remModifyTime></remInfo></action>"
        R"(<action type="del"><word><![CDATA[c]]></word></action></actionlist></request>)");
}

TEST(Protocol, EveryRefusalHasItsError)
{
    const auto withCode = [](const QByteArray& code) { return "<r><operation/><errcode>" + code + "</errcode></r>"; };
    // A broken or cut-off document is an XML error, but a well-formed one of another kind is a
    // server error. The code is read despite the space before it and the text after it. The last
    // value is 2 to the power of 32, which would become 0 if cut to 32 bits and no longer look
    // like a refusal.
    const std::pair<QByteArray, SyncError> cases[] = {
        {"", SyncError::Xml},
        {"<r><operation/>", SyncError::Xml},
        {"<html/>", SyncError::Server},
        {"<r><errcode>8</errcode></r>", SyncError::LoginNeeded},
        {withCode("2"), SyncError::Xml},
        {withCode(" 4 full"), SyncError::ServerFull},
        {withCode("6"), SyncError::Server},
        {withCode("9"), SyncError::Server},
        {withCode("-3"), SyncError::Server},
        {withCode("4294967296"), SyncError::Server},
    };
    for (const auto& [answer, error] : cases) {
        const Outcome outcome = readAnswer(answer, kNow);
        // The type is checked first, since getting an error out of an outcome that holds an answer
        // would throw.
        EXPECT_TRUE(std::holds_alternative<SyncError>(outcome) && std::get<SyncError>(outcome) == error) << answer;
    }
}

TEST(Protocol, ActionsOfOneWordBecomeOne)
{
    ReceivedActions received;
    // Filed in two parts, as from two answers, so that merging has to work across them. An action
    // without a type leaves the add of kept standing, and one without a word is dropped.
    received.file(actionsOf(R"(
        <action type="add"><word>staged</word><trans>old</trans><addtime>4102444800</addtime>
            <progress>4</progress><remModifyTime>60.5</remModifyTime></action>
        <action type="add"><word>kept</word></action> <action><word>kept</word></action>
        <action type="add"><word>gone</word><addtime>1</addtime></action>
        <action type="add"><trans>no word</trans></action>)"));
    received.file(actionsOf(R"(<action type="add"><word>staged</word><trans><![CDATA[n]]>ew</trans></action>
                               <action type="del"><word>gone</word></action>)"));

    const KLWordBookItem item{.definition = "new", .time = QDateTime({2100, 1, 1}, {0, 0}, QTimeZone::utc())};
    // staged takes its new definition from the second part but keeps the time and stage of the
    // first. Its age of 60.5 seconds counts as 60, and 4102444800 is the start of 2100 in UTC. For
    // gone, the later deletion replaces the add.
    const SyncActions expected = {{"gone", false}, {"kept"}, {"staged", true, item, {"4", kNow.addSecs(-60)}}};
    EXPECT_EQ(received.actions(), expected);
}
