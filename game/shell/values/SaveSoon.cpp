#include "game/shell/values/SaveSoon.h"

#include "game/Static.h"
#include "platform/storage/Storage.h"
#include "sdk/core/Core.h"
#include "sdk/services/BehaviourHost.h"

namespace Game {
namespace {

constexpr float Delay = 2;  // seconds
Static<bool> isPlanned{false};

void Save() {
    isPlanned = false;
    Storage::Current().Save();
}

}  // namespace

void SaveSoon() {
    if (isPlanned || !Core::BehaviourHost) return;
    isPlanned = true;
    Core::BehaviourHost->InvokeAfterRealtime(&Save, Delay);
}

}  // namespace Game
