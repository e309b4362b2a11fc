/*
 * Simulates an attribution library and a social network. Where a method calls FailWhen, a failing
 * kit throws at once; delayed answers go through AnswerLater, which posts them to the main thread
 * after 2 seconds, or 30 when slow, and drops them when silent.
 */
#include "sdk/vendors/SimulatedKits.h"

#include <stdexcept>

#include "platform/core/MainThread.h"
#include "sdk/json/Json.h"

namespace Veltrane {

namespace {

void FailWhen(VendorBehaviour behaviour) {
    if (behaviour == VendorBehaviour::Failing) throw std::runtime_error("This kit is broken.");
}

// The answers use the kit's `this`, so they run only while `alive` shows that the kit still
// exists.
void AnswerLater(VendorBehaviour behaviour, std::weak_ptr<int> alive, std::function<void()> answer) {
    constexpr float Seconds = 2, SecondsWhenSlow = 30;
    if (behaviour == VendorBehaviour::Silent) return;
    MainThread::Current().PostAfter(behaviour == VendorBehaviour::Slow ? SecondsWhenSlow : Seconds,
                                    [alive = std::move(alive), answer = std::move(answer)] {
                                        if (!alive.expired()) answer();
                                    });
}

}  // namespace

void SimulatedAttribution::Initialize(const std::string&, const std::string&) { FailWhen(behaviour); }

/// Raises the signal on another thread, like the real library.
void SimulatedAttribution::Start() {
    AnswerLater(behaviour, lifetime, [this] {
        MainThread::Current().RunInBackground(
            [this] { ConversionDataSuccess.Raise(R"({"af_status":"Organic"})"); });
    });
}

AttributionKit::Data SimulatedAttribution::ReadConversionData(const std::string& json) {
    auto values = Serialization::Json::GetPropertyTreeFromJson(json);
    Data data;
    // Reads only the first level: {"af_status":"Organic"} gives one entry with the key af_status.
    for (auto [key, value] : values->Properties()) data[key] = Value(value->Value());
    return data;
}

void SimulatedSocialNetwork::Initialize(const Settings&, std::function<void()> ready,
                                        std::function<void(bool)>) {
    // Throws before the timer is started, so a failing kit never calls `ready`.
    FailWhen(behaviour);
    AnswerLater(behaviour, lifetime, [this, ready = std::move(ready)] {
        // Set before the call, so that `ready` already finds the kit initialized.
        isInitialized = true;
        ready();
    });
}

void SimulatedSocialNetwork::Refuse(const Answered& answered) {
    Answer answer;
    // Reports a cancelled answer at once, before the method returns.
    answer.isCancelled = true;
    answered(answer);
}

}  // namespace Veltrane
