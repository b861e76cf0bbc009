/*
 * Runs each case with a QCoreApplication, for tests that need no window.
 */
#include "testsupport/TestMain.h"

#include <QCoreApplication>

int main(int argc, char** argv)
{
    return testMain(argc, argv, [&] {
        const QCoreApplication application(argc, argv);
        return runTestCase();
    });
}
