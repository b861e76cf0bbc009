#pragma once

#include "shell/KemlinDictAppDelegate.h"
#include "testsupport/TestServer.h"
#include "testui/Person.h"

/// The whole app in a real window, with an empty container. It has no servers unless the fixture holds a TestServer,
/// as OnlineAppTest does.
class AppTest : public testing::Test {
protected:
    /// Settings and files can be prepared before it.
    KemlinDictAppDelegate& launch();
    /// Ends the app as closing it does. It can be launched again, though shared objects keep what they had in memory.
    void quit();

    void TearDown() override { quit(); }

    std::unique_ptr<KemlinDictAppDelegate> app;
};

class OnlineAppTest : public AppTest {
protected:
    TestServer server;
};
