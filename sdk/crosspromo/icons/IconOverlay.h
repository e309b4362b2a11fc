#pragma once

#include "platform/canvas/Button.h"
#include "platform/canvas/ElementGroup.h"
#include "platform/canvas/Image.h"
#include "sdk/crosspromo/icons/InteractiveIcon.h"

namespace Veltrane::CrossPromo {

/// Shows promoted games as icons in a layout, all at the same time. Each Image whose object is named "icon"
/// shows one game.
class InteractiveIconsUiOverlay : public Component {
public:
    static constexpr float MmInInch = 25.4f;
    static constexpr std::string_view IconClassname = "icon";
    static void Describe(TypeBuilder<InteractiveIconsUiOverlay>& type);

    bool showIconsOnStart = false;
    bool overrideIconSizeInLayout = false;
    float iconSizeInMm = 15;              ///< edge length; used if overrideIconSizeInLayout is true
    Ref<SceneObject> iconLayoutDocument;  ///< object with the layout; if null, the component's own object

    static inline Ref<InteractiveIconsUiOverlay> Instance;  ///< the overlay that was created last
    static inline Signal<> Init;                            ///< raised when an overlay has read its layout

    /// Shows the icons once all that are available are loaded. Places without an icon get theirs later.
    void ShowAll();
    void HideAll();
    void UnloadAll();
    size_t IconCount() const { return icons.size(); }

    void OnCreate() override { Instance = this; }
    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override { UnloadAll(); }

private:
    void ReadLayout();
    void Resize();
    void FillPlaces();
    void ShowLoaded();

    Ref<ElementGroup> root;
    std::vector<Ref<Image>> icons;
    std::vector<std::shared_ptr<InteractiveIcon>> ads;  ///< in the order of `icons`; may contain null
    std::vector<ScopedConnection> clicks;
    ScopedConnection screenChanges;
    bool isAwaited = false;  ///< ShowAll() was called, but not all places show their icon yet
    bool isChanged = false;  ///< `ads` contains icons that aren't shown yet
    double nextSearch = 0;   ///< unscaled time before which the overlay doesn't look for icons again
};

/// Fits its object into the part of the screen without notches and round corners. The object must be a direct
/// child of a canvas.
class SafeArea : public Component {
public:
    void OnEnable() override;
    void OnDisable() override { screenChanges = {}; }

private:
    void Fit();
    ScopedConnection screenChanges;
};

}  // namespace Veltrane::CrossPromo
