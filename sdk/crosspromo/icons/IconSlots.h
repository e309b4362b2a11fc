#pragma once

#include "platform/canvas/ElementGroup.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/PointerEvent.h"
#include "sdk/crosspromo/icons/InteractiveIcon.h"

namespace Veltrane::CrossPromo {

/// A place for one icon on a canvas. A click leads to its game and brings another one's icon.
class InteractiveIconsUiSingleDisplay : public Component, public ClickHandler {
public:
    static void Describe(TypeBuilder<InteractiveIconsUiSingleDisplay>& type);

    bool loadAdAtStart = true;
    int32_t priority = 1;  ///< lower ones get their first icon earlier
    Ref<Image> image;
    Ref<ElementGroup> canvasGroup;  ///< is see-through and untouchable without an icon

    Signal<InteractiveIconsUiSingleDisplay&> Shown, Hidden;
    bool IsVisible() const { return isVisible; }

    void Show();
    void Hide();    ///< until Show(), whatever it loads
    void NextAd();  ///< never the same game's
    void Unload();

    void OnCreate() override { SetVisible(false); }
    void OnEnable() override;
    void OnDisable() override { LeaveQueue(); }
    void OnFrame() override;
    void OnDestroy() override { Unload(); }
    void OnPointerClick(PointerEvent& event) override;

private:
    void LeaveQueue() { std::erase(InitQueue, this); }
    void SetVisible(bool visible);

    /// Slots that wait for their first icon. The first one looks out for it; then it's the next one's turn.
    static inline std::vector<InteractiveIconsUiSingleDisplay*> InitQueue;

    std::shared_ptr<InteractiveIcon> ad;
    bool hasStarted = false;  ///< it looks for its first icon only once
    bool isWaiting = false;   ///< for its first icon
    bool isLoading = false;   ///< the picture of the one that it has
    bool forceHide = false, isVisible = false;
};

/// Shows a group of slots only while one of them has something to show.
class IconContainer : public Component {
public:
    static void Describe(TypeBuilder<IconContainer>& type);
    Ref<ElementGroup> canvasGroup;

    void OnEnable() override;
    void OnDisable() override { changes.clear(); }

private:
    void Follow();
    std::vector<WeakRef<InteractiveIconsUiSingleDisplay>> Icons;
    std::vector<ScopedConnection> changes;
};

}  // namespace Veltrane::CrossPromo
