#pragma once

#include <chrono>
#include <fstream>

#include "app/ConnectGame.h"
#include "game/base/Static.h"
#include "platform/app/App.h"
#include "platform/core/EngineLog.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"
#include "tests/support/TestFolder.h"

namespace Game {

using namespace platform;
using namespace std::chrono_literals;

/// The game as it ships, in frames of 20 ms. Its stored data is deleted with this object.
class Town : private TestFolder {
public:
    Town() : app(ShippedOne()) {
        StaticState::ResetAll();
        Core::Reset();
        ConnectGame(app);
    }
    ~Town() { Core::Reset(); }

    void Pass(std::chrono::duration<double> duration, std::chrono::microseconds frame = 20ms) {
        for (auto frames = duration / frame; frames > 0; --frames) {
            time->Advance(frame);
            app.BeginFrame();
            app.EndFrame();
        }
    }

    /// The stored data that would remain if the program were killed now.
    std::string OnDisk() const {
        std::ifstream file(*this / "storage", std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }

private:
    AppSetup ShippedOne() {
        AppSetup setup(
            {.name = "Veltrane", .maker = "Quillfen", .packageId = "com.veltrane.game", .version = "1.0"});
        auto manual = std::make_unique<ManualTime>();
        time = manual.get();
        setup.time = std::move(manual);
        setup.randomSeed = 1;
        setup.device = {};
        setup.device.isBatchMode = true;
        setup.roots = {*this / "data", *this / "persistent", *this / "cache", *this / "streaming"};
        setup.storageFile = *this / "storage";
        return setup;
    }

    ManualTime* time = nullptr;

public:
    App app;
    LogCapture log;
};

}  // namespace Game
