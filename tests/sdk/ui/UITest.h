#pragma once

#include <chrono>
#include <gtest/gtest.h>

#include "platform/canvas/Canvas.h"
#include "platform/canvas/ElementGroup.h"
#include "platform/canvas/Rectangle.h"
#include "platform/core/EngineLog.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "sdk/core/Core.h"
#include "sdk/effects/RegisterTypes.h"
#include "sdk/host/RegisterTypes.h"
#include "sdk/ui/FreeWindow.h"
#include "sdk/ui/HudWindow.h"
#include "sdk/ui/RegisterTypes.h"
#include "sdk/ui/UIService.h"
#include "sdk/ui/WindowGroup.h"
#include "tests/support/TestApp.h"

namespace Veltrane::UI {

using namespace std::chrono_literals;

/// The SDK with its window manager, and windows made by hand. Transitions take a quarter of a second.
class UITest : public ::testing::Test {
protected:
    UITest() { Start("{}"); }
    ~UITest() override { Core::Reset(); }

    void Start(const std::string& config) {
        Core::Reset();
        auto& types = TypeRegistry::Instance();
        RegisterCoreTypes(types);
        Effects::RegisterEffectTypes(types);
        RegisterUITypes(types);
        Resources::Current().Provide("Core/config", config);
        Core::Initialize();
        EXPECT_TRUE(Core::IsInitialized()) << ::testing::PrintToString(log.Texts(LogLevel::Error));
        ui = Core::UI;
    }

    template <class T>
    T& Make(const std::string& key) {
        auto object = World::Current().Create(key);
        Rectangle::Of(*object);
        object->Add<ElementGroup>();
        auto window = object->Add<T>();
        window->key = key;
        ui->RegisterWindow(*window);
        return *window;
    }

    void Finish() { app.Advance(2s); }

    TestApp app;
    LogCapture log;
    IUIService* ui = nullptr;
};

}  // namespace Veltrane::UI
