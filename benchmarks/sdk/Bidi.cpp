// Compares our ordering and joining of letters, in lines that mix left-to-right and right-to-left text, with
// FriBidi. Both read and write UTF-8. The aim is to be faster, although ours also decomposes and composes
// letters.

#include <benchmark/benchmark.h>
#include <fribidi.h>
#include <string>
#include <vector>

#include "platform/files/Files.h"
#include "sdk/json/Json.h"
#include "sdk/localization/BidiEngine.h"

namespace {

using Veltrane::Localization::Bidi::BidiData;
using Veltrane::Localization::Bidi::BidiEngine;

const std::vector<std::string>& Lines() {
    static const auto lines = [] {
        const std::string samples[] = {"اربح 250 نقطة في السباق القادم",
                                       "קחו את הרכב אל המוסך לפני 18:30",
                                       "Play \"الأضواء الخافتة\" on channel 7",
                                       "לחצו על OK (פעמיים) כדי לשמור",
                                       "مرحبًا Veltrane! السرعة 120 كم/س، والوقود 45%",
                                       "Mission 12: Reach the harbour before the others do"};
        std::vector<std::string> all;
        for (int i = 0; i < 10'000; ++i) all.push_back(samples[i % 6] + ' ' + std::to_string(i));
        return all;
    }();
    return lines;
}

void Order(benchmark::State& state) {
    BidiEngine::SetData(Veltrane::Serialization::Json::DeserializeFromString<BidiData>(
        platform::Files::ReadText("assets/Localization/bidi.json")));
    for (auto _ : state) {
        for (auto& line : Lines()) benchmark::DoNotOptimize(BidiEngine::LogicalToVisual(line));
    }
}

void OrderWithFriBidi(benchmark::State& state) {
    std::vector<FriBidiChar> logical(1000), visual(1000);
    std::vector<char> text(4000);
    for (auto _ : state) {
        for (auto& line : Lines()) {
            auto length = fribidi_charset_to_unicode(FRIBIDI_CHAR_SET_UTF8, line.data(), int(line.size()),
                                                     logical.data());
            FriBidiParType direction = FRIBIDI_PAR_ON;
            fribidi_log2vis(logical.data(), length, &direction, visual.data(), nullptr, nullptr, nullptr);
            fribidi_unicode_to_charset(FRIBIDI_CHAR_SET_UTF8, visual.data(), length, text.data());
            benchmark::DoNotOptimize(std::string(text.data()));
        }
    }
}

BENCHMARK(Order)->Name("Order 10,000 mixed lines/ours");
BENCHMARK(OrderWithFriBidi)->Name("Order 10,000 mixed lines/FriBidi");

}  // namespace
