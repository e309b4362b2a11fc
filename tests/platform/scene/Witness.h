#pragma once

#include <string>
#include <utility>
#include <vector>

#include "platform/scene/SceneObject.h"

namespace platform {

/// Records the callbacks that it gets, as "name callback".
class Witness : public Component {
public:
    void OnCreate() override { Tell("create"); }
    void OnEnable() override { Tell("enable"); }
    void OnStart() override { Tell("start"); }
    void OnStep() override { Tell("step"); }
    void OnFrame() override { Tell("frame"); }
    void OnLateFrame() override { Tell("late"); }
    void OnDisable() override { Tell("disable"); }
    void OnDestroy() override { Tell("destroy"); }
    void OnApplicationPause(bool isPaused) override { Tell(isPaused ? "pause" : "resume"); }

    static std::vector<std::string> Taken() { return std::exchange(events, {}); }

private:
    void Tell(const std::string& what) { events.push_back(Owner().Name() + " " + what); }
    static inline std::vector<std::string> events;
};

}  // namespace platform
