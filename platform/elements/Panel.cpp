/*
 * Connects trees of elements to scene objects. Show and Adopt keep a root alive in `roots`, join
 * it to the panel and then give it a body, either from a template or from the scene. OnFrame runs
 * the repeated calls of the elements in `timed`, which doesn't keep them alive. ShowChoices builds
 * a list above a drop-down's field or below it, and HideChoices removes it.
 */
#include "platform/elements/Panel.h"

#include <algorithm>

#include "platform/canvas/Button.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/Stack.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "platform/elements/Bodies.h"
#include "platform/elements/DropDown.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"

namespace platform::Elements {

void Panel::Describe(TypeBuilder<Panel>& type) { type.Field<&Panel::templates>(); }

SceneObject& Panel::Make(const std::string& templateName, SceneObject& room) {
    if (auto original = Resources::Current().LoadTemplate(templates + "/" + templateName))
        return *World().Copy(*original, &room);
    // A missing template is logged and replaced by a plain object, so that callers get a valid
    // reference anyway.
    EngineLog::Error("There is no template \"" + templates + "/" + templateName + "\".", this);
    auto object = World().Create(templateName, &room);
    Rectangle::Of(*object);
    return *object;
}

void Panel::Show(const Element::Handle& root, SceneObject& room) {
    roots.push_back(root);
    root->Join(this);
    root->CreateBody(room, room.Children().size());
}

void Panel::Adopt(const Element::Handle& element, SceneObject& body) {
    roots.push_back(element);
    element->Join(this);
    element->SetBody(body);
}

void Panel::Clear() {
    // `roots` is emptied before the loop, so code that runs during Join can change it without
    // disturbing the loop.
    for (auto& root : std::exchange(roots, {})) root->Join(nullptr);
    timed.clear();
    HideChoices();
}

void Panel::ShowChoices(DropDown& asking) {
    HideChoices();
    auto field = asking.Body() ? asking.Body()->FindChild("Field") : nullptr;
    if (!field) return;
    // An invisible button behind the list covers the screen: a press beside the list only closes it.
    auto cover = World().Create("Around choices", &Owner());
    choices = cover;
    Rectangle::Of(*cover).FillParent();
    cover->Add<Image>()->SetColor({0, 0, 0, 0});
    cover->Add<platform::Button>()->Clicked.Add([this] { HideChoices(); });

    auto& list = Make("Choices", *cover);
    for (size_t i = 0; i < asking.Choices().size(); ++i) {
        auto& row = Make("Choice", list);
        ShowText(row, "Words", asking.Choices()[i]);
        auto choose = [this, i, weak = asking.weak_from_this()] {
            // Closing comes first, so that a list opened by a handler of the choice stays open.
            // The drop-down may be gone by now, hence the weak pointer.
            HideChoices();
            if (auto kept = weak.lock()) static_cast<DropDown&>(*kept).Choose(i);
        };
        if (auto key = ButtonAt(row, "")) key->Clicked.Add(choose);
    }
    // The list's height is read below, so its rows must be arranged first.
    if (auto stack = list.Find<Stack>()) stack->Arrange();

    // The list opens below the field, or above it if there isn't enough room on the screen.
    auto& screen = Rectangle::Of(*cover);
    auto corners = Rectangle::Of(*field).Corners();
    auto lower = screen.FromScreen({corners[0].x, corners[0].y}).value_or(Vector2{});
    auto upper = screen.FromScreen({corners[2].x, corners[2].y}).value_or(Vector2{});
    auto area = screen.Area();
    auto& place = Rectangle::Of(list);
    auto height = place.Size().y;
    // With a field from y = 100 to 140, a list 150 high and a screen from 0 to 600, the list would
    // start at -50, so its bottom becomes min(140, 450) = 140.
    auto bottom = lower.y - height >= area.y ? lower.y - height : std::min(upper.y, area.Top() - height);
    place.SetAnchors({0, 0});
    place.SetOffsets({lower.x - area.x, bottom - area.y}, {upper.x - area.x, bottom - area.y + height});
}

bool Panel::HideChoices() {
    auto open = std::exchange(choices, nullptr);
    if (open) open->Destroy();
    return open != nullptr;
}

void Panel::OnFrame() {
    auto now = Clock::Current().UnscaledTime();
    for (size_t i = 0; i < timed.size();) {  // by index, because the calls may add elements or clear the list
        auto element = timed[i].lock();
        if (element && element->panel == this) element->RunRepeated(now);
        auto goesOn = element && element->panel == this && !element->repeated.empty();
        if (goesOn)
            ++i;
        else
            std::erase_if(timed, [&](auto& each) { return each.lock() == element; });
    }
}

// Elements with other owners can outlive the panel, so they must leave it first.
void Panel::OnDestroy() { Clear(); }

void RegisterPanel(TypeRegistry& types) { AddComponent<Panel>(types, "Platform.Elements.Panel"); }

}  // namespace platform::Elements
