#include "sdk/ui/UIConfigNode.h"

#include <algorithm>

namespace Veltrane::UI {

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
    type.Field("name", &CanvasConfiguration::name)
        .Field("referenceResolutionWidth", &CanvasConfiguration::referenceResolutionWidth)
        .Field("referenceResolutionHeight", &CanvasConfiguration::referenceResolutionHeight)
        .Field("renderMode", &CanvasConfiguration::renderMode)
        .Field("screenMatchMode", &CanvasConfiguration::screenMatchMode)
        .Field("matchWidthOrHeight", &CanvasConfiguration::matchWidthOrHeight)
        .Field("referencePixelsPerUnit", &CanvasConfiguration::referencePixelsPerUnit)
        .Field("graphicRaycaster", &CanvasConfiguration::graphicRaycaster)
        .Field("planeDistance", &CanvasConfiguration::planeDistance)
        .Field("ignoreSafeArea", &CanvasConfiguration::ignoreSafeArea);
}

void PredefinedWindowConfiguration::Describe(TypeBuilder<PredefinedWindowConfiguration>& type) {
    type.Field("windowTemplatePath", &PredefinedWindowConfiguration::windowTemplatePath);
}

void PredefinedWindowsConfiguration::Describe(TypeBuilder<PredefinedWindowsConfiguration>& type) {
    type.Field("messageDialogTemplatePath", &PredefinedWindowsConfiguration::messageDialogTemplatePath)
        .Field("loadingWindow", &PredefinedWindowsConfiguration::loadingWindow)
        .Field("activityWindow", &PredefinedWindowsConfiguration::activityWindow)
        .Field("preloadedWindowsTemplatesPaths",
               &PredefinedWindowsConfiguration::preloadedWindowsTemplatesPaths);
}

void UIConfigNode::Describe(TypeBuilder<UIConfigNode>& type) {
    type.Field("alternativeCanvases", &UIConfigNode::alternativeCanvases)
        .Field("version", &UIConfigNode::version)
        .Field("cameraDepth", &UIConfigNode::cameraDepth)
        .Field("predefinedWindowsConfiguration", &UIConfigNode::predefinedWindowsConfiguration)
        .Field("disableInactiveCanvas", &UIConfigNode::disableInactiveCanvas)
        .Field("enableBack", &UIConfigNode::enableBack)
        .Field("enableBackWithSystemButton", &UIConfigNode::enableBackWithSystemButton)
        .Field("enableCameraMsaa", &UIConfigNode::enableCameraMsaa)
        .Field("instantiateAtPosition", &UIConfigNode::instantiateAtPosition)
        .Field("lookForNewWindowsEvent", &UIConfigNode::lookForNewWindowsEvent)
        .Field("mainCanvas", &UIConfigNode::mainCanvas)
        .Field("orderInLayerRelativeDistance", &UIConfigNode::orderInLayerRelativeDistance)
        .Field("resetWindowPositionAtInit", &UIConfigNode::resetWindowPositionAtInit)
        .Field("safeAreaHorizontalBottomOffset", &UIConfigNode::safeAreaHorizontalBottomOffset)
        .Field("safeAreaHorizontalBottomOffsetDevices", &UIConfigNode::safeAreaHorizontalBottomOffsetDevices)
        .Field("safeAreaMode", &UIConfigNode::safeAreaMode)
        .Field("maximumCanvasSafeAreaOffset", &UIConfigNode::maximumCanvasSafeAreaOffset)
        .Field("safeAreaProportions", &UIConfigNode::safeAreaProportions)
        .Field("matchShorterDimensionForSafeArea", &UIConfigNode::matchShorterDimensionForSafeArea)
        .Field("safeAreaTriggerThreshold", &UIConfigNode::safeAreaTriggerThreshold)
        .Field("inputSystemBackKeyCode", &UIConfigNode::inputSystemBackKeyCode)
        .Field("uiLayer", &UIConfigNode::uiLayer)
        .Field("useCanvasHierarchy", &UIConfigNode::useCanvasHierarchy);
}

bool UIConfigNode::Validate() {
    if (mainCanvas.name == "main") return false;
    mainCanvas.name = "main";
    return true;
}

bool UIConfigNode::UpgradeVersion() {
    if (version >= 2) return false;
    version = 2;
    auto& windows = predefinedWindowsConfiguration;
    auto& paths = windows.preloadedWindowsTemplatesPaths;
    for (auto path : {&windows.activityWindow.windowTemplatePath, &windows.loadingWindow.windowTemplatePath,
                      &windows.messageDialogTemplatePath}) {
        auto isListed = std::find(paths.begin(), paths.end(), *path) != paths.end();
        if (!path->empty() && !isListed) paths.push_back(*path);
        path->clear();
    }
    return true;
}

CanvasConfiguration* UIConfigNode::FindAlternativeCanvas(std::string_view name) {
    auto found = std::find_if(alternativeCanvases.begin(), alternativeCanvases.end(),
                              [&](auto& canvas) { return canvas.name == name; });
    return found == alternativeCanvases.end() ? nullptr : &*found;
}

}  // namespace Veltrane::UI
