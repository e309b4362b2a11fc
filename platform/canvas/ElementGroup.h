#pragma once

#include "platform/canvas/CanvasPart.h"

namespace platform {

/// Interface for components that need to know when a group around them starts or stops reacting to input.
class GroupFollower {
public:
    virtual ~GroupFollower() = default;
    virtual void OnGroupChange() = 0;
};

/// Settings for everything on and below its object: the opacity, and how it reacts to touches.
class ElementGroup : public CanvasPart {
public:
    ElementGroup() : CanvasPart(Role::Group) {}
    static void Describe(TypeBuilder<ElementGroup>& type);
    /// Whether controls on this object react to input. False if a group on it or above it is not
    /// interactable.
    static bool LetsReact(const SceneObject& object);

    float Alpha() const { return alpha; }
    void SetAlpha(float value);
    /// If false, the controls don't react to touches, but still cover what lies behind them.
    bool IsInteractable() const { return isInteractable; }
    void SetInteractable(bool value);
    /// If false, touches go through to what lies behind the group.
    bool BlocksTouches() const { return blocksTouches; }
    void SetBlocksTouches(bool value);
    /// If true, only the settings of this group hold, otherwise they are combined with those of groups above.
    bool IgnoresGroupsAbove() const { return ignoresGroupsAbove; }

    void OnEnable() override;
    void OnDisable() override;

private:
    void NotifyFollowers();

    float alpha = 1;
    bool isInteractable = true, blocksTouches = true, ignoresGroupsAbove = false;
};

}  // namespace platform
