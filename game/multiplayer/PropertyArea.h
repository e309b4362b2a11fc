#pragma once

#include <vector>

#include "game/base/Static.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"
#include "platform/physics/Collider.h"

namespace Game {

/// A plot on the island. Each player has one, see IslandPlayer::plot.
class PropertyArea : public Component {
public:
    static void Describe(TypeBuilder<PropertyArea>&) {}

    static inline Static<int32_t> myIndex{-1};                    ///< index of the local player's plot, or -1
    static inline Static<std::vector<PropertyArea*>> properties;  ///< all plots, in the order of the scene

    int32_t index = 0;    ///< index in `properties` when this plot was added; may be outdated
    int32_t ownerId = 0;  ///< Client::account of the last player who had this plot; 0: the host or nobody

    bool Overlaps(const Extent& bounds) const;  ///< true if `bounds` overlaps or touches the plot

    void OnCreate() override { _boxCollider = Find<Collider>(); }
    void OnStart() override;
    void OnDestroy() override;

private:
    WeakRef<Collider> _boxCollider;
};

/// Marks the local player's plot on the screen. If the plot is out of view, the mark is at the edge of
/// the screen.
class UIWaypoint : public Component {
public:
    static void Describe(TypeBuilder<UIWaypoint>& type);

    Ref<SceneObject> mark;               ///< the object to move; hidden near the plot
    Ref<TextBox> _text;                  ///< shows the distance
    Vector3 _offset;                     ///< metres, from the plot to the point that is marked
    std::vector<Ref<SceneObject>> keys;  ///< buttons at the lower edge; the mark stays above them

    void OnFrame() override;
};

}  // namespace Game
