#pragma once

#include <chrono>
#include <gtest/gtest.h>

#include "platform/core/EngineLog.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "sdk/core/Core.h"
#include "sdk/effects/Effect.h"
#include "sdk/effects/RegisterTypes.h"
#include "sdk/host/RegisterTypes.h"
#include "tests/support/TestApp.h"

namespace Veltrane::Effects {

using namespace std::chrono_literals;

/// An effect of a second on an object that fades evenly from 0 to 1.
class EffectTest : public ::testing::Test {
protected:
    EffectTest() {
        Core::Reset();
        auto& types = TypeRegistry::Instance();
        RegisterCoreTypes(types);
        RegisterEffectTypes(types);
        Resources::Current().Provide("Core/config", "{}");
        Core::Initialize();
        effect.data.mainEffectCurve = Even;
    }
    ~EffectTest() override { Core::Reset(); }

    Internal::EffectorData& AddEffector(const std::string& kind) {
        auto& record = effect.data.effectorData.emplace_back();
        record.instanceTypeClass = "Veltrane.Effects.Internal." + kind + "EffectorData";
        return record;
    }
    void AddBehaviour(BehaviourType type, float from = 0, float to = 1, int loops = 0) {
        effect.data.behaviour.push_back({type, from, to, false, loops});
    }

    const Curve Even{{{0, 0, 1, 1}, {1, 1, 1, 1}}};
    TestApp app;
    LogCapture log;
    SceneObject& object = *World::Current().Create("Animated");
    Effect& effect = *object.Add<Effect>();
};

}  // namespace Veltrane::Effects
