#include <benchmark/benchmark.h>
#include <fcntl.h>

#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "platform/diagnostics/BackgroundFile.h"

namespace zarn {
namespace {

/// The console goes nowhere, as the measurement is about the caller; the log file is a real one.
void WrittenEntry(benchmark::State& state) {
    static BackgroundFile file(open("/tmp/zarn_logger_bench.log", O_WRONLY | O_CREAT | O_TRUNC, 0600));
    static const Subscription listener =
        HVLogger::OnLogPushed().Subscribe([](std::string_view line) { file.Write(line, "\n"); });
    for (auto _ : state) HVLogger::Info("Download started", {{CEParamNameI::Attempt, 2}});
}
BENCHMARK(WrittenEntry)->Threads(1)->Threads(4);

/// With the names of its stack trace, which are known after the first time.
void WrittenError(benchmark::State& state) {
    for (auto _ : state) HVLogger::Error("Download failed", {{CEParamNameI::Attempt, 2}});
}
BENCHMARK(WrittenError);

void FilteredEntry(benchmark::State& state) {
    struct Warnings : AbstractDebug {
        DebugLevel LogLevelMinimum() const override { return DebugLevel::Warning; }
        void Log(const LogEntry&) override {}
    } sink;
    AbstractDebug& before = HVLogger::SetInstance(sink);
    for (auto _ : state) HVLogger::InfoFmt("Tick {}", state.iterations());
    HVLogger::SetInstance(before);
}
BENCHMARK(FilteredEntry);

}  // namespace
}  // namespace zarn
