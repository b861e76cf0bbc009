/*
 * Starts the app delegate and returns it once its window is active and a first frame has appeared.
 */
#include "testapp/AppTest.h"

#include "testui/WindowTest.h"

KemlinDictAppDelegate& AppTest::launch()
{
    app = std::make_unique<KemlinDictAppDelegate>();
    app->didFinishLaunching();
    activate(app->window());
    if (!waitUntil([this] { return app->hasAppeared(); }))
        throw std::runtime_error("the app never drew its first frame");
    return *app;
}

void AppTest::quit()
{
    // TearDown() comes here too, also when no app was launched or the test has already quit it.
    if (app)
        app->willTerminate();
    app.reset();
}
