#pragma once

#include <string>

#include "platform/scene/SceneObject.h"

namespace Game {

using namespace platform;

struct PlaceableSO;

/// What one can do here, and what one is building.
class IslandHud : public Component {
public:
    static void Describe(TypeBuilder<IslandHud>& type);

    Ref<SceneObject> building;     ///< with "Name", "Picture" and "Hint/Words"
    Ref<SceneObject> interaction;  ///< with "Words"

    void Place();  ///< what one is building
    void OnFrame() override;

private:
    void ShowBuilding();
    void ShowInteraction();

    bool wasBusy = false;
    const PlaceableSO* shownPiece = nullptr;
    std::string shownHint, shownDeed;
};

}  // namespace Game
