#pragma once

#include "KLWordBookManager/KLWordBook.h"
#include "testapp/AppTest.h"
#include "testui/Person.h"

/// The whole app, launched, with a stand-in for its servers.
class WordBookScreenTest : public OnlineAppTest {
protected:
    WordBookScreenTest();

    /// Saves words as the result page does, with made-up definitions.
    void keep(const QStringList& words);
    static void openTab();
    static void logIn();
    static void pull();

    /// The words of the rows in sight, from the top.
    static QStringList rows();
    static QStringList tickedRows();
    [[nodiscard]] static testing::AssertionResult rowsBecome(const QStringList& expected);

    KLWordBook& book = KLWordBook::sharedInstance();
};
