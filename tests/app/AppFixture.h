#pragma once

#include <gmock/gmock.h>

#include "app/ConnectGame.h"
#include "game/base/Static.h"
#include "platform/canvas/MiddleOf.h"
#include "platform/input/Input.h"
#include "platform/scene/World.h"
#include "sdk/ads/mediation/MediationUtils.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"
#include "sdk/vendors/Vendors.h"
#include "tests/app/ProvideAssets.h"
#include "tests/support/TestApp.h"

/// The program with the scenes, templates and configuration that ship. Start a scene by `app.Start(…)`.
class AppFixture : public testing::Test {
protected:
    /// If no behaviour is given, the simulated vendors answer at once and show nothing.
    explicit AppFixture(std::optional<Veltrane::VendorBehaviour> behaviour = {})
        : vendors(behaviour ? Veltrane::Vendors(*behaviour) : Veltrane::Vendors()) {
        ProvideAssets();
        Game::StaticState::ResetAll();
        Core::Reset();
        Veltrane::Advertisements::Mediation::MediationUtils::Reset();
        ConnectGame(app);
    }
    ~AppFixture() override { Core::Reset(); }

    /// Taps the middle of the object, then lets the time pass.
    void Touch(platform::SceneObject& object,
               std::chrono::duration<double> duration = std::chrono::seconds(2)) {
        auto middle = platform::MiddleOf(object);
        platform::Input::Current().PointerDown(middle);
        platform::Input::Current().PointerUp(middle);
        app.Advance(duration);
    }

    /// Keys of the windows that are visible, separated by commas.
    static std::string Visible() {
        std::string keys;
        for (auto window : Core::UI->GetWindows()) {
            if (window->IsVisible()) keys += (keys.empty() ? "" : ", ") + window->Key();
        }
        return keys;
    }

    Veltrane::Vendors vendors;
    TestApp app;
};
