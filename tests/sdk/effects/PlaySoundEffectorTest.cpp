#include "sdk/effects/Effect.h"
#include "sdk/effects/RegisterTypes.h"
#include "tests/sdk/audio/AudioTest.h"

namespace Veltrane::Audio {
namespace {

TEST_F(AudioTest, AnEffectPlaysItsSound) {
    Start();
    Effects::RegisterEffectTypes(TypeRegistry::Instance());
    auto effect = World::Current().Create("Door")->Add<Effects::Effect>();
    effect->data.behaviour.emplace_back();
    auto& sound = effect->data.effectorData.emplace_back();
    sound.instanceTypeClass = "Veltrane.Effects.Internal.PlaySoundEffectorData";
    sound.stringValues = {"voice"};
    effect->Play();
    app.Advance(100ms);
    EXPECT_THAT(heard, ElementsAre(Heard{3, 0.5f}));
    effect->Stop();
    effect->ResetEffect();
    app.Advance(100ms);
    EXPECT_THAT(heard, IsEmpty());
}

}  // namespace
}  // namespace Veltrane::Audio
