#pragma once

#include <chrono>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <map>
#include <string>

#include "platform/core/Clock.h"
#include "platform/core/EngineLog.h"
#include "platform/core/MainThread.h"
#include "platform/scene/World.h"

namespace platform {

/// A world of its own, whose time only the test moves, and the scene files that the test writes down.
class SceneTest : public testing::Test {
protected:
    /// Runs frames of 20 ms until `duration` has passed.
    void Advance(std::chrono::duration<double> duration) {
        for (auto left = std::chrono::round<Ticks>(duration); left > Ticks(0); left -= FrameLength) {
            time.Advance(std::min(left, FrameLength));
            RunFrame();
        }
    }
    void AdvanceFrames(int count) { Advance(FrameLength * count); }

    static constexpr Ticks FrameLength = std::chrono::milliseconds(20);

    ManualTime time;
    Clock clock{time};
    MainThread mainThread{time};
    std::map<std::string, std::string> scenes;  ///< texts of the scene files by scene name
    World world{clock, [this](const std::string& name) -> std::optional<std::string> {
                    auto found = scenes.find(name);
                    return found == scenes.end() ? std::nullopt : std::optional(found->second);
                }};

private:
    void RunFrame() {
        clock.BeginFrame();
        mainThread.Run();
        world.BeginFrame();
        world.EndFrame();
    }
};

}  // namespace platform
