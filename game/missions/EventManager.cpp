#include "game/missions/EventManager.h"

#include "game/base/IAdvertisements.h"
#include "platform/core/Text.h"
#include "sdk/core/Core.h"

namespace Game {

void EventManager::SendEvent(std::string_view name) {
    if (auto analytics = Core::GetService<Veltrane::Firebase::IFirebaseService>()) analytics->LogEvent(name);
}

void EventManager::SendEvent(std::string_view name,
                             const Veltrane::Firebase::IFirebaseService::Parameters& parameters) {
    if (auto analytics = Core::GetService<Veltrane::Firebase::IFirebaseService>())
        analytics->LogEvent(name, parameters);
}

void EventManager::SendEventMissionCompleted(int32_t level) {
    if (!IAdvertisements::IsReady()) return;
    Veltrane::Firebase::IFirebaseService::Parameters parameters;
    parameters["MISSION_ID"] = NumberText(level);
    SendEvent("MISSION_COMPLETED", parameters);
}

}  // namespace Game
