// Prints one line per comparison: its name, our time, the other implementation's time, and the ratio. To add
// a comparison, put a source file into the folder of its module. Give all its benchmarks the same name before
// the slash, and call ours "ours":
//
//     BENCHMARK(ParseConfiguration)->Name("Parse a configuration/ours");
//     BENCHMARK(ParseConfigurationWithOther)->Name("Parse a configuration/nlohmann-json");

#include <algorithm>
#include <benchmark/benchmark.h>
#include <cstdio>
#include <map>
#include <string>
#include <vector>

namespace {

std::string TimeText(double seconds) {
    const std::pair<double, const char*> units[] = {{1, "s"}, {1e-3, "ms"}, {1e-6, "us"}, {1e-9, "ns"}};
    auto unit = std::begin(units);
    while (seconds < unit->first && unit + 1 != std::end(units)) ++unit;
    char text[32];
    std::snprintf(text, sizeof text, "%.3g %s", seconds / unit->first, unit->second);
    return text;
}

/// The reason why a benchmark ended early, or an empty text. Newer versions of Google Benchmark have another
/// name for this field.
template <class Run>
const std::string& ErrorOf(const Run& run) {
    if constexpr (requires { run.skip_message; }) {
        return run.skip_message;
    } else {
        return run.error_message;
    }
}

class ComparisonReporter : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context&) override { return true; }

    void ReportRuns(const std::vector<Run>& runs) override {
        for (auto& run : runs) {
            if (run.run_type != Run::RT_Iteration) continue;
            if (auto& error = ErrorOf(run); !error.empty())
                std::printf("%s: %s\n", run.benchmark_name().c_str(), error.c_str());
            auto seconds = run.real_accumulated_time / static_cast<double>(run.iterations);
            auto& best =
                sides.try_emplace(run.family_index, Side{run.run_name.function_name, seconds}).first->second;
            best.seconds = std::min(best.seconds, seconds);
        }
    }

    void Finalize() override {
        std::printf("%-40s %10s %10s %7s\n", "", "ours", "other", "ratio");
        for (auto& [place, side] : sides) {
            if (side.IsOurs()) {
                PrintBesideOthers(side);
            } else if (!OursFor(side)) {
                std::printf("%-40s has no \"ours\" beside it\n", side.name.c_str());
            }
        }
    }

private:
    struct Side {
        std::string name;  ///< for example "Parse a configuration/ours"
        double seconds;    ///< the shortest time of all repetitions

        std::string Comparison() const { return name.substr(0, name.rfind('/')); }
        std::string Whose() const { return name.substr(name.rfind('/') + 1); }
        bool IsOurs() const { return Whose() == "ours"; }
    };

    const Side* OursFor(const Side& other) const {
        for (auto& [place, side] : sides) {
            if (side.IsOurs() && side.Comparison() == other.Comparison()) return &side;
        }
        return nullptr;
    }

    void PrintBesideOthers(const Side& ours) const {
        for (auto& [place, side] : sides) {
            if (side.IsOurs() || side.Comparison() != ours.Comparison()) continue;
            std::printf("%-40s %10s %10s %7.2f  %s\n", ours.Comparison().c_str(),
                        TimeText(ours.seconds).c_str(), TimeText(side.seconds).c_str(),
                        ours.seconds / side.seconds, side.Whose().c_str());
        }
    }

    std::map<int64_t, Side> sides;  ///< the key is the benchmark's number, in the order of registration
};

}  // namespace

int main(int count, char** arguments) {
    // Run the repetitions of all benchmarks in random order, so that other load on the machine affects them
    // equally.
    std::string defaults[] = {"--benchmark_repetitions=5", "--benchmark_min_time=0.05",
                              "--benchmark_enable_random_interleaving=true"};
    std::vector<char*> all{arguments[0]};
    for (auto& argument : defaults) all.push_back(argument.data());
    all.insert(all.end(), arguments + 1, arguments + count);
    auto size = static_cast<int>(all.size());
    benchmark::Initialize(&size, all.data());
    if (benchmark::ReportUnrecognizedArguments(size, all.data())) return 1;
    ComparisonReporter reporter;
    benchmark::RunSpecifiedBenchmarks(&reporter);
}
