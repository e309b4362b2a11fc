#include "game/world/effects/PoolWater.h"

#include "platform/core/Random.h"
#include "platform/core/TypeSource.h"
#include "platform/render/MeshView.h"
#include "platform/scene/World.h"

namespace Game {

void TextureLayer::Describe(TypeBuilder<TextureLayer>& type) {
    type.Field<&TextureLayer::layerName>()
        .Field<&TextureLayer::LeftRight>()
        .Field<&TextureLayer::ForwardBack>()
        .Field<&TextureLayer::vOffset>();
}

void PoolWater::Describe(TypeBuilder<PoolWater>& type) {
    type.Field<&PoolWater::xVal>()
        .Field<&PoolWater::yVal>()
        .Field<&PoolWater::useSine>()
        .Field<&PoolWater::ripples>()
        .Field<&PoolWater::TextureLayers>();
}

Material* PoolWater::mat() const {
    if (!surface) return nullptr;
    auto& worn = surface->materials;
    auto& given = surface->Shown()->materials;
    if (!worn.empty() && worn[0]) return surface->OwnMaterial(worn[0]->name);
    return given.empty() ? nullptr : surface->OwnMaterial(given[0]->name);
}

void PoolWater::OnStart() {
    surface = Find<MeshView>();
    auto water = mat();
    if (!water) return;
    water->ripples = ripples;
    for (auto& layer : TextureLayers) {
        if (auto offset = water->TextureOffset(layer.layerName)) layer.vOffset = *offset;
    }
}

void PoolWater::OnFrame() {
    auto water = mat();
    if (!water) return;
    for (auto& layer : TextureLayers) {
        useSine ? Swing(layer) : Drift(layer);
        if (auto offset = water->TextureOffset(layer.layerName)) *offset = layer.vOffset;
    }
}

void PoolWater::Swing(TextureLayer& layer) const {
    auto now = World().Time().Time();
    auto swing = [&](Vector2 wave) {
        return World().Time().Delta() * wave.y * static_cast<float>(std::sin(now * wave.x));
    };
    layer.vOffset = {swing(layer.LeftRight), swing(layer.ForwardBack)};
}

void PoolWater::Drift(TextureLayer& layer) {
    auto& chance = Random::Current();
    lr = chance.Range(layer.ForwardBack.x, layer.ForwardBack.y);
    fb = chance.Range(layer.LeftRight.x, layer.LeftRight.y);
    auto drift = [&](float& at, float speed, float start) {
        at = Between(at, -1, 1) ? at + speed * World().Time().Delta() : start;
    };
    drift(layer.vOffset.x, lr, xVal);
    drift(layer.vOffset.y, fb, yVal);
}

void RegisterPoolWater(TypeRegistry& types) {
    types.Add<TextureLayer>("Game.TextureLayer");
    AddComponent<PoolWater>(types, "Game.PoolWater");
}

}  // namespace Game
