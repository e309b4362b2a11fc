#include "game/world/spare/DemoScript.h"

#include "platform/core/TypeSource.h"
#include "platform/render/MeshView.h"
#include "platform/render/PictureView.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

template <class T>
const T* EntryOf(const std::vector<T>& list, int32_t at) {
    return at >= 0 && at < static_cast<int32_t>(list.size()) ? &list[static_cast<size_t>(at)] : nullptr;
}

void ShowOn(const Ref<PictureView>& view, const std::shared_ptr<Picture>* picture) {
    if (view && picture) view->picture = *picture;
}

}  // namespace

void DemoScript::Describe(TypeBuilder<DemoScript>& type) {
    using T = DemoScript;
    type.Field<&T::renderSky>()
        .Field<&T::renderLandscape>()
        .Field<&T::skies>()
        .Field<&T::tintColors>()
        .Field<&T::landscapes>()
        .Method("TilingSlider", &T::TilingSlider)
        .Method("PositionSlider", &T::PositionSlider)
        .Method("NextLand", &T::NextLand)
        .Method("PrevLand", &T::PrevLand)
        .Method("NextSky", &T::NextSky)
        .Method("PrevSky", &T::PrevSky);
}

void DemoScript::OnStart() {
    if (auto object = World().FindByName("GroundDemo")) ground = object->Find<MeshView>();
    if (auto scenery = World().FindByName("SkyAndLandscape")) landTransform = scenery->FindChild("Landscape");
    ShowOn(renderLandscape, EntryOf(landscapes, 0));
    ShowOn(renderSky, EntryOf(skies, 0));
}

void DemoScript::TilingSlider(float value) {
    if (value <= 0) return;
    if (renderLandscape) renderLandscape->repeats = value;
    if (landTransform) landTransform->SetLocalScale({1, 1 / value, 1});
}

void DemoScript::PositionSlider(float value) {
    if (landTransform) landTransform->SetLocalPosition({landTransform->Position().x, value * -2, 0});
}

void DemoScript::ShowLand(int32_t land) {
    auto picture = EntryOf(landscapes, land);
    if (!picture) return;
    currentLand = land;
    ShowOn(renderLandscape, picture);
}

void DemoScript::ChangeSky(int32_t sky) {
    auto picture = EntryOf(skies, sky);
    if (!picture) return;
    currentSky = sky;
    ShowOn(renderSky, picture);
    auto tint = EntryOf(tintColors, sky);
    if (!tint) return;
    if (renderLandscape) renderLandscape->color = *tint;
    if (ground) ground->color = *tint;
}

void Readme::Section::Describe(TypeBuilder<Section>& type) {
    type.Field<&Section::heading>()
        .Field<&Section::text>()
        .Field<&Section::linkText>()
        .Field<&Section::url>();
}
void Readme::Describe(TypeBuilder<Readme>& type) {
    type.Field<&Readme::icon>()
        .Field<&Readme::title>()
        .Field<&Readme::sections>()
        .Field<&Readme::loadedLayout>();
}

void RegisterDemoScript(TypeRegistry& types) {
    types.Add<Readme::Section>("Game.Readme+Section");
    types.Add<Readme>("Game.Readme");
    AddComponent<DemoScript>(types, "Game.DemoScript");
    AddComponent<UICamera>(types, "Game.UICamera");
}

}  // namespace Game
