#pragma once

#include "platform/canvas/ElementGroup.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/PointerEvent.h"
#include "sdk/crosspromo/icons/InteractiveIcon.h"

namespace Veltrane::CrossPromo {

/// A place on a canvas that shows a promoted game as an icon. A click opens that game or its store page, and
/// the icon of another game appears.
class InteractiveIconsUiSingleDisplay : public Component, public ClickHandler {
public:
    static void Describe(TypeBuilder<InteractiveIconsUiSingleDisplay>& type);

    bool loadAdAtStart = true;
    int32_t priority = 1;  ///< slots with a lower value get their first icon earlier
    Ref<Image> image;
    Ref<ElementGroup> canvasGroup;  ///< invisible and ignores touches while no icon is shown

    Signal<InteractiveIconsUiSingleDisplay&> Shown, Hidden;
    bool IsVisible() const { return isVisible; }

    void Show();
    void Hide();    ///< hides the slot until Show() is called, even if NextAd() loads another icon
    void NextAd();  ///< loads the icon of another game
    void Unload();

    void OnCreate() override { SetVisible(false); }
    void OnEnable() override;
    void OnDisable() override { LeaveQueue(); }
    void OnFrame() override;
    void OnDestroy() override { Unload(); }
    void OnPointerClick(PointerEvent& event) override;

private:
    void LeaveQueue() { std::erase(InitQueue, this); }
    void LookForFirstIcon();
    void ShowNext(std::shared_ptr<InteractiveIcon> next);
    void SetVisible(bool visible);

    /// Slots that wait for their first icon, sorted by priority. Only the first slot looks for an icon. Once
    /// it has one, it leaves the queue.
    static inline std::vector<InteractiveIconsUiSingleDisplay*> InitQueue;

    std::shared_ptr<InteractiveIcon> ad;
    bool hasStarted = false;  ///< OnEnable() was called before; only its first call reads loadAdAtStart
    bool isWaiting = false;   ///< the slot has had no icon yet and waits for one
    double nextSearch = 0;    ///< unscaled time before which a waiting slot doesn't look for an icon again
    bool isLoading = false;   ///< the picture of `ad` isn't loaded yet
    bool forceHide = false, isVisible = false;
};

/// Shows a group of slots only while at least one of them shows an icon.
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
