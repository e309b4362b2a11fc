#include "game/world/bots/CarHorn.h"

#include "game/base/SoundAt.h"
#include "platform/scene/World.h"
#include "platform/sounds/SoundSource.h"

namespace Game {

void CarHorn::Describe(TypeBuilder<CarHorn>& type) {
    type.Field<&CarHorn::HornVolume>()
        .Field<&CarHorn::Horn0>()
        .Field<&CarHorn::Horn1>()
        .Field<&CarHorn::Horn2>();
}

void CarHorn::PlayCarHorn(int hornID, const Vector3& position, const std::string& name) {
    const std::shared_ptr<Clip>* horns[]{&Horn0, &Horn1, &Horn2};
    auto clip = hornID >= 0 && hornID < 3 ? *horns[hornID] : nullptr;
    if (clip) {
        PlayClipAt(clip, position, HornVolume, Near, Far, name);
    } else {
        Owner().Destroy();  // hornID is invalid, or the horn has no sound
    }
}

void CarHorn::PlayClipAt(const std::shared_ptr<Clip>& clip, const Vector3& position, float volume,
                         float minDistance, float maxDistance, const std::string& name) {
    carServerObjectName = name;
    StartRoutine(Honk(*this, clip, position, volume, minDistance, maxDistance));
}

Routine CarHorn::Honk(CarHorn& self, std::shared_ptr<Clip> clip, Vector3 position, float volume,
                      float minDistance, float maxDistance) {
    constexpr float Patience = 5;  // seconds; if the car's object doesn't exist by then, no sound is played
    auto& world = self.World();
    auto end = world.Time().Time() + Patience;
    Ref<SceneObject> car;
    co_yield Until([&] {
        car = world.FindByName(self.carServerObjectName);
        return car || world.Time().Time() >= end;
    });
    if (!car) {
        self.Owner().Destroy();
        co_return;
    }
    MakeSoundAt("CarHornAudio", clip, position, volume, minDistance, maxDistance)->SetParent(car);
    self.Owner().DestroyAfter(clip->Length());
}

void RegisterCarHorn(TypeRegistry& types) { AddComponent<CarHorn>(types, "Game.CarHorn"); }

}  // namespace Game
