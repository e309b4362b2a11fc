#include "game/shell/values/SaveSoon.h"

#include "game/Static.h"
#include "platform/core/Clock.h"
#include "platform/storage/Storage.h"
#include "sdk/core/Core.h"
#include "sdk/services/BehaviourHost.h"

namespace Game {
namespace {

constexpr float Delay = 2;     // seconds
Static<double> plannedFor{0};  // real time; the SDK may end before that

void Save() {
    plannedFor = 0;
    Storage::Current().Save();
}

}  // namespace

void SaveSoon() {
    auto now = Clock::Current().RealTime();
    if (now < plannedFor || !Core::BehaviourHost) return;
    plannedFor = now + Delay;
    Core::BehaviourHost->InvokeAfterRealtime(&Save, Delay);
}

}  // namespace Game
