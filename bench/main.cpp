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
static constexpr bool kChecksTimeAndMemory = false;
#else
static constexpr bool kChecksTimeAndMemory = true;
#endif

namespace {

struct BenchmarkLimit {
    std::string benchmark, what;  // `what` is measured: "time", in the benchmark's own unit, or one of its counters
    double most = 0;              // the highest value that is allowed
    int timesBroken = 0;          // how often the benchmark has exceeded this limit
};

// Only looks benchmarks up, and runs none.
class BenchmarkFinder : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context&) override { return false; }  // false: nothing is run
    void ReportRuns(const std::vector<Run>&) override {}
};

// Prints what the benchmarks measure, and checks it against the limits in bench/promises.txt.
class LimitChecker : public benchmark::ConsoleReporter {
public:
    LimitChecker() {
        std::ifstream in(SOURCE_DIR "/bench/promises.txt");
        for (std::string line; std::getline(in, line);) {
            std::istringstream words(line);
            BenchmarkLimit limit;
            if (!line.empty() && line[0] != '#' && words >> limit.benchmark >> limit.what >> limit.most) _limits.push_back(limit);
        }
        BenchmarkFinder finder;
        for (const BenchmarkLimit& limit : _limits) {
            if (benchmark::RunSpecifiedBenchmarks(&finder, "^" + limit.benchmark + "(/|$)") > 0) continue;
            std::fprintf(stderr, "promises.txt: there is no benchmark %s\n", limit.benchmark.c_str());
            _areLimitsKept = false;
        }
    }
    void ReportRuns(const std::vector<Run>& runs) override {
        ConsoleReporter::ReportRuns(runs);
        for (const Run& run : runs)
            for (BenchmarkLimit& limit : _limits) {
                if (run.run_name.function_name + (run.run_name.args.empty() ? "" : "/" + run.run_name.args) != limit.benchmark) continue;
                const bool isTime = limit.what == "time";
                if (!kChecksTimeAndMemory && (isTime || limit.what == "MB")) continue;
                const auto counter = run.counters.find(limit.what);
                if (!isTime && counter == run.counters.end()) {
                    std::fprintf(stderr, "promises.txt: %s does not measure %s\n", limit.benchmark.c_str(), limit.what.c_str());
                    _areLimitsKept = false;
                    continue;
                }
                // Benchmarks that measure their time themselves report it as real time. For all others the processor time counts.
                const double time = run.run_name.time_type == "manual_time" ? run.GetAdjustedRealTime() : run.GetAdjustedCPUTime();
                const double is = isTime ? time : counter->second.value;
                if (is <= limit.most) continue;
                std::fprintf(stderr, "%s: %s is %g, promised were %g\n", limit.benchmark.c_str(), limit.what.c_str(), is, limit.most);
                if (++limit.timesBroken > 1) _areLimitsKept = false;
                else _suspects += (_suspects.empty() ? "^(" : "|") + run.run_name.str();
            }
    }
    // Runs the benchmarks that exceeded a limit once more, alone. Only those that exceed it again count.
    bool AreLimitsKept() {
        if (_suspects.empty()) return _areLimitsKept;
        std::fprintf(stderr, "Once more, alone:\n");
        if (!benchmark::RunSpecifiedBenchmarks(this, std::exchange(_suspects, {}) + ")$")) _areLimitsKept = false;
        std::fprintf(stderr, _areLimitsKept ? "All promises are kept.\n" : "A promise is broken.\n");
        return _areLimitsKept;
    }

private:
    std::vector<BenchmarkLimit> _limits;
    std::string _suspects;  // the benchmarks that exceeded a limit, as a filter that runs only these
    bool _areLimitsKept = true;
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
    LimitChecker checker;
    benchmark::RunSpecifiedBenchmarks(&checker);
    return checker.AreLimitsKept() ? 0 : 1;
}
