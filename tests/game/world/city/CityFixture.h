#pragma once

#include <gmock/gmock.h>

#include "game/RegisterTypes.h"
#include "game/base/Static.h"
#include "game/world/city/City.h"
#include "platform/app/App.h"

namespace Game {

using namespace std::chrono_literals;

/// The city as it ships, in an application whose time only moves in Pass().
class CityFixture : public testing::Test {
protected:
    CityFixture() {
        StaticState::ResetAll();
        AppSetup setup({});
        auto manual = std::make_unique<ManualTime>();
        time = manual.get();
        setup.time = std::move(manual);
        setup.randomSeed = 1;
        app = std::make_unique<App>(std::move(setup));
        RegisterGameTypes(TypeRegistry::Instance());  // also registers the layers
        World::Current().Create("City")->Add<City>();
    }

    /// Lets time pass, at least one frame.
    void Pass(std::chrono::milliseconds duration, std::chrono::milliseconds frame = 20ms) {
        do {
            time->Advance(std::min(duration, frame));
            app->BeginFrame();
            app->EndFrame();
            duration -= frame;
        } while (duration > 0ms);
    }

    ManualTime* time = nullptr;
    std::unique_ptr<App> app;
};

}  // namespace Game
