#pragma once

#include "game/base/Static.h"
#include "platform/canvas/EventSystem.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// Disables the player's input to windows while a video plays. When he returns to the game, input is always
/// enabled again, even if the end of the video was never reported.
class EventSystemController : public Component {
public:
    static void Describe(TypeBuilder<EventSystemController>& type);
    static EventSystemController* Instance();  ///< created when first needed; null without an EventSystem

    AuthoredCalls EventSystemStateChanged;  ///< passes true when input is enabled, false when disabled
    bool checkPointerFlag = false;          ///< updates currentPointerFlag in each frame
    bool currentPointerFlag = false;        ///< whether the pointer is over an element of a window

    void SetEventSystem(bool state);
    bool IsPointerOverUi() const;

    void OnCreate() override;
    void OnFrame() override {
        if (checkPointerFlag) currentPointerFlag = IsPointerOverUi();
    }

private:
    static inline Static<WeakRef<EventSystemController>> instance;
    int32_t eventState = -1;  ///< 1: input is enabled, 0: disabled, -1: never set
};

}  // namespace Game
