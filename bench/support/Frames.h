#pragma once

#include <benchmark/benchmark.h>
#include <chrono>
#include <functional>

/// Runs the main loop.
void runFor(std::chrono::milliseconds time);

/// Calls `then` at the end of the first frame in which `holds`, unless `context` has gone. That frame is asked for if
/// nothing else brings one.
void atFirstFrameWhen(QObject& context, std::function<bool()> holds, std::function<void()> then);

/// Times `change` together with the frame that shows it. "missed" counts those that took longer than a 60th of a
/// second.
void measureFrames(benchmark::State& state, const std::function<void()>& change);

/// A `main` that runs the benchmarks in the real app, off the screen unless QT_QPA_PLATFORM says otherwise. `prepare`
/// may fill its empty container.
int runBenchmarksInApp(int argc, char** argv, const std::function<void()>& prepare = {});
