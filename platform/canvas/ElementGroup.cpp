/*
 * Passes changes of a group on in two ways. Opacity and touch blocking concern the canvas, so
 * their setters call ChangePlaces(). Whether controls react is not stored anywhere: LetsReact()
 * finds it out on request, and NotifyFollowers() tells the followers to ask again.
 */
#include "platform/canvas/ElementGroup.h"

#include "platform/core/TypeRegistry.h"

namespace platform {

void ElementGroup::Describe(TypeBuilder<ElementGroup>& type) {
    type.Field<&ElementGroup::alpha>()
        .Field<&ElementGroup::isInteractable>()
        .Field<&ElementGroup::blocksTouches>()
        .Field<&ElementGroup::ignoresGroupsAbove>();
}

// Walks from the object up to the root. Inactive groups are skipped, and with them their
// ignoresGroupsAbove. A group's own isInteractable is checked first, so a group that ignores those
// above can still block its controls.
bool ElementGroup::LetsReact(const SceneObject& object) {
    for (auto above = &object; above; above = above->Parent()) {
        auto group = above->Find<ElementGroup>();
        if (!group || !group->IsActive()) continue;
        if (!group->isInteractable) return false;
        if (group->ignoresGroupsAbove) return true;
    }
    return true;
}

void ElementGroup::SetAlpha(float value) {
    if (alpha == value) return;
    alpha = value;
    ChangePlaces();
}

void ElementGroup::SetInteractable(bool value) {
    if (isInteractable == value) return;
    isInteractable = value;
    NotifyFollowers();
}

void ElementGroup::SetBlocksTouches(bool value) {
    if (blocksTouches == value) return;
    blocksTouches = value;
    ChangePlaces();
}

void ElementGroup::OnEnable() {
    CanvasPart::OnEnable();
    // With the default settings, the group makes no difference to LetsReact(), so the search for
    // followers is skipped.
    if (!isInteractable || ignoresGroupsAbove) NotifyFollowers();
}

void ElementGroup::OnDisable() {
    CanvasPart::OnDisable();
    if (!isInteractable || ignoresGroupsAbove) NotifyFollowers();
}

void ElementGroup::NotifyFollowers() {
    for (auto follower : Owner().FindAllBelow<GroupFollower>()) follower->OnGroupChange();
}

void RegisterElementGroup(TypeRegistry& types) { AddComponent<ElementGroup>(types, "Platform.ElementGroup"); }

}  // namespace platform
