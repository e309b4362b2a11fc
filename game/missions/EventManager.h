#pragma once

#include <string_view>

#include "sdk/services/IFirebaseService.h"

namespace Game {

/// Sends events to the analytics service. Does nothing if there is none.
struct EventManager {
    static void SendEvent(std::string_view name);
    static void SendEvent(std::string_view name,
                          const Veltrane::Firebase::IFirebaseService::Parameters& parameters);
    /// Does nothing until RemoteValue has fetched its values from the network.
    static void SendEventMissionCompleted(int32_t level);
};

}  // namespace Game
