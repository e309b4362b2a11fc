#pragma once

#include "game/multiplayer/PlaceableSO.h"
#include "platform/physics/Physics.h"
#include "platform/render/MeshView.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class PlaceableObject;

/// Building on the island. While a piece is chosen, this component finds the place for it in front of the
/// camera; floors and walls snap to the edges of pieces that are there already. While none is chosen, it
/// finds the piece that the player could take back: this removes the piece, so that he can place it again.
/// The key X opens the menu, R rotates the piece, a mouse click places it, and E takes a piece back.
///
///     menu ─→ Choose() ─→ ray ─→ canPlace, position, rotation ─→ BSystemPreview
///                                            └── Place() ─→ OnPlaceRequestAction ─→ IslandPlayer::CmdPlace
class BSystem : public Component {
public:
    static void Describe(TypeBuilder<BSystem>& type);

    LayerMask _defaultMask = 0, _objectMask = 0, _floorMask = 0, _wallMask = 0, _placeObstacleMask = 0;
    Ref<SceneObject> placeableObjectTemplate;

    static inline Static<WeakRef<BSystem>> Instance;
    static inline Static<const PlaceableSO*> currentPlaceableSO{nullptr};  ///< the chosen piece, or null
    static inline StaticEvent<> OnCurrentPlaceableSOChangedAction;
    static inline StaticEvent<> OnPlaceRequestAction;
    /// Raised when the player wants to take _editTarget back.
    static inline StaticEvent<> OnEditRequestAction;

    static inline Static<Vector3> position;
    static inline Static<Quaternion> rotation;
    static inline Static<bool> canPlace{false};
    static inline Static<bool> editMode{false};  ///< not used yet: it is always false

    /// The piece that the player would take back with the key E; null if there is none.
    static inline Static<WeakRef<PlaceableObject>> _editTarget;
    /// Number of the last request to take a piece back. The host sends it back with its answer, because
    /// answers to earlier requests may arrive late.
    static inline Static<int32_t> request{0};

    /// The object that is in the way of the chosen piece. Null if there is none, or if it is a person or the
    /// ground.
    static inline Static<WeakRef<SceneObject>> inTheWay;
    /// True if only the player himself is in the way of the chosen piece.
    static inline Static<bool> isPlayerInTheWay{false};

    static void Choose(const PlaceableSO* placeable);
    static void Rotate();
    void Place();            ///< builds the chosen piece, if it can stand there
    static void TakeBack();  ///< takes _editTarget back
    /// Called when the host has removed a piece that the player takes back. Lets him place it, unless he has
    /// pressed Escape, chosen another one or taken another one back in the meantime.
    static void Hold(int32_t answered);
    /// Lets go of the chosen piece. If the player has taken it back, it returns to its old place. While
    /// somebody stands there, the player keeps it.
    static void LetGo();

    /// Translation key of the reason why the chosen piece can't be built where the player looks. Empty if it
    /// can. It also stays empty after building, until he looks at another place.
    std::string hint;

    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    void ChooseMask();
    bool FindPlace();
    void MoveToSight();
    void FindTarget();

    LayerMask _raycastForwardMask = 0;
    struct {
        const PlaceableSO* piece = nullptr;
        Vector3 position;
        Quaternion rotation;
    } taken;  ///< what the player has taken back, until he places it or lets go of it
    /// What the player looked at when he last built or took back a piece. Empty when he looks elsewhere.
    std::optional<Vector3> lastBuiltView, takenView;
};

/// Shows the chosen piece, transparent, where it would be built. Also colours what is in its way, and the
/// piece that the player would take back. If only the player himself is in the way, colours the chosen piece.
class BSystemPreview : public Component {
public:
    static void Describe(TypeBuilder<BSystemPreview>& type);

    Material _material, _materialEdit;

    static inline Static<WeakRef<BSystemPreview>> Instance;

    void UpdateModel();  ///< runs by itself when another piece is chosen

    void OnCreate() override;
    void OnLateFrame() override;

private:
    void Mark(SceneObject* object);

    Ref<SceneObject> _model;
    std::shared_ptr<Material> modelMaterial;
    WeakRef<SceneObject> marked;
    /// The materials that the marked object's views had before.
    std::vector<std::pair<WeakRef<MeshView>, std::vector<std::shared_ptr<Material>>>> ownMaterials;
};

}  // namespace Game
