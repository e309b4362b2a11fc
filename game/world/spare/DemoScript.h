#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class MeshView;
class Picture;
class PictureView;
}  // namespace platform

namespace Game {

/// A demo panel whose buttons and sliders change the sky and the landscape.
class DemoScript : public Component {
public:
    static void Describe(TypeBuilder<DemoScript>& type);

    Ref<PictureView> renderSky, renderLandscape;
    std::vector<std::shared_ptr<Picture>> skies, landscapes;
    std::vector<Color> tintColors;  ///< colors of the landscape and the ground, one for each sky
    int32_t currentLand = 0, currentSky = 0;

    void TilingSlider(float value);
    void PositionSlider(float value);
    void NextLand() { ShowLand(currentLand + 1); }
    void PrevLand() { ShowLand(currentLand - 1); }
    void NextSky() { ChangeSky(currentSky + 1); }
    void PrevSky() { ChangeSky(currentSky - 1); }

    void OnStart() override;

private:
    void ShowLand(int32_t land);
    void ChangeSky(int32_t sky);

    WeakRef<SceneObject> landTransform;
    WeakRef<MeshView> ground;
};

/// Does nothing. It exists because scenes may contain it, and a scene with an unknown component can't be
/// loaded.
class UICamera : public Component {
public:
    static void Describe(TypeBuilder<UICamera>&) {}
};

/// A text for readers of an asset package. The game doesn't show it.
struct Readme {
    static void Describe(TypeBuilder<Readme>& type);

    struct Section {
        static void Describe(TypeBuilder<Section>& type);
        std::string heading, text, linkText, url;
    };
    std::shared_ptr<Picture> icon;
    std::string title;
    std::vector<Section> sections;
    bool loadedLayout = false;
};

}  // namespace Game
