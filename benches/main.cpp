#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdio>
#include <ostream>
#include <sstream>
#include <string>
#include <vector>

// Prints a line for each figure: name, figure, unit, limit, baseline, separated by tabs. A measurement gives
// its time and each of its counters, whose names are their units.

namespace {

using Run = benchmark::BenchmarkReporter::Run;

const std::string BASELINE = "_baseline";

std::string name_of(const Run& run, const std::string& ending = "") {
    const std::string& args = run.run_name.args;
    return run.run_name.function_name + ending + (args.empty() ? "" : "/" + args);
}

// Processor time doesn't count what else the machine does, unless the measurement has a clock of its own.
double time_of(const Run& run) {
    return run.run_name.time_type.empty() ? run.GetAdjustedCPUTime() : run.GetAdjustedRealTime();
}

// The limit for a unit among those of the label, "<=2ms >=500MB/s".
std::string limit_of(const Run& run, const std::string& unit) {
    std::istringstream words(run.report_label);
    for (std::string word; words >> word;) {
        const auto number_end = word.find_first_not_of("<>=.0123456789");
        if (number_end != std::string::npos && word.substr(number_end) == unit)
            return word.substr(0, number_end);
    }
    return "-";
}

class Lines : public benchmark::BenchmarkReporter {
  public:
    Lines() { SetErrorStream(&silence_); }

    bool ReportContext(const Context&) override { return true; }

    void ReportRuns(const std::vector<Run>& repetitions) override {
        if (repetitions.front().run_type == Run::RT_Aggregate) return;  // their means and deviations
        for (const Run& run : repetitions) {
            if (!run.error_occurred) continue;
            std::fprintf(stderr, "%s: %s\n", name_of(run).c_str(), run.error_message.c_str());
            failed_ = true;
            return;
        }
        // The quickest repetition is the one that the rest of the machine disturbed least.
        best_.push_back(
            *std::min_element(repetitions.begin(), repetitions.end(),
                              [](const Run& a, const Run& b) { return time_of(a) < time_of(b); }));
    }

    void Finalize() override {
        for (const Run& run : best_) {
            if (run.run_name.function_name.ends_with(BASELINE)) continue;
            const auto baseline = std::find_if(best_.begin(), best_.end(), [&](const Run& other) {
                return name_of(other) == name_of(run, BASELINE);
            });
            const bool has_baseline = baseline != best_.end();
            print(run, time_of(run), benchmark::GetTimeUnitString(run.time_unit),
                  has_baseline ? text(time_of(*baseline)) : "-");
            for (const auto& [unit, figure] : run.counters) {
                const bool compared = has_baseline && baseline->counters.contains(unit);
                print(run, figure, unit, compared ? text(baseline->counters.at(unit)) : "-");
            }
        }
    }

    bool failed() const { return failed_; }

  private:
    static std::string text(double figure) {
        char buffer[32];
        std::snprintf(buffer, sizeof buffer, "%.4g", figure);
        return buffer;
    }

    static void print(const Run& run, double figure, const std::string& unit, const std::string& baseline) {
        std::printf("%s\t%s\t%s\t%s\t%s\n", name_of(run).c_str(), text(figure).c_str(), unit.c_str(),
                    limit_of(run, unit).c_str(), baseline.c_str());
    }

    std::ostream silence_{nullptr};  // the library complains when a filter leaves nothing
    std::vector<Run> best_;
    bool failed_ = false;
};

}  // namespace

int main(int argc, char** argv) {
    std::string repetitions = "--benchmark_repetitions=5", time = "--benchmark_min_time=0.05";
    std::vector<char*> args{argv[0], repetitions.data(), time.data()};
    args.insert(args.end(), argv + 1, argv + argc);
    int count = static_cast<int>(args.size());
    benchmark::Initialize(&count, args.data());
    if (benchmark::ReportUnrecognizedArguments(count, args.data())) return 1;

    Lines lines;
    benchmark::RunSpecifiedBenchmarks(&lines);
    return lines.failed();
}
