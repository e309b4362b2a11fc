/*
 * Describes the UI settings and their enums to the type registry, and repairs or converts a
 * UIConfigNode in place. The Describe functions list members and enumerators by hand, so an
 * addition to the header needs a matching entry here. Validate() and UpgradeVersion() touch
 * different fields, the main canvas and the predefined windows with the version, so neither
 * depends on the other having run first.
 */
#include "sdk/ui/UIConfigNode.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"

namespace Veltrane::UI {

// Each row pairs a text with its enumerator. The text is a separate literal, so renaming the
// enumerator leaves it unchanged.
void DescribeType(TypeBuilder<CanvasRenderMode>& type) {
    type.Row("ScreenOverlay", CanvasRenderMode::ScreenOverlay)
        .Row("ScreenWithCamera", CanvasRenderMode::ScreenWithCamera)
        .Row("InWorld", CanvasRenderMode::InWorld);
}
void DescribeType(TypeBuilder<ScreenMatchMode>& type) {
    type.Row("MatchWidthOrHeight", ScreenMatchMode::MatchWidthOrHeight)
        .Row("Expand", ScreenMatchMode::Expand)
        .Row("Shrink", ScreenMatchMode::Shrink);
}
void DescribeType(TypeBuilder<SafeAreaMode>& type) {
    type.Row("CanvasConfiguration", SafeAreaMode::CanvasConfiguration)
        .Row("ScreenSafeArea", SafeAreaMode::ScreenSafeArea)
        .Row("Disabled", SafeAreaMode::Disabled)
        .Row("Hybrid", SafeAreaMode::Hybrid);
}
void DescribeType(TypeBuilder<StateEvent>& type) {
    type.Row("StateChange", StateEvent::StateChange)
        .Row("SceneLoad", StateEvent::SceneLoad)
        .Row("StateLoad", StateEvent::StateLoad);
}

void CanvasConfiguration::Describe(TypeBuilder<CanvasConfiguration>& type) {
    type.Field<&CanvasConfiguration::name>()
        .Field<&CanvasConfiguration::referenceResolutionWidth>()
        .Field<&CanvasConfiguration::referenceResolutionHeight>()
        .Field<&CanvasConfiguration::renderMode>()
        .Field<&CanvasConfiguration::screenMatchMode>()
        .Field<&CanvasConfiguration::matchWidthOrHeight>()
        .Field<&CanvasConfiguration::referencePixelsPerUnit>()
        .Field<&CanvasConfiguration::graphicRaycaster>()
        .Field<&CanvasConfiguration::planeDistance>()
        .Field<&CanvasConfiguration::ignoreSafeArea>();
}

void PredefinedWindowConfiguration::Describe(TypeBuilder<PredefinedWindowConfiguration>& type) {
    type.Field<&PredefinedWindowConfiguration::windowTemplatePath>()
        .Field<&PredefinedWindowConfiguration::windowType>();
}

// The single template paths stay listed beside the newer path list because UpgradeVersion() reads
// them.
void PredefinedWindowsConfiguration::Describe(TypeBuilder<PredefinedWindowsConfiguration>& type) {
    type.Field<&PredefinedWindowsConfiguration::messageDialogTemplatePath>()
        .Field<&PredefinedWindowsConfiguration::messageDialogPoolSize>()
        .Field<&PredefinedWindowsConfiguration::loadingWindow>()
        .Field<&PredefinedWindowsConfiguration::activityWindow>()
        .Field<&PredefinedWindowsConfiguration::preloadedWindowsTemplatesPaths>();
}

void UIConfigNode::Describe(TypeBuilder<UIConfigNode>& type) {
    type.Field<&UIConfigNode::alternativeCanvases>()
        .Field<&UIConfigNode::version>()
        .Field<&UIConfigNode::cameraDepth>()
        .Field<&UIConfigNode::predefinedWindowsConfiguration>()
        .Field<&UIConfigNode::disableInactiveCanvas>()
        .Field<&UIConfigNode::enableBack>()
        .Field<&UIConfigNode::enableBackWithSystemButton>()
        .Field<&UIConfigNode::enableCameraMsaa>()
        .Field<&UIConfigNode::instantiateAtPosition>()
        .Field<&UIConfigNode::lookForNewWindowsEvent>()
        .Field<&UIConfigNode::mainCanvas>()
        .Field<&UIConfigNode::orderInLayerRelativeDistance>()
        .Field<&UIConfigNode::resetWindowPositionAtInit>()
        .Field<&UIConfigNode::safeAreaHorizontalBottomOffset>()
        .Field<&UIConfigNode::safeAreaHorizontalBottomOffsetDevices>()
        .Field<&UIConfigNode::safeAreaMode>()
        .Field<&UIConfigNode::maximumCanvasSafeAreaOffset>()
        .Field<&UIConfigNode::safeAreaProportions>()
        .Field<&UIConfigNode::matchShorterDimensionForSafeArea>()
        .Field<&UIConfigNode::safeAreaTriggerThreshold>()
        .Field<&UIConfigNode::inputSystemBackKeyCode>()
        .Field<&UIConfigNode::standaloneBackKeyCode>()
        .Field<&UIConfigNode::forceHorizontalBottomOffsetInEditor>()
        .Field<&UIConfigNode::alwaysUseCanvasConfigurationModeInEditor>()
        .Field<&UIConfigNode::uiLayer>()
        .Field<&UIConfigNode::useCanvasHierarchy>();
}

bool UIConfigNode::Validate() {
    auto isChanged = false;
    // Sets the value and the flag together, so no correction can be missing from the result.
    auto mend = [&](auto& value, const auto& to) {
        value = to;
        isChanged = true;
    };
    // A fresh object supplies the replacements, so they follow the defaults in the class: 1920 by
    // 1080.
    const CanvasConfiguration usual("main");
    if (mainCanvas.name != usual.name) mend(mainCanvas.name, usual.name);
    // On a canvas without a size, no window would be visible.
    auto &width = mainCanvas.referenceResolutionWidth, &height = mainCanvas.referenceResolutionHeight;
    // The negated comparison also catches NaN, which `width < 1` would let through. Each side is
    // mended alone: 0 by 1600 becomes 1920 by 1600.
    if (!(width >= 1)) mend(width, usual.referenceResolutionWidth);
    if (!(height >= 1)) mend(height, usual.referenceResolutionHeight);
    return isChanged;
}

bool UIConfigNode::UpgradeVersion() {
    // Makes a second call harmless. A node that still has the default version 1 is converted.
    if (version >= 2) return false;
    version = 2;
    auto& windows = predefinedWindowsConfiguration;
    auto& paths = windows.preloadedWindowsTemplatesPaths;
    // Paths are appended in this order, which is also their loading order. The loop goes over
    // pointers so that clear() empties the members themselves and not copies.
    for (auto path : {&windows.activityWindow.windowTemplatePath, &windows.loadingWindow.windowTemplatePath,
                      &windows.messageDialogTemplatePath}) {
        // The list is searched again for each path, so one that is already there, or that two
        // windows share, is not added twice. With a list of A and B and old paths B, C and C, the
        // result is A, B, C.
        auto isListed = std::find(paths.begin(), paths.end(), *path) != paths.end();
        if (!path->empty() && !isListed) paths.push_back(*path);
        // Comes after push_back(), which has copied the text by then.
        path->clear();
    }
    // True even if no path moved, since the version has changed.
    return true;
}

// The name must match exactly, and the first of several equal names wins. The main canvas is not
// searched.
CanvasConfiguration* UIConfigNode::FindAlternativeCanvas(std::string_view name) {
    auto found = std::find_if(alternativeCanvases.begin(), alternativeCanvases.end(),
                              [&](auto& canvas) { return canvas.name == name; });
    // Points into the vector, so adding or removing alternative canvases can invalidate it.
    return found == alternativeCanvases.end() ? nullptr : &*found;
}

// The registered names are literals that differ from the C++ namespaces, so moving or renaming a
// class does not change them.
void RegisterUIConfigNode(TypeRegistry& types) {
    types.Add<CanvasConfiguration>("Veltrane.UI.Configuration.CanvasConfiguration");
    types.Add<PredefinedWindowConfiguration>(
        "Veltrane.UI.PredefinedWindows.Configuration.PredefinedWindowConfiguration");
    types.Add<PredefinedWindowsConfiguration>(
        "Veltrane.UI.PredefinedWindows.Configuration.PredefinedWindowsConfiguration");
    types.Add<UIConfigNode>("Veltrane.UI.Configuration.UIConfigNode");
}

}  // namespace Veltrane::UI
