#pragma once

#include <string>
#include <vector>

#include "platform/core/Math.h"
#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"

namespace Veltrane::UI {

enum class CanvasRenderMode : int32_t { ScreenOverlay = 0, ScreenWithCamera = 1, InWorld = 2 };
void DescribeType(platform::TypeBuilder<CanvasRenderMode>& type);
enum class ScreenMatchMode : int32_t { MatchWidthOrHeight = 0, Expand = 1, Shrink = 2 };
void DescribeType(platform::TypeBuilder<ScreenMatchMode>& type);

/// How one canvas is set up.
class CanvasConfiguration {
public:
    CanvasConfiguration() = default;
    explicit CanvasConfiguration(std::string name) : name(std::move(name)) {}
    static void Describe(TypeBuilder<CanvasConfiguration>& type);

    std::string name;
    float referenceResolutionWidth = 1920;  ///< the design's size, in canvas units
    float referenceResolutionHeight = 1080;
    CanvasRenderMode renderMode = CanvasRenderMode::ScreenWithCamera;
    ScreenMatchMode screenMatchMode = ScreenMatchMode::MatchWidthOrHeight;
    float matchWidthOrHeight = 1;  ///< 0 fits the width, 1 the height
    float referencePixelsPerUnit = 100;
    bool graphicRaycaster = true;  ///< takes pointer input
    int planeDistance = 0;
    bool ignoreSafeArea = false;
};

enum class SafeAreaMode : int32_t { CanvasConfiguration = 0, ScreenSafeArea = 1, Disabled = 2, Hybrid = 3 };
void DescribeType(platform::TypeBuilder<SafeAreaMode>& type);
/// When scenes are searched for windows, with a state service.
enum class StateEvent : int32_t { StateChange = 0, SceneLoad = 1, StateLoad = 2 };
void DescribeType(platform::TypeBuilder<StateEvent>& type);

/// Where the template of a predefined window was named before there was a list of them.
class PredefinedWindowConfiguration {
public:
    static void Describe(TypeBuilder<PredefinedWindowConfiguration>& type);
    std::string windowTemplatePath;
    std::string windowType;  ///< nothing reads it any more
};

class PredefinedWindowsConfiguration {
public:
    static void Describe(TypeBuilder<PredefinedWindowsConfiguration>& type);
    std::string messageDialogTemplatePath;
    int messageDialogPoolSize = 0;  ///< nothing reads it any more
    PredefinedWindowConfiguration loadingWindow;
    PredefinedWindowConfiguration activityWindow;
    std::vector<std::string> preloadedWindowsTemplatesPaths{
        ///< loaded when the window manager starts, in order
        "UI/PredefinedWindows/ActivityWindow", "UI/PredefinedWindows/LoadingWindow",
        "UI/PredefinedWindows/MessageDialog"};
};

/// The window manager's settings.
class UIConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "UI";
    static void Describe(TypeBuilder<UIConfigNode>& type);
    std::string_view Key() const override { return ConfigKey; }

    // Both tell whether they changed something
    bool UpgradeVersion();  ///< from an older format
    bool Validate();        ///< the main canvas is always called "main"

    std::vector<CanvasConfiguration> alternativeCanvases;
    int version = 1;
    int cameraDepth = 10;
    PredefinedWindowsConfiguration predefinedWindowsConfiguration;
    bool disableInactiveCanvas = false;
    bool enableBack = true;                  ///< the back key, but on phones:
    bool enableBackWithSystemButton = true;  ///< there this one decides
    bool enableCameraMsaa = false;
    Vector3 instantiateAtPosition;
    StateEvent lookForNewWindowsEvent = StateEvent::StateChange;
    CanvasConfiguration mainCanvas{"main"};
    int orderInLayerRelativeDistance = 10;  ///< between the sorting orders of canvases
    bool resetWindowPositionAtInit = true;
    float safeAreaHorizontalBottomOffset = 134;  ///< canvas units, for the devices below
    std::vector<std::string> safeAreaHorizontalBottomOffsetDevices{"iPhone10,3", "iPhone10,6", "iPhone11,2",
                                                                   "iPhone11,4", "iPhone11,6", "iPhone11,8"};
    SafeAreaMode safeAreaMode = SafeAreaMode::CanvasConfiguration;
    int maximumCanvasSafeAreaOffset = 0;  ///< below 1: no limit
    float safeAreaProportions = 0.5f;     ///< the share of the extra space that goes to the top or the left
    bool matchShorterDimensionForSafeArea = false;
    float safeAreaTriggerThreshold = 0.001f;
    int inputSystemBackKeyCode = 60;  ///< Escape
    // Nothing reads these here: they are for the editor, and for the input of older versions
    int standaloneBackKeyCode = 27;
    bool forceHorizontalBottomOffsetInEditor = false;
    bool alwaysUseCanvasConfigurationModeInEditor = false;
    int uiLayer = 5;
    bool useCanvasHierarchy = false;

    CanvasConfiguration* FindAlternativeCanvas(std::string_view name);
};

}  // namespace Veltrane::UI
