#pragma once

#include "platform/canvas/EventSystem.h"
#include "platform/core/Hold.h"
#include "platform/elements/Panel.h"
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

/// Whether something covers the game and gets all input: a page, for example an advertisement, or the
/// testers' overlay. Check this before game code reads keys or the mouse directly.
inline bool IsGameCovered() {
    auto events = platform::EventSystem::Current();
    return events && events->takesOver;
}

/// Like IsGameCovered(), but false if only the testers' overlay is open. Pages always lie above the overlay.
inline bool IsPageOpen() {
    return IsGameCovered() && !platform::EventSystem::Current()->Find<platform::Elements::Panel>();
}

/// Whether the player is typing into a text field. Then the keys of this frame belong to the text: the back
/// key only ends the typing, for example.
inline bool IsTyping() {
    auto events = platform::EventSystem::Current();
    auto selected = events ? events->Selected() : nullptr;
    auto control = selected ? selected->Find<platform::SelectionHandler>() : nullptr;
    return control && control->IsTypedInto();
}

}  // namespace Veltrane::UI
