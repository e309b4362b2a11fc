#pragma once

#include "game/base/Static.h"
#include "platform/canvas/EventSystem.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// Switches off what the player does to windows, while a video plays. Coming back to the game switches it on,
/// whatever became of the video.
class EventSystemController : public Component {
public:
    static void Describe(TypeBuilder<EventSystemController>& type);
    static EventSystemController* Instance();  ///< none without an event system

    AuthoredCalls EventSystemStateChanged;  ///< with the new state
    bool checkPointerFlag = false;          ///< each frame
    bool currentPointerFlag = false;        ///< the pointer was over a window's element then

    void SetEventSystem(bool state);
    bool IsPointerOverUi() const;

    void OnCreate() override;
    void OnFrame() override {
        if (checkPointerFlag) currentPointerFlag = IsPointerOverUi();
    }

private:
    static inline Static<WeakRef<EventSystemController>> instance;
    int32_t eventState = -1;  ///< 0 off, 1 on, as last asked for
};

}  // namespace Game
