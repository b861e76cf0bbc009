#pragma once

#include <functional>

/// The body of a test program's main(). Gives every case a process and an empty container of its own, also when the
/// program is started by hand with many cases, since the app's shared objects live as long as their process.
///
/// `run` makes the application object and then calls runTestCase().
int testMain(int& argc, char** argv, const std::function<int()>& run);

/// Runs the case, then lets the workers finish.
int runTestCase();
