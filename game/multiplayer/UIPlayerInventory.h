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

/// Lets the player drag the item of an inventory slot to another slot, or out of the window to drop it.
/// The object's name must be the slot's number.
class UIDragAndDrop : public Component, public DragHandler {
public:
    static void Describe(TypeBuilder<UIDragAndDrop>& type);

    static inline StaticEvent<int32_t> OnDragAndClearAction;  ///< number of a slot: its item was dragged out
    static inline StaticEvent<int32_t, int32_t> OnDragAndDropAction;  ///< numbers of the old and the new slot

    bool draggable = true;
    PointerButton _button = PointerButton::Primary;  ///< the mouse button to drag with
    Ref<SceneObject> _template;                      ///< copied to move along with the pointer

    int32_t Index() const;  ///< the slot's number; -1 if the name isn't a number

    void OnDragBegin(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;
    void OnDisable() override { Clear(); }

private:
    void Clear();
    static inline Static<WeakRef<SceneObject>> _currentGO;
};

/// Shows a text when the pointer has rested on the object for a moment.
class UITooltip : public Component, public HoverHandler {
public:
    static void Describe(TypeBuilder<UITooltip>& type);

    Ref<SceneObject> _tooltipTemplate;
    float _delay = 0.5f;  ///< seconds
    std::string text;     ///< empty: nothing is shown

    bool Active() const { return _currentTooltipGO && _currentTooltipGO->IsActive(); }

    void OnPointerEnter(PointerEvent&) override { CallLater("CreateTooltip", _delay); }
    void OnPointerLeave(PointerEvent&) override { Clear(); }
    void OnDisable() override { Clear(); }

private:
    void CreateTooltip();
    void Clear();
    Ref<SceneObject> _currentTooltipGO;
};

/// The parts of an inventory slot. UIPlayerInventory finds or adds most of those that aren't set.
class UISlot : public Component {
public:
    static void Describe(TypeBuilder<UISlot>& type);

    Ref<Button> button;
    Ref<UITooltip> uITooltip;
    Ref<UIDragAndDrop> uIDragAndDrop;
    Ref<Image> image, rarityImage;
    Ref<TextBox> rarityText, amountText;
    Ref<SceneObject> amountContent;      ///< only shown if the amount is more than 1
    Ref<SceneObject> cooldownIndicator;  ///< not used yet
};

/// Shows slots of the local player's inventory. The window "Inventory" shows all of them, the HUD only
/// those whose items are in use.
class UIPlayerInventory : public Component {
public:
    static void Describe(TypeBuilder<UIPlayerInventory>& type);

    std::vector<Ref<SceneObject>> groups;  ///< objects whose children are the slots
    /// Show the name and the description of the chosen item. If nameText is null, no item can be chosen.
    Ref<TextBox> nameText, tooltipText;
    Ref<Button> dropButton;
    Ref<Button> useButton;  ///< puts an item from the bag into the hand, or wherever else it is worn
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
    std::shared_ptr<Picture> usualFrame, chosenFrame;  ///< pictures for the frame of a slot
};

}  // namespace Game
