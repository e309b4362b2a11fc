#include "game/world/spare/GunEcho.h"

#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"

namespace Game {

void GunEcho::Describe(TypeBuilder<GunEcho>& type) {
    type.Field<&GunEcho::audioSource>().Field<&GunEcho::longEcho>().Field<&GunEcho::shortEcho>().Method(
        "StartEcho", &GunEcho::StartEcho);
}

void GunEcho::StartEcho(int32_t shotBullets) {
    constexpr int32_t MostOfAShortOne = 25;
    auto play = [](GunEcho& self, std::shared_ptr<Clip> clip) -> Routine {
        co_yield Seconds(2.5f);
        auto source = self.audioSource ? self.audioSource.Get() : self.Find<SoundSource>();
        if (!source) co_return;
        source->clip = clip;
        source->Play();
    };
    StartRoutine(play(*this, shotBullets > MostOfAShortOne ? longEcho : shortEcho));
}

void RegisterGunEcho(TypeRegistry& types) { AddComponent<GunEcho>(types, "Game.GunEcho"); }

}  // namespace Game
