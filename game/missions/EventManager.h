#pragma once

#include <string_view>

#include "sdk/services/IFirebaseService.h"

namespace Game {

/// Sends events to the analytics service. Does nothing if there is none.
struct EventManager {
    static void SendEvent(std::string_view name);
    static void SendEvent(std::string_view name,
                          const Veltrane::Firebase::IFirebaseService::Parameters& parameters);
    static void SendEventMissionCompleted(int32_t level);  ///< only after the remote values were loaded
};

}  // namespace Game
