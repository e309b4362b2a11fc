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

/// The settings of one canvas.
class CanvasConfiguration {
public:
    CanvasConfiguration() = default;
    explicit CanvasConfiguration(std::string name) : name(std::move(name)) {}
    static void Describe(TypeBuilder<CanvasConfiguration>& type);

    std::string name;
    float referenceResolutionWidth = 1920;  ///< size for which windows are designed, in canvas units
    float referenceResolutionHeight = 1080;
    CanvasRenderMode renderMode = CanvasRenderMode::ScreenWithCamera;
    ScreenMatchMode screenMatchMode = ScreenMatchMode::MatchWidthOrHeight;
    /// For MatchWidthOrHeight. 0: the canvas has the reference width, 1: it has the reference height.
    float matchWidthOrHeight = 1;
    float referencePixelsPerUnit = 100;
    bool graphicRaycaster = true;  ///< whether windows on this canvas take touches
    int planeDistance = 0;
    bool ignoreSafeArea = false;
};

enum class SafeAreaMode : int32_t { CanvasConfiguration = 0, ScreenSafeArea = 1, Disabled = 2, Hybrid = 3 };
void DescribeType(platform::TypeBuilder<SafeAreaMode>& type);
/// The event after which the scenes are searched for windows. Without a StateService, they are searched after
/// each scene load instead.
enum class StateEvent : int32_t { StateChange = 0, SceneLoad = 1, StateLoad = 2 };
void DescribeType(platform::TypeBuilder<StateEvent>& type);

/// The template of one predefined window, in configurations of version 1. UpgradeVersion() moves the path to
/// `preloadedWindowsTemplatesPaths`.
class PredefinedWindowConfiguration {
public:
    static void Describe(TypeBuilder<PredefinedWindowConfiguration>& type);
    std::string windowTemplatePath;
    std::string windowType;  ///< not used any more
};

class PredefinedWindowsConfiguration {
public:
    static void Describe(TypeBuilder<PredefinedWindowsConfiguration>& type);
    std::string messageDialogTemplatePath;
    int messageDialogPoolSize = 0;  ///< not used any more
    PredefinedWindowConfiguration loadingWindow;
    PredefinedWindowConfiguration activityWindow;
    /// The templates of the windows that are loaded when the window manager starts, in this order.
    std::vector<std::string> preloadedWindowsTemplatesPaths{"UI/PredefinedWindows/ActivityWindow",
                                                            "UI/PredefinedWindows/LoadingWindow",
                                                            "UI/PredefinedWindows/MessageDialog"};
};

/// The window manager's settings.
class UIConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "UI";
    static void Describe(TypeBuilder<UIConfigNode>& type);
    std::string_view Key() const override { return ConfigKey; }

    // Both functions return true if they changed something
    bool UpgradeVersion();  ///< converts the fields of an older version
    bool Validate();        ///< corrects the name and the size of the main canvas

    std::vector<CanvasConfiguration> alternativeCanvases;
    int version = 1;
    int cameraDepth = 10;  ///< not used
    PredefinedWindowsConfiguration predefinedWindowsConfiguration;
    bool disableInactiveCanvas = false;
    bool enableBack = true;                  ///< whether the back key of a computer's keyboard works
    bool enableBackWithSystemButton = true;  ///< whether the back button of a phone works
    bool enableCameraMsaa = false;           ///< not used
    Vector3 instantiateAtPosition;
    StateEvent lookForNewWindowsEvent = StateEvent::StateChange;
    CanvasConfiguration mainCanvas{"main"};
    int orderInLayerRelativeDistance = 10;  ///< difference in sorting order between neighbouring canvases
    bool resetWindowPositionAtInit = true;
    /// Lower inset of landscape windows, in canvas units. Only used on the devices in the next field.
    float safeAreaHorizontalBottomOffset = 134;
    std::vector<std::string> safeAreaHorizontalBottomOffsetDevices{"iPhone10,3", "iPhone10,6", "iPhone11,2",
                                                                   "iPhone11,4", "iPhone11,6", "iPhone11,8"};
    SafeAreaMode safeAreaMode = SafeAreaMode::CanvasConfiguration;
    int maximumCanvasSafeAreaOffset = 0;  ///< largest inset, in canvas units; below 1: no limit
    /// If the screen is longer than the design: the share of the extra length that becomes the left or upper
    /// inset. The rest becomes the inset on the opposite side.
    float safeAreaProportions = 0.5f;
    bool matchShorterDimensionForSafeArea = false;
    /// Least difference between the aspect ratios of the design and the screen that leads to insets.
    float safeAreaTriggerThreshold = 0.001f;
    int inputSystemBackKeyCode = 60;                   ///< Escape; see UIService::BackKey() for the numbers
    int standaloneBackKeyCode = 27;                    ///< not used
    bool forceHorizontalBottomOffsetInEditor = false;  ///< not used
    bool alwaysUseCanvasConfigurationModeInEditor = false;  ///< not used
    int uiLayer = 5;
    /// If true, windows can use the alternative canvases (CanvasHierarchy). If false, all windows are on the
    /// main canvas (TransformHierarchy).
    bool useCanvasHierarchy = false;

    CanvasConfiguration* FindAlternativeCanvas(std::string_view name);
};

}  // namespace Veltrane::UI
