#pragma once

#include "platform/canvas/EventSystem.h"
#include "platform/core/Hold.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

/// While anybody holds it, the device's back key is theirs and no window hears of it.
inline platform::Holds BackKeyHolds;

class BackKeyHold : public platform::Hold {
public:
    void Take() { Hold::Take(BackKeyHolds); }
};

/// By a page that takes all input.
inline bool IsGameCovered() {
    auto events = platform::EventSystem::Current();
    return events && events->takesOver;
}

/// Whether what is selected is being written in, and the back key ends that.
inline bool IsBackKeyTyped() {
    auto events = platform::EventSystem::Current();
    auto selected = events ? events->Selected() : nullptr;
    auto control = selected ? selected->Find<platform::SelectionHandler>() : nullptr;
    return control && control->TakesBackKey();
}

}  // namespace Veltrane::UI
