#pragma once

#include <string>
#include <vector>

#include "game/base/Static.h"
#include "platform/canvas/Button.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/PointerEvent.h"
#include "platform/canvas/TextBox.h"

namespace Game {

struct ItemSlot;

/// A slot that can be dragged onto another one, or away. Its object's name is its number.
class UIDragAndDrop : public Component, public DragHandler {
public:
    static void Describe(TypeBuilder<UIDragAndDrop>& type);

    static inline StaticEvent<int32_t> OnDragAndClearAction;
    static inline StaticEvent<int32_t, int32_t> OnDragAndDropAction;  ///< from, to

    bool draggable = true;
    PointerButton _button = PointerButton::Primary;  ///< that drags
    Ref<SceneObject> _template;                      ///< the picture that is dragged along

    int32_t Index() const;  ///< -1: its name is no number

    void OnDragBegin(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;
    void OnDisable() override { Clear(); }

private:
    void Clear();
    static inline Static<WeakRef<SceneObject>> _currentGO;
};

/// Tells what something is once the pointer has rested on it for a moment.
class UITooltip : public Component, public HoverHandler {
public:
    static void Describe(TypeBuilder<UITooltip>& type);

    Ref<SceneObject> _tooltipTemplate;
    float _delay = 0.5f;  ///< seconds
    std::string text;     ///< empty: there is nothing to tell

    bool Active() const { return _currentTooltipGO && _currentTooltipGO->IsActive(); }

    void OnPointerEnter(PointerEvent&) override { CallLater("CreateTooltip", _delay); }
    void OnPointerLeave(PointerEvent&) override { Clear(); }
    void OnDisable() override { Clear(); }

private:
    void CreateTooltip();
    void Clear();
    Ref<SceneObject> _currentTooltipGO;
};

/// What a slot consists of. Who fills it finds by name what its author has left out.
class UISlot : public Component {
public:
    static void Describe(TypeBuilder<UISlot>& type);

    Ref<Button> button;
    Ref<UITooltip> uITooltip;
    Ref<UIDragAndDrop> uIDragAndDrop;
    Ref<Image> image, rarityImage;
    Ref<TextBox> rarityText, amountText;
    Ref<SceneObject> amountContent;      ///< shown for more than one
    Ref<SceneObject> cooldownIndicator;  ///< nothing has to cool down yet
};

/// The bag and what is in use, on their window; on the HUD only to be seen.
class UIPlayerInventory : public Component {
public:
    static void Describe(TypeBuilder<UIPlayerInventory>& type);

    std::vector<Ref<SceneObject>> groups;  ///< that hold slots
    Ref<TextBox> nameText, tooltipText;    ///< of the chosen one; none: there is nothing to choose
    Ref<Button> dropButton;
    Ref<SceneObject> tooltipTemplate;

    void OnCreate() override;
    void OnFrame() override;

private:
    struct Place {
        int32_t index;
        Ref<UISlot> slot;
        int32_t shownHash = 0, shownAmount = -1;
    };
    void Add(int32_t index, SceneObject& object);
    const ItemSlot* Find(int32_t index) const;
    void Show(Place& place);
    void Choose(int32_t index);

    std::vector<Place> places;
    int32_t chosen = -1;
    std::shared_ptr<Picture> usualFrame, chosenFrame;  ///< of a slot
};

}  // namespace Game
