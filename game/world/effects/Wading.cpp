#include "game/world/effects/Wading.h"

#include <cmath>

#include "game/world/city/City.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"

namespace Game {

void Wading::Describe(TypeBuilder<Wading>& type) {
    type.Field<&Wading::seconds>().Field<&Wading::growth>().Field<&Wading::start>();
}

void Wading::OnStart() {
    ring = Find<PictureView>();
    if (!ring) return;
    size = ring->size;
    alpha = ring->color.alpha;
}

void Wading::OnLateFrame() {
    // Metres: the ring shows only in water deeper than `Shallow`, and floats `Above` its surface.
    constexpr float Shallow = 0.1f, Above = 0.03f;
    auto who = Owner().Parent();
    if (!ring || !who) return;
    auto place = who->Position();
    auto water = City::WaterAt(place);
    auto wades = place.y < water - Shallow;
    if (ring->IsEnabled() != wades) ring->SetEnabled(wades);
    if (!wades) return;
    Owner().SetPosition({place.x, water + Above, place.z});
    auto turns = World().Time().Time() / seconds + start;
    auto share = static_cast<float>(turns - std::floor(turns));
    ring->size = size * (1 + (growth - 1) * share);
    ring->color.alpha = alpha * (1 - share);
}

void RegisterWading(TypeRegistry& types) { AddComponent<Wading>(types, "Game.Wading"); }

}  // namespace Game
