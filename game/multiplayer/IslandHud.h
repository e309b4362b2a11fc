#pragma once

#include <string>
#include <vector>

#include "platform/scene/SceneObject.h"

namespace Game {

using namespace platform;

struct PlaceableSO;

/// What one can do here, and what one is building. Each can be done by a key, or by a finger on what shows
/// it.
class IslandHud : public Component {
public:
    static void Describe(TypeBuilder<IslandHud>& type);

    Ref<SceneObject> building;                ///< with "Name", "Picture" and "Hint/Words"
    Ref<SceneObject> interaction;             ///< with "Words", and the key on "Cap/Words"
    std::vector<Ref<SceneObject>> otherwise;  ///< in the place of what is building

    void Place();  ///< what one is building
    void Turn();
    void Interact();  ///< does what is offered
    void OnFrame() override;

private:
    enum class Deed { None, Play, PickUp, Leave, TakeBack };
    static Deed Offered();
    static std::string WordsFor(Deed deed);
    void ShowBuilding();
    void ShowInteraction();

    bool wasBusy = false;
    const PlaceableSO* shownPiece = nullptr;
    Deed offered = Deed::None;  ///< as it is shown
    std::string shownHint, shownWords;
};

}  // namespace Game
