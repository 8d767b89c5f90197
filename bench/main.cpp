// Runs the benchmarks and compares them with the limits in promises.txt. A benchmark that exceeds its limit is measured once more, alone:
// other work of the machine may have slowed it down. Ends with 1 when it exceeds the limit again.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <fstream>
#include <sstream>
#include <utility>

#include "app/command_line.h"
#include "measured.h"

#if __has_feature(address_sanitizer)
// Sanitizers slow the game down and take memory: with them only counters such as "allocations" are checked.
static constexpr bool kIsTimed = false;
#else
static constexpr bool kIsTimed = true;
#endif

namespace {

struct Promise {
    std::string benchmark, what;  // `what` is measured: "time", in the benchmark's own unit, or one of its counters
    double most = 0;              // the highest value that is allowed
    int timesBroken = 0;          // how often the benchmark has exceeded this limit
};

// Only looks benchmarks up, and runs none.
class BenchmarkFinder : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context&) override { return false; }
    void ReportRuns(const std::vector<Run>&) override {}
};

class PromiseChecker : public benchmark::ConsoleReporter {
public:
    PromiseChecker() {
        std::ifstream in(SOURCE_DIR "/bench/promises.txt");
        for (std::string line; std::getline(in, line);) {
            std::istringstream words(line);
            Promise promise;
            if (!line.empty() && line[0] != '#' && words >> promise.benchmark >> promise.what >> promise.most) _promises.push_back(promise);
        }
        BenchmarkFinder finder;
        for (const Promise& promise : _promises) {
            if (benchmark::RunSpecifiedBenchmarks(&finder, "^" + promise.benchmark + "(/|$)") > 0) continue;
            std::fprintf(stderr, "promises.txt: there is no benchmark %s\n", promise.benchmark.c_str());
            _arePromisesKept = false;
        }
    }
    void ReportRuns(const std::vector<Run>& runs) override {
        ConsoleReporter::ReportRuns(runs);
        for (const Run& run : runs)
            for (Promise& promise : _promises) {
                if (run.run_name.function_name + (run.run_name.args.empty() ? "" : "/" + run.run_name.args) != promise.benchmark) continue;
                const bool isTime = promise.what == "time";
                if (!kIsTimed && (isTime || promise.what == "MB")) continue;
                const auto counter = run.counters.find(promise.what);
                if (!isTime && counter == run.counters.end()) {
                    std::fprintf(stderr, "promises.txt: %s does not measure %s\n", promise.benchmark.c_str(), promise.what.c_str());
                    _arePromisesKept = false;
                    continue;
                }
                // Benchmarks that measure their time themselves report it as real time. For all others the processor time counts.
                const double time = run.run_name.time_type == "manual_time" ? run.GetAdjustedRealTime() : run.GetAdjustedCPUTime();
                const double is = isTime ? time : counter->second.value;
                if (is <= promise.most) continue;
                std::fprintf(stderr, "%s: %s is %g, promised were %g\n", promise.benchmark.c_str(), promise.what.c_str(), is, promise.most);
                if (++promise.timesBroken > 1) _arePromisesKept = false;
                else _suspects += (_suspects.empty() ? "^(" : "|") + run.run_name.str();
            }
    }
    bool ArePromisesKept() {
        if (_suspects.empty()) return _arePromisesKept;
        std::fprintf(stderr, "Once more, alone:\n");
        if (!benchmark::RunSpecifiedBenchmarks(this, std::exchange(_suspects, {}) + ")$")) _arePromisesKept = false;
        std::fprintf(stderr, _arePromisesKept ? "All promises are kept.\n" : "A promise is broken.\n");
        return _arePromisesKept;
    }

private:
    std::vector<Promise> _promises;
    std::string _suspects;  // the benchmarks that exceeded a limit, as a filter that runs only these
    bool _arePromisesKept = true;
};

}  // namespace

int main(int count, char** arguments) {
    BenchmarkOptions& measured = BenchmarkOptions::Get();
    CommandLine line(
        "benchmarks [--benchmark_filter=NAME] [options]\n"
        "Measures what must stay fast and holds it to bench/promises.txt. The options are for HomeScreenAndEveryPage, which lists what "
        "each "
        "page costs.");
    line.Option("--player", "FOLDER", "whose game, with his `saves` and `cloud`; they stay as they are", measured.player)
        .Option("--size", "1080x1920", "of the window", [&](auto& size) { return line.ReadSize(size, measured.width, measured.height); })
        .Option("--pages", "a,b", "only these", measured.pages)
        .Switch("--touched", "while a finger moves up and down on the page, as whoever scrolls does it", measured.isTouched)
        .Switch("--count", "paints nothing: batches and screens are known soon, and no times", measured.onlyCounts)
        .Option(
            "--pictures", "FOLDER", "draws each twice: as a player sees it, and with all that is hidden painted, too", measured.pictures);
    const bool isHelpWanted = std::any_of(arguments, arguments + count, [](std::string_view a) { return a == "--help"; });
    if (!isHelpWanted) benchmark::Initialize(&count, arguments);  // removes the benchmark library's options from `arguments`
    if (const auto end = line.Read(count, arguments)) return *end;
    PromiseChecker checker;
    benchmark::RunSpecifiedBenchmarks(&checker);
    return checker.ArePromisesKept() ? 0 : 1;
}
