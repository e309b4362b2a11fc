#pragma once

#include "platform/canvas/EventSystem.h"
#include "platform/core/Hold.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

/// Windows get the device's back key only while BackKeyHolds.Any() returns false.
inline platform::Holds BackKeyHolds;

/// Keeps the device's back key from all windows, from Take() until Release() or its destruction. Whoever
/// takes the hold handles the key in the meantime.
class BackKeyHold : public platform::Hold {
public:
    void Take() { Hold::Take(BackKeyHolds); }
};

/// Whether a page covers the game and gets all input, for example an advertisement.
inline bool IsGameCovered() {
    auto events = platform::EventSystem::Current();
    return events && events->takesOver;
}

/// Whether the player is typing into a text field. Then the back key only ends the typing.
inline bool IsBackKeyTyped() {
    auto events = platform::EventSystem::Current();
    auto selected = events ? events->Selected() : nullptr;
    auto control = selected ? selected->Find<platform::SelectionHandler>() : nullptr;
    return control && control->TakesBackKey();
}

}  // namespace Veltrane::UI
