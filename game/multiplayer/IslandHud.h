#pragma once

#include <string>
#include <vector>

#include "platform/scene/SceneObject.h"

namespace Game {

using namespace platform;

struct PlaceableSO;

/// The HUD of the island. It shows the piece that the player is building, and what he can do where he
/// stands, for example pick something up. He does it with the key that is shown, or by touching the HUD
/// there.
class IslandHud : public Component {
public:
    static void Describe(TypeBuilder<IslandHud>& type);

    /// Shows the piece that the player is building, in its parts "Name", "Picture" and "Hint/Words".
    Ref<SceneObject> building;
    /// Shows what the player can do where he stands, in its part "Words", and the key for it in "Cap/Words".
    Ref<SceneObject> interaction;
    Ref<SceneObject> sight;  ///< marks the middle of the picture while the player builds or takes back
    std::vector<Ref<SceneObject>> otherwise;  ///< shown while the player isn't building

    void Place();  ///< builds the chosen piece
    void Turn();
    void LetGo();     ///< ends building without placing the piece
    void Interact();  ///< carries out the action that the HUD offers now, for example to pick up an item
    void OnFrame() override;

private:
    enum class Deed { None, Play, PickUp, Leave, TakeBack };
    static Deed Offered();
    static std::string WordsFor(Deed deed);
    void ShowBuilding();
    void ShowInteraction();

    bool wasBusy = false;
    const PlaceableSO* shownPiece = nullptr;
    Deed offered = Deed::None;  ///< what `interaction` shows now
    std::string shownHint, shownWords;
};

}  // namespace Game
