#pragma once

#include <gmock/gmock.h>

#include "platform/canvas/Canvases.h"
#include "platform/core/EngineLog.h"
#include "platform/input/Input.h"
#include "sdk/controls/RegisterTypes.h"
#include "sdk/core/Core.h"
#include "sdk/events/RegisterTypes.h"
#include "sdk/host/BehaviourHostService.h"
#include "sdk/host/RegisterTypes.h"
#include "sdk/localization/RegisterTypes.h"
#include "sdk/tester/FpsCounterService.h"
#include "sdk/tester/OutputPanel.h"
#include "sdk/tester/RegisterTypes.h"
#include "sdk/tester/TesterGUILauncherService.h"
#include "sdk/tester/TesterGUIService.h"
#include "sdk/ui/RegisterTypes.h"
#include "tests/support/TestApp.h"

namespace Veltrane::TesterGUI {

/// The SDK with the overlay alone, on a screen of 1280 x 720, with the panel that ships.
class OverlayFixture : public testing::Test {
protected:
    OverlayFixture() {
        auto& types = TypeRegistry::Instance();
        RegisterCoreTypes(types);
        Events::RegisterEventTypes(types);
        Localization::RegisterLocalizationTypes(types);
        UI::RegisterUITypes(types);
        UI::RegisterControlTypes(types);
        RegisterTesterTypes(types);
        assets.Serve(World::Current());
        assets.Provide("Core/config", "{}");
        Start();
    }
    ~OverlayFixture() override { Core::Reset(); }

    void Start() {
        Core::Reset({&TypeOf<Host::IBehaviourHostService>(), &TypeOf<Host::BehaviourHostService>(),
                     &TypeOf<TesterGUIService>(), &TypeOf<FpsCounterService>(),
                     &TypeOf<TesterGUILauncherService>()});
        Core::GetService<TesterGUIService>();  // the first use starts it
        Pass(3);
        EXPECT_TRUE(Core::IsInitialized()) << testing::PrintToString(log.Texts(LogLevel::Error));
    }
    static TesterGUIService& Overlay() { return *Core::GetService<TesterGUIService>(); }

    void Pass(int frames) {
        for (; frames > 0; --frames) {
            app.Advance(std::chrono::milliseconds(20));
            Canvases::Current().Draw(drawn);
        }
    }

    TestApp app;
    Resources assets{"assets"};
    LogCapture log;
    DrawList drawn;
};

}  // namespace Veltrane::TesterGUI
