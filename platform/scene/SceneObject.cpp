/*
 * Keeps the tree of scene objects and derives what each object inherits from those above it: its
 * activity, its world matrix and the component that is told about moves. MoveTo() changes parent
 * and scene together, but neither calls OnMoved() nor updates activity; SetParent() and
 * KeepThroughLoads() take care of that. World matrices are calculated when they are read and only
 * marked as outdated when a pose changes. OnMoved() may change the tree or destroy objects, so
 * both callers check the object again after it.
 */
#include "platform/scene/SceneObject.h"

#include "platform/core/EngineLog.h"
#include "platform/scene/WorldParts.h"

namespace platform {

// Class Siblings

void Siblings::Add(SceneObject& object) {
    object.siblingIndex = static_cast<uint32_t>(objects.size());
    objects.push_back(&object);
}

void Siblings::Remove(const SceneObject& object) {
    // The other entries stay where they are, so their `siblingIndex` remains correct until
    // CloseGaps() renumbers them.
    objects[object.siblingIndex] = nullptr;
    hasGaps = true;
}

// The object must be in this list. In A B C D, moving A to 2 gives B C A D, and moving D to 1
// gives A D B C; the others keep their order.
void Siblings::Move(SceneObject& object, int place) {
    CloseGaps();
    auto to = std::clamp(place, 0, static_cast<int>(objects.size()) - 1);
    auto from = objects.begin() + object.siblingIndex;
    if (auto target = objects.begin() + to; from < target) {
        std::rotate(from, from + 1, target + 1);
    } else {
        std::rotate(target, from, from + 1);
    }
    Number();
}

std::vector<SceneObject*> Siblings::TakeAll() {
    CloseGaps();
    return std::exchange(objects, {});
}

void Siblings::CloseGaps() const {
    if (!hasGaps) return;
    // Shifts the entries, so a span that All() returned before the removal must not be used any
    // more.
    std::erase(objects, nullptr);
    hasGaps = false;
    Number();
}

void Siblings::Number() const {
    for (size_t i = 0; i < objects.size(); ++i) objects[i]->siblingIndex = static_cast<uint32_t>(i);
}

// SceneObject: layer and activity

SceneObject::SceneObject(platform::World& world, std::string name) : world(world), name(std::move(name)) {}
SceneObject::~SceneObject() = default;

void SceneObject::SetLayer(int value) {
    if (value < 0 || value > 31) throw ArgumentOutOfRangeError("layer", "Layers go from 0 to 31.");
    layer = value;
}

void SceneObject::SetActive(bool active) {
    // Below an inactive parent this only records the flag: SpreadActivity() then finds `isActive`
    // unchanged and stops.
    if (active == isActiveSelf || IsDestroyed()) return;
    isActiveSelf = active;
    UpdateActivity();
}

void SceneObject::UpdateActivity() {
    if (IsDestroyed()) return;
    ComponentWalk walk(world.parts->called);
    SpreadActivity();
    walk.ForEach([](Component& component) { component.UpdateActivity(); });
}

/// Updates `isActive` in this object and all below it, and puts their components on the stack `called`.
/// Callbacks run only afterwards, so that each finds all objects up to date.
void SceneObject::SpreadActivity() {
    auto isAboveActive = parent ? parent->isActive : scene->IsLoaded();
    auto value = isActiveSelf && isAboveActive && !isEnding;
    // Objects below depend on this one only through `isActive`, so if that stays the same, nothing
    // below changes either.
    if (value == isActive) return;
    isActive = value;
    for (auto& component : components) world.parts->called.push_back(component.Held());
    for (auto child : children.All()) child->SpreadActivity();
}

// Parent, children and siblings

Siblings& SceneObject::AmongSiblings() const { return parent ? parent->children : scene->roots; }

void SceneObject::SetParent(SceneObject* value, bool keepWorldPose) {
    value = Living(value);
    if (IsDestroyed() || value == parent) return;
    if (isEnding || (value && value->isEnding)) {
        EngineLog::Error("'" + name + "' cannot get another parent while one of them is being destroyed.",
                         this);
        return;
    }
    // IsBelow() is also true for the object itself. A cycle would make every loop that follows
    // `parent` endless.
    if (value && value->IsBelow(*this)) throw ArgumentError("'" + name + "' cannot be placed below itself.");

    auto oldPosition = Position();
    auto oldRotation = Rotation();
    auto oldScale = Scale();
    // Goes to the old listener, as MoveTo() hasn't replaced it yet. The notification after the
    // move goes to the new one.
    NotifyMoved(Movement::Leaving);
    // OnMoved() may have destroyed one of the two objects, or placed the new parent below this one.
    if (IsDestroyed() || value != Living(value) || (value && value->IsBelow(*this))) return;
    MoveTo(value, value ? *value->scene : *scene);
    if (keepWorldPose) {
        SetPosition(oldPosition);
        SetRotation(oldRotation);
        auto above = value ? value->Scale() : Vector3{1, 1, 1};
        // Divides the parent's scale out: a world scale of 6 below a parent with 2 becomes 3
        // locally. With a parent scale of 0 no local value could restore it, so the 6 is kept.
        auto share = [](float part, float whole) { return whole != 0 ? part / whole : part; };
        SetLocalScale({share(oldScale.x, above.x), share(oldScale.y, above.y), share(oldScale.z, above.z)});
    }
    NotifyMoved(keepWorldPose ? Movement::ArrivedUnmoved : Movement::Arrived);
    // Comes last, so that components which become active or inactive here find the final parent
    // and pose.
    UpdateActivity();
}

void SceneObject::KeepThroughLoads() {
    if (IsDestroyed() || isEnding) return;
    SetParent(nullptr);
    if (IsDestroyed()) return;  // OnMoved() may have destroyed it
    MoveTo(nullptr, *world.KeptScene());
    // The activity of a root object depends on whether its scene is loaded, and the scene has just
    // changed.
    UpdateActivity();
}

void SceneObject::MoveTo(SceneObject* newParent, Scene& newScene) {
    // Remove() and SetMoveListener() need the old parent and scene, so they come before the
    // assignments. Add() needs the new ones and makes the object the last sibling.
    AmongSiblings().Remove(*this);
    SetMoveListener(newParent ? newParent->moveListener : nullptr, parent ? parent->moveListener : nullptr);
    parent = newParent;
    if (scene != &newScene) MoveToScene(newScene);
    AmongSiblings().Add(*this);
    PoseChanged();
}

void SceneObject::MoveToScene(Scene& value) {
    scene = &value;
    for (auto child : children.All()) child->MoveToScene(value);
}

int SceneObject::PlaceAmongSiblings() const {
    if (IsDestroyed()) return 0;
    // Called for its side effect: it closes gaps and renumbers. After B is removed from A B C, C
    // still has index 2 until this makes it 1.
    AmongSiblings().All();
    return static_cast<int>(siblingIndex);
}

void SceneObject::SetPlaceAmongSiblings(int value) {
    if (IsDestroyed() || value == PlaceAmongSiblings()) return;
    AmongSiblings().Move(*this, value);
    NotifyMoved(Movement::Order);
}

SceneObject& SceneObject::Root() {
    auto object = this;
    while (object->parent) object = object->parent;
    return *object;
}

bool SceneObject::IsBelow(const SceneObject& other) const {
    for (auto object = this; object; object = object->parent) {
        if (object == &other) return true;
    }
    return false;
}

SceneObject* SceneObject::FindChild(std::string_view path) const {
    auto slash = path.find('/');
    auto first = path.substr(0, slash);
    for (auto child : children.All()) {
        if (child->name != first) continue;
        if (slash == std::string_view::npos) return child;
        // Names may repeat: for "A/B", if the first A has no child B, the search goes on with the
        // next A.
        if (auto found = child->FindChild(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

// Position, rotation and scale

void SceneObject::PoseChanged() {
    // ToWorld() brings the parent up to date before the object itself, so nothing below an
    // outdated object can be current.
    if (!isPoseCurrent) return;
    isPoseCurrent = false;
    ++poseVersion;
    // `next` is read after OnPoseChange() returns, so a watcher must not be destroyed during its
    // own call.
    for (auto watcher = poseWatchers; watcher; watcher = watcher->next) watcher->OnPoseChange();
    for (auto child : children.All()) child->PoseChanged();
}

// A watcher has a single `next`, so it can watch only one object at a time and must not be added
// twice: adding the first watcher again would link it to itself.
void SceneObject::Watch(PoseWatcher& watcher) {
    watcher.next = std::exchange(poseWatchers, &watcher);
    ToWorld();  // reads the pose: otherwise PoseChanged() wouldn't notify watchers of the next change
}

void SceneObject::Unwatch(PoseWatcher& watcher) {
    // Follows the links rather than the watchers, so the first one needs no special case. An
    // unknown watcher is ignored.
    auto place = &poseWatchers;
    while (*place && *place != &watcher) place = &(*place)->next;
    if (*place) *place = watcher.next;
}

void SceneObject::NotifyMoved(Movement movement) {
    if (!moveListener) return;
    // CallBack() logs exceptions from OnMoved(), so a failing listener doesn't interrupt a move
    // halfway.
    CallBack(*moveListener, "OnMoved", [&] { moveListener->OnMoved(*this, movement); });
}

/// Makes `value` the component whose OnMoved() is called for this object and those below it. Only objects
/// whose listener was `before` are changed: those with a nearer listener keep it.
void SceneObject::SetMoveListener(Component* value, const Component* before) {
    if (moveListener != before || value == before) return;
    moveListener = value;
    for (auto child : children.All()) child->SetMoveListener(value, before);
}

void SceneObject::SetLocalPosition(const Vector3& value) {
    if (position == value) return;
    position = value;
    // Marks the matrices as outdated before the listener is called, so that OnMoved() reads the
    // new pose.
    PoseChanged();
    NotifyMoved(Movement::Pose);
}

void SceneObject::SetLocalRotation(const Quaternion& value) {
    if (rotation == value) return;
    rotation = value;
    PoseChanged();
    NotifyMoved(Movement::Pose);
}

void SceneObject::SetLocalScale(const Vector3& value) {
    if (scale == value) return;
    scale = value;
    PoseChanged();
    NotifyMoved(Movement::Pose);
}

const Matrix4& SceneObject::ToWorld() const {
    if (!isPoseCurrent) {
        auto pose = Matrix4::FromPose(position, rotation, scale);
        // Goes up only as far as the first parent whose matrix is current.
        toWorld = parent ? parent->ToWorld() * pose : pose;
        isPoseCurrent = true;
    }
    return toWorld;
}

// Changes between two reads count once: if the version is 1 and the object then moves twice, the
// next read gives 2.
uint32_t SceneObject::PoseVersion() const {
    ToWorld();  // reads the pose: otherwise PoseChanged() wouldn't increase the version at the next change
    return poseVersion;
}

Vector3 SceneObject::Position() const {
    if (!parent) return position;
    auto& m = ToWorld().m;
    return {m[12], m[13], m[14]};
}

Quaternion SceneObject::Rotation() const {
    // Multiplies the rotations themselves instead of using the matrix, which also contains the
    // scales.
    auto result = rotation;
    for (auto above = parent; above; above = above->parent) result = above->rotation * result;
    return result;
}

Vector3 SceneObject::Scale() const {
    auto result = scale;
    for (auto above = parent; above; above = above->parent) {
        auto& by = above->scale;
        // If a parent's x, y and z scales differ, their effect depends on how this object is turned, so the
        // scale has to be calculated from the matrix.
        if (by.x != by.y || by.y != by.z) {
            auto& m = ToWorld().m;
            // The matrix columns are the object's scaled axes in the world. Turned back, each
            // keeps only the part along its own axis. For an object with scale 1, turned by 90
            // degrees around z below a parent with scale (2, 1, 1), this gives (1, 2, 1).
            auto back = Rotation().Inverse();
            return {(back * Vector3{m[0], m[1], m[2]}).x, (back * Vector3{m[4], m[5], m[6]}).y,
                    (back * Vector3{m[8], m[9], m[10]}).z};
        }
        result = result * by.x;
    }
    return result;
}

void SceneObject::SetPosition(const Vector3& value) {
    // Below an unturned parent at x = 10 with scale 2, the world position x = 14 becomes the local
    // x = 2.
    SetLocalPosition(parent ? parent->ToWorld().Inverse().Apply(value) : value);
}

void SceneObject::SetRotation(const Quaternion& value) {
    SetLocalRotation(parent ? parent->Rotation().Inverse() * value : value);
}

// Adding components

Component* SceneObject::Add(const Type& type) {
    auto marker = type.Markers().Find<const ComponentClass*>();
    if (!marker || !(*marker)->create) {
        throw NotSupportedError("Type '" + type.FullName() + "' is no component that can be added.");
    }
    auto component = (*marker)->create();
    Attach(component, **marker);
    // Attach() has to come first, since it sets the owner and the class that callbacks rely on.
    component->UpdateActivity();
    return component;
}

void SceneObject::Attach(Ref<Component> component, const ComponentClass& kind) {
    if (IsDestroyed()) throw ArgumentError("'" + name + "' is destroyed and takes no component.");
    component->owner = this;
    component->kind = &kind;
    // Must come before the reference is moved into the list. If several components of an object
    // want OnMoved(), the one added last gets it.
    if (kind.callbacks.moved) SetMoveListener(component.Held(), moveListener);
    components.push_back(std::move(component));
    ++componentsVersion;
}

// Destroying the object

void SceneObject::Destroy() { DestroyAfter(0); }

void SceneObject::DestroyAfter(float seconds) {
    // Only schedules the destruction, by the world's clock. Negative delays count as 0.
    if (!IsDestroyed()) world.parts->destruction.Add(*this, world.clock.Time() + std::max(0.0f, seconds));
}

void SceneObject::DestroyNow() { world.parts->destruction.End(*this); }

}  // namespace platform
