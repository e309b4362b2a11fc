#pragma once

#include "platform/canvas/Button.h"
#include "platform/canvas/ElementGroup.h"
#include "platform/canvas/Image.h"
#include "sdk/crosspromo/icons/InteractiveIcon.h"

namespace Veltrane::CrossPromo {

/// Icons all over a layout, shown and hidden together. Each image whose object is named "icon" gets one.
class InteractiveIconsUiOverlay : public Component {
public:
    static constexpr float MmInInch = 25.4f;
    static constexpr std::string_view IconClassname = "icon";
    static void Describe(TypeBuilder<InteractiveIconsUiOverlay>& type);

    bool showIconsOnStart = false;
    bool overrideIconSizeInLayout = false;
    float iconSizeInMm = 15;              ///< an edge's length, when it is to override the layout's
    Ref<SceneObject> iconLayoutDocument;  ///< none: this object

    static inline Ref<InteractiveIconsUiOverlay> Instance;  ///< the last one that was created
    static inline Signal<> Init;                            ///< one has read its layout

    void ShowAll();  ///< as soon as there are icons and all are loaded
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
    void Load();
    void ShowLoaded();

    Ref<ElementGroup> root;
    std::vector<Ref<Image>> icons;
    std::vector<std::shared_ptr<InteractiveIcon>> ads;  ///< one for each image, or none
    std::vector<ScopedConnection> clicks;
    ScopedConnection screenChanges;
    bool isAwaited = false;  ///< to be shown once that is possible
};

/// Keeps what lies on its object clear of notches and round corners. For an object right below a canvas.
class SafeArea : public Component {
public:
    void OnEnable() override;
    void OnDisable() override { screenChanges = {}; }

private:
    void Fit();
    ScopedConnection screenChanges;
};

}  // namespace Veltrane::CrossPromo
