#pragma once

#include "standin/StandIn.h"
#include "testsupport/Waiting.h"

/// A stand-in that is the app's every server for as long as it lives. Make it a member of the fixture.
class TestServer : public standin::StandIn {
public:
    TestServer();
    ~TestServer();

    /// Waits until a path has had `count` requests.
    [[nodiscard]] bool waitForRequests(const QString& path, qsizetype count = 1) const;
};
