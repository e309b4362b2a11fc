#pragma once

#include <vector>

#include "game/base/Static.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"
#include "platform/physics/Collider.h"

namespace Game {

/// A plot for one of the players, see IslandPlayer.
class PropertyArea : public Component {
public:
    static void Describe(TypeBuilder<PropertyArea>&) {}

    static inline Static<int32_t> myIndex{-1};                    ///< of one's own; -1: none
    static inline Static<std::vector<PropertyArea*>> properties;  ///< as they stand in the scene

    int32_t index = 0;  ///< among those that were there when it came
    int32_t ownerId = 0;

    bool Contains(const Extent& bounds) const;  ///< some of it, were it but an edge

    void OnCreate() override { _boxCollider = Find<Collider>(); }
    void OnStart() override;
    void OnDestroy() override;

private:
    WeakRef<Collider> _boxCollider;
};

/// Points at one's own plot, at the edge of the screen when that is out of view.
class UIWaypoint : public Component {
public:
    static void Describe(TypeBuilder<UIWaypoint>& type);

    Ref<SceneObject> mark;  ///< what is moved and shown
    Ref<TextBox> _text;     ///< for the distance
    Vector3 _offset;
    std::vector<Ref<SceneObject>> keys;  ///< at the lower edge; it stays above them

    void OnFrame() override;
};

}  // namespace Game
