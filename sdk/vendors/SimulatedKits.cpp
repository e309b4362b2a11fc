#include "sdk/vendors/SimulatedKits.h"

#include <stdexcept>

#include "platform/core/MainThread.h"
#include "sdk/json/Json.h"

namespace Veltrane {

namespace {

void FailWhen(Mood mood) {
    if (mood == Mood::Failing) throw std::runtime_error("This kit is broken.");
}

void AnswerLater(Mood mood, std::weak_ptr<int> alive, std::function<void()> answer) {
    constexpr float Seconds = 2, SecondsWhenSlow = 30;
    if (mood == Mood::Silent) return;
    MainThread::Current().PostAfter(mood == Mood::Slow ? SecondsWhenSlow : Seconds,
                                    [alive = std::move(alive), answer = std::move(answer)] {
                                        if (!alive.expired()) answer();
                                    });
}

}  // namespace

void SimulatedAttribution::Initialize(const std::string&, const std::string&) { FailWhen(mood); }

/// Raises the signal on another thread, like the real library.
void SimulatedAttribution::Start() {
    AnswerLater(mood, mark, [this] {
        MainThread::Current().RunInBackground(
            [this] { ConversionDataSuccess.Raise(R"({"af_status":"Organic"})"); });
    });
}

AttributionKit::Data SimulatedAttribution::ReadConversionData(const std::string& json) {
    auto values = Serialization::Json::GetPropertyTreeFromJson(json);
    Data data;
    for (auto [key, value] : values->Properties()) data[key] = Value(value->Value());
    return data;
}

void SimulatedSocialNetwork::Initialize(const Settings&, std::function<void()> ready,
                                        std::function<void(bool)>) {
    FailWhen(mood);
    AnswerLater(mood, mark, [this, ready = std::move(ready)] {
        isInitialized = true;
        ready();
    });
}

void SimulatedSocialNetwork::Refuse(const Answered& answered) {
    Answer answer;
    answer.isCancelled = true;
    answered(answer);
}

}  // namespace Veltrane
