#pragma once

#include <chrono>
#include <gtest/gtest.h>

#include "game/RegisterTypes.h"
#include "game/base/Static.h"
#include "platform/canvas/ElementGroup.h"
#include "platform/canvas/Rectangle.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "sdk/core/Core.h"
#include "sdk/events/RegisterTypes.h"
#include "sdk/host/RegisterTypes.h"
#include "sdk/localization/RegisterTypes.h"
#include "sdk/ui/IUIService.h"
#include "sdk/ui/RegisterTypes.h"
#include "tests/support/TestApp.h"

namespace Game {

using namespace std::chrono_literals;

/// Registers the game's types and starts the SDK in the current application.
inline void StartSdk() {
    StaticState::ResetAll();
    Core::Reset();
    auto& types = TypeRegistry::Instance();
    Veltrane::RegisterCoreTypes(types);
    Veltrane::Events::RegisterEventTypes(types);
    Veltrane::Localization::RegisterLocalizationTypes(types);
    Veltrane::UI::RegisterUITypes(types);
    RegisterGameTypes(types);
    Resources::Current().Provide("Core/config", "{}");
    Core::Initialize();
}

/// Creates a window of type T, which the window service knows by `key`.
template <class T>
T& MakeWindow(const std::string& key) {
    auto object = World::Current().Create(key);
    Rectangle::Of(*object);
    object->Add<ElementGroup>();
    auto window = object->Add<T>();
    window->key = key;
    Core::UI->RegisterWindow(*window);
    return *window;
}

/// The game's types in an application with a running SDK, an empty store and an empty scene.
class GameTest : public ::testing::Test {
protected:
    GameTest() {
        StartSdk();
        EXPECT_TRUE(Core::IsInitialized()) << ::testing::PrintToString(log.Texts(LogLevel::Error));
    }
    ~GameTest() override { Core::Reset(); }

    TestApp app;
    LogCapture log;
};

}  // namespace Game
