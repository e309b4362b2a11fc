#pragma once

#include <string_view>

#include "sdk/services/IFirebaseService.h"

namespace Game {

/// Tells the analytics, when there are any.
struct EventManager {
    static void SendEvent(std::string_view name);
    static void SendEvent(std::string_view name,
                          const Veltrane::Firebase::IFirebaseService::Parameters& parameters);
    static void SendEventMissionCompleted(int32_t level);  ///< not before the remote values are there
};

}  // namespace Game
