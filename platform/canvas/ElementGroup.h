#pragma once

#include "platform/canvas/CanvasPart.h"

namespace platform {

/// Wants to hear when a group around it changes whether it takes input.
class GroupFollower {
public:
    virtual ~GroupFollower() = default;
    virtual void OnGroupChange() = 0;
};

/// Settings for everything on and below its object.
class ElementGroup : public CanvasPart {
public:
    ElementGroup() : CanvasPart(Role::Group) {}
    static void Describe(TypeBuilder<ElementGroup>& type);
    /// Whether all groups around the object let its controls react.
    static bool LetsReact(const SceneObject& object);

    float Alpha() const { return alpha; }
    void SetAlpha(float value);
    /// Otherwise controls don't react, yet cover others.
    bool IsInteractable() const { return isInteractable; }
    void SetInteractable(bool value);
    /// Otherwise touches go through to what lies behind.
    bool BlocksTouches() const { return blocksTouches; }
    void SetBlocksTouches(bool value);
    bool IgnoresGroupsAbove() const { return ignoresGroupsAbove; }

    void OnEnable() override;
    void OnDisable() override;

private:
    void TellFollowers();

    float alpha = 1;
    bool isInteractable = true, blocksTouches = true, ignoresGroupsAbove = false;
};

}  // namespace platform
