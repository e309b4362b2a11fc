#pragma once

#include "game/multiplayer/PlaceableSO.h"
#include "platform/physics/Physics.h"
#include "platform/render/Material.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class PlaceableObject;

/// Finds the place for what the player wants to build, before the middle of the view. X opens the menu, R
/// turns the piece, the mouse places it, and so does the key on the screen, E; with nothing in the hand, E
/// takes a piece back. Floors and walls snap to the edges of what stands.
///
///     menu ─→ Choose() ─→ ray ─→ canPlace, position, rotation ─→ BSystemPreview
///                                            └── a press ─→ OnPlaceRequestAction ─→ the player's CmdPlace
class BSystem : public Component {
public:
    static void Describe(TypeBuilder<BSystem>& type);

    LayerMask _defaultMask = 0, _objectMask = 0, _floorMask = 0, _wallMask = 0, _placeObstacleMask = 0;
    Ref<SceneObject> placeableObjectTemplate;

    static inline Static<WeakRef<BSystem>> Instance;
    static inline Static<const PlaceableSO*> currentPlaceableSO{nullptr};  ///< to be built; none: nothing
    static inline StaticEvent<> OnCurrentPlaceableSOChangedAction;
    static inline StaticEvent<> OnPlaceRequestAction;
    static inline StaticEvent<> OnEditRequestAction;  ///< _editTarget is to be taken back

    static inline Static<Vector3> position;
    static inline Static<Quaternion> rotation;
    static inline Static<bool> canPlace{false};
    static inline Static<bool> editMode{false};  ///< nothing sets it yet

    static inline Static<WeakRef<PlaceableObject>> _editTarget;  ///< what E takes back: one looks at it

    static void Choose(const PlaceableSO* placeable);
    static void Rotate();
    void Place();  ///< asks for it where the preview stands, if that can be
    static void TakeBack() { OnEditRequestAction.Raise(); }

    std::string hint;  ///< a translation's key: why it can't stand there. None where one has just built

    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    void ChooseMask();
    bool FindPlace();
    void FindTarget();
    bool LooksAtLastBuilt();
    std::optional<RayHit> Look() const;

    LayerMask _raycastForwardMask = 0;
    WeakRef<SceneObject> _forwardHitGO;
    std::optional<Vector3> lastBuiltView;
    bool _forwardHitIsTrigger = false, _forwardHitIsFloor = false;
};

/// What is about to be built, seen through.
class BSystemPreview : public Component {
public:
    static void Describe(TypeBuilder<BSystemPreview>& type);

    Material _material, _materialEdit;

    static inline Static<WeakRef<BSystemPreview>> Instance;

    void UpdateModel();  ///< shows what is chosen now

    void OnCreate() override;
    void OnLateFrame() override;

private:
    Ref<SceneObject> _model;
};

}  // namespace Game
