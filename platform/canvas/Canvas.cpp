#include "platform/canvas/Canvas.h"

#include <algorithm>
#include <cmath>

#include "platform/canvas/ClipArea.h"
#include "platform/canvas/ElementGroup.h"
#include "platform/canvas/Graphic.h"
#include "platform/canvas/Raycaster.h"
#include "platform/canvas/Stack.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "platform/device/Screen.h"
#include "platform/scene/World.h"

namespace platform {

// CanvasScaling: the number of pixels per unit

void DescribeType(TypeBuilder<CanvasScaling::Mode>& type) {
    type.Row("Fixed", CanvasScaling::Mode::Fixed)
        .Row("Match", CanvasScaling::Mode::Match)
        .Row("Contain", CanvasScaling::Mode::Contain)
        .Row("Cover", CanvasScaling::Mode::Cover);
}

void CanvasScaling::Describe(TypeBuilder<CanvasScaling>& type) {
    type.Field<&CanvasScaling::mode>()
        .Field<&CanvasScaling::factor>()
        .Field<&CanvasScaling::reference>()
        .Field<&CanvasScaling::match>();
}

float CanvasScaling::PixelsPerUnit(Vector2 screen) const {
    constexpr float Least = 0.001f;  // avoids a scale of 0: a minimised window may have the size 0
    auto across = std::max(screen.x / std::max(reference.x, 1.0f), Least);
    auto up = std::max(screen.y / std::max(reference.y, 1.0f), Least);
    switch (mode) {
        case Mode::Match:
            return std::pow(across, 1 - match) * std::pow(up, match);
        case Mode::Contain:
            return std::min(across, up);
        case Mode::Cover:
            return std::max(across, up);
        case Mode::Fixed:
            break;
    }
    return std::max(factor, Least);
}

// Canvas: its place in the drawing order, and its size

void Canvas::Describe(TypeBuilder<Canvas>& type) {
    type.Field<&Canvas::order>().Field<&Canvas::sortsItself>().Field<&Canvas::scaling>();
}

Canvas* Canvas::Around(const SceneObject& object) {
    Canvas* outermost = nullptr;
    for (auto above = &object; above; above = above->Parent()) {
        auto canvas = above->Find<Canvas>();
        if (!canvas) continue;
        if (canvas->sortsItself) return canvas;
        outermost = canvas;
    }
    return outermost;
}

void Canvas::Rank() {
    auto& scenes = Component::World().Scenes();
    auto scene = std::ranges::find(scenes, Owner().InScene(), [](auto& each) { return each.get(); });
    auto raycaster = Owner().FindUpward<Raycaster>();
    auto parent = Owner().Parent();
    auto outer = parent ? Around(*parent) : nullptr;
    changes->outer = outer ? outer->changes : nullptr;
    isOutermost = !outer;
    isHidden = false;
    feelsTouches = raycaster && raycaster->IsActive();

    rank.clear();
    for (auto object = &Owner(); object; object = object->Parent()) {
        rank.push_back(object->PlaceAmongSiblings());
        if (auto canvas = object->Find<Canvas>()) isHidden |= !canvas->IsEnabled();
    }
    rank.push_back(static_cast<int>(scene - scenes.begin()));
    rank.push_back(order);
    std::ranges::reverse(rank);
}

void Canvas::SetOrder(int value) {
    if (order == value) return;
    order = value;
    ChangeParts();
}

void Canvas::SetScaling(const CanvasScaling& value) {
    if (scaling == value) return;
    scaling = value;
    Fit();
}

float Canvas::PixelsPerUnit() const {
    auto outermost = this;
    for (auto object = Owner().Parent(); object; object = object->Parent()) {
        if (auto canvas = object->Find<Canvas>()) outermost = canvas;
    }
    return outermost->scaling.PixelsPerUnit(Screen::Current().Size());
}

/// Gives the rectangle of an outermost canvas the size of the screen.
void Canvas::Fit() {
    auto& object = Owner();
    auto parent = object.Parent();
    if (parent && Around(*parent)) return;
    auto screen = Screen::Current().Size();
    auto scale = scaling.PixelsPerUnit(screen);
    auto above = parent ? parent->Scale() : Vector3{1, 1, 1};
    auto share = [scale](float whole) { return whole != 0 ? scale / whole : scale; };

    auto& rectangle = Rectangle::Of(object);
    object.SetRotation({});
    object.SetLocalScale({share(above.x), share(above.y), share(above.z)});
    rectangle.SetAnchors({});
    rectangle.SetSizeBeyondAnchors(screen * (1 / scale));
    object.SetPosition({screen.x * rectangle.Pivot().x, screen.y * rectangle.Pivot().y, 0});
    rectangle.MirrorInside(Screen::Current().IsMirrored());
    fittedPose = object.PoseVersion();
}

void Canvas::OnCreate() {
    Fit();
    Screen::Current().Changed.Add(this, &Canvas::Fit);
}

void Canvas::OnEnable() {
    *changes = {};
    CanvasPart::OnEnable();
    canvases->enabled.push_back(this);
}

void Canvas::OnDisable() {
    CanvasPart::OnDisable();
    std::erase(canvases->enabled, this);
    std::erase(canvases->shown, this);
    ++canvases->version;
    items.clear();
    stacks.clear();
    surroundings.clear();
    changes->outer = nullptr;
}

// Canvas: finding and drawing its parts

void Canvas::CollectParts() {
    items.clear();
    stacks.clear();
    surroundings.clear();
    surroundings.emplace_back();
    changes->places = true;

    std::vector<SceneObject*> above;  // all objects above, up to the outermost canvas
    size_t count = 0;
    for (auto object = Owner().Parent(); object; object = object->Parent()) {
        above.push_back(object);
        if (object->Find<Canvas>()) count = above.size();
    }
    above.resize(count);
    uint32_t around = 0;
    for (auto object = above.rbegin(); object != above.rend(); ++object) {
        around = Surround((*object)->Find<ElementGroup>(), (*object)->Find<ClipArea>(), around);
    }
    Collect(Owner(), around);
}

/// Arranges inner stacks first, because outer ones need their sizes.
void Canvas::ArrangeStacks() {
    for (auto stack = stacks.rbegin(); stack != stacks.rend(); ++stack) {
        if (*stack) (*stack)->Arrange();
    }
}

/// Adds the graphics and stacks of the object and of all objects below it to `items` and `stacks`. The
/// object's own graphics come first, so that those below it in the hierarchy are drawn on top of them.
void Canvas::Collect(SceneObject& object, uint32_t around) {
    if (!object.IsActive()) return;
    auto first = found.size();
    auto isPartOfThis = true;
    for (auto& component : object.Components()) {
        auto part = dynamic_cast<CanvasPart*>(component.Held());
        if (!part) continue;
        found.push_back(part);
        if (part->role != Role::Canvas || part == this) continue;
        isPartOfThis &= part->IsActive() && !static_cast<Canvas*>(part)->sortsItself;
    }
    if (!isPartOfThis) return found.resize(first);

    ElementGroup* group = nullptr;
    ClipArea* clipArea = nullptr;
    auto firstItem = items.size();
    for (auto i = first; i < found.size(); ++i) {
        auto part = found[i];
        part->shownBy = changes;
        part->canvases = canvases;  // ChangeLook() needs it, and may be called before OnEnable()
        if (part->role == Role::Group) group = static_cast<ElementGroup*>(part);
        if (part->role == Role::Clip) clipArea = static_cast<ClipArea*>(part);
        if (part->role == Role::Stack && part->IsActive()) stacks.push_back(static_cast<Stack*>(part));
        if (part->role == Role::Graphic && part->IsActive())
            items.push_back({static_cast<Graphic*>(part), 0});
    }
    found.resize(first);
    around = Surround(group, clipArea, around);
    Graphic* tinting = nullptr;
    for (auto i = firstItem; i < items.size(); ++i) {
        items[i].surroundings = around;
        if (!tinting && items[i].graphic->TintsInside()) tinting = items[i].graphic;
    }
    if (tinting && !object.Children().empty()) {
        surroundings.push_back({.tinting = tinting, .outer = around});
        around = static_cast<uint32_t>(surroundings.size() - 1);
    }
    for (auto child : object.Children()) Collect(*child, around);
}

uint32_t Canvas::Surround(ElementGroup* group, ClipArea* clipArea, uint32_t outer) {
    if (group && !group->IsActive()) group = nullptr;
    if (clipArea && !clipArea->IsActive()) clipArea = nullptr;
    if (!group && !clipArea) return outer;
    auto& added = surroundings.emplace_back();
    added.group = group;
    added.clipArea = clipArea;
    added.outer = outer;
    return static_cast<uint32_t>(surroundings.size() - 1);
}

void Canvas::RenewSurroundings() {
    surroundings[0].clip.area = {0, 0, Screen::Current().Size().x, Screen::Current().Size().y};
    for (size_t i = 1; i < surroundings.size(); ++i) {
        auto& own = surroundings[i];
        auto& outer = surroundings[own.outer];
        auto inherits = !own.group || !own.group->IgnoresGroupsAbove();
        own.alpha = (inherits ? outer.alpha : 1) * (own.group ? own.group->Alpha() : 1);
        own.blocksTouches = (!inherits || outer.blocksTouches) && (!own.group || own.group->BlocksTouches());
        own.tint = own.tinting ? outer.tint * own.tinting->Tint() : outer.tint;
        own.clip = own.clipArea ? own.clipArea->Within(outer.clip) : outer.clip;
    }
}

Graphic* Canvas::GraphicAt(Vector2 pixel) {
    if (canvases) canvases->Update();
    return ShownGraphicAt(pixel);
}

Graphic* Canvas::ShownGraphicAt(Vector2 pixel) {
    if (items.empty()) return nullptr;
    RenewSurroundings();
    for (auto item = items.rbegin(); item != items.rend(); ++item) {
        auto& around = surroundings[item->surroundings];
        auto graphic = item->graphic.Get();
        if (!graphic || !graphic->FeelsTouches() || !around.blocksTouches ||
            !around.clip.area.Contains(pixel))
            continue;
        if (graphic->Place().ContainsScreenPoint(pixel)) return graphic;
    }
    return nullptr;
}

void Canvas::Renew() {
    drawList.Clear();
    RenewSurroundings();
    Brush brush(drawList, PixelsPerUnit());
    for (auto& item : items) {
        auto& around = surroundings[item.surroundings];
        auto graphic = item.graphic.Get();
        if (!graphic || around.alpha <= 0 || around.clip.area.width <= 0 || around.clip.area.height <= 0)
            continue;
        auto tint = around.tint * graphic->Tint();
        tint.alpha *= around.alpha;
        brush.MoveTo(graphic->Owner().ToWorld(), tint, around.clip);
        try {
            graphic->Paint(brush);
        } catch (const std::exception& error) {
            EngineLog::Error(std::string("A graphic could not be painted: ") + error.what(), graphic);
        }
    }
}

void RegisterCanvas(TypeRegistry& types) {
    types.Add<CanvasScaling::Mode>("Platform.CanvasScaling.Mode");
    types.Add<CanvasScaling>("Platform.CanvasScaling");
    AddComponent<Canvas>(types, "Platform.Canvas");
}

}  // namespace platform
