// Prints one line per comparison: its name, our time, the other's time, the ratio. To add one, drop a source
// into the folder of its module and name two benchmarks alike, ours and the other:
//
//     BENCHMARK(ParseConfiguration)->Name("Parse a configuration/ours");
//     BENCHMARK(ParseConfigurationWithOther)->Name("Parse a configuration/nlohmann-json");

#include <algorithm>
#include <benchmark/benchmark.h>
#include <cstdio>
#include <limits>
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

class ComparisonReporter : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context&) override { return true; }

    void ReportRuns(const std::vector<Run>& runs) override {
        for (auto& run : runs) {
            if (run.run_type != Run::RT_Iteration) continue;
            auto& name = run.run_name.function_name;
            if (run.error_occurred) std::printf("%s: %s\n", name.c_str(), run.error_message.c_str());
            auto split = name.rfind('/');
            auto& comparison = Find(name.substr(0, split));
            comparison.place = std::min(comparison.place, run.family_index);
            comparison.Add(split == std::string::npos ? "ours" : name.substr(split + 1),
                           run.real_accumulated_time / static_cast<double>(run.iterations));
        }
    }

    void Finalize() override {
        std::ranges::sort(comparisons, {}, &Comparison::place);
        std::printf("%-52s %10s %10s %7s\n", "", "ours", "other", "ratio");
        for (auto& comparison : comparisons) {
            auto other = comparison.other.empty() ? "" : TimeText(comparison.othersTime);
            auto ratio = comparison.other.empty() ? 0 : comparison.ours / comparison.othersTime;
            std::printf("%-52s %10s %10s", comparison.name.c_str(), TimeText(comparison.ours).c_str(),
                        other.c_str());
            if (ratio > 0) std::printf(" %7.2f  %s", ratio, comparison.other.c_str());
            std::printf("\n");
        }
    }

private:
    struct Comparison {
        std::string name;
        std::string other = {};
        double ours = 0, othersTime = 0;  ///< seconds, the best of all repetitions
        int64_t place = std::numeric_limits<int64_t>::max();

        void Add(const std::string& side, double seconds) {
            if (side != "ours") other = side;
            auto& best = side == "ours" ? ours : othersTime;
            if (best == 0 || seconds < best) best = seconds;
        }
    };

    Comparison& Find(const std::string& name) {
        auto found = std::ranges::find(comparisons, name, &Comparison::name);
        return found == comparisons.end() ? comparisons.emplace_back(Comparison{name}) : *found;
    }

    std::vector<Comparison> comparisons;
};

}  // namespace

int main(int count, char** arguments) {
    // Both sides take turns, so that what else the machine does meets them alike.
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
