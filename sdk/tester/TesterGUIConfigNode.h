#pragma once

#include <string>
#include <vector>

#include "platform/core/Math.h"
#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"

namespace Veltrane::TesterGUI {

/// A colour in the configuration, with components from 0 to 1.
struct ConfigColor {
    float r = 0, g = 0, b = 0, a = 1;
    operator Color() const { return {r, g, b, a}; }
    static void Describe(TypeBuilder<ConfigColor>& type);
};

/// A colour with components from 0 to 255.
struct Color32 {
    uint8_t r = 0, g = 0, b = 0, a = 255;
    friend bool operator==(const Color32&, const Color32&) = default;
    static void Describe(TypeBuilder<Color32>& type);
};

enum class ScreenCorner : int32_t { TopLeft = 0, BottomLeft = 1, TopRight = 2, BottomRight = 3, None = 4 };
void DescribeType(TypeBuilder<ScreenCorner>& type);

struct GeneralConfiguration {
    bool showOnStartup = false;
    /// If set, the overlay opens neither at the start nor by the gesture, and the console receives no
    /// messages.
    bool disableTesterGUI = false;
    /// Open the overlay at the start if it was open when the program ended.
    bool rememberStateBetweenSessions = true;
    static void Describe(TypeBuilder<GeneralConfiguration>& type);
};

struct LauncherConfiguration {
    /// The gesture that opens the overlay: one stroke of a finger through these corners of the screen. Fewer
    /// than three corners disable it.
    std::vector<ScreenCorner> sequence{ScreenCorner::TopLeft, ScreenCorner::TopRight,
                                       ScreenCorner::BottomRight, ScreenCorner::BottomLeft,
                                       ScreenCorner::TopLeft};
    float cornerSize = 0.2f;  ///< size of a corner's area, as a share of the screen's width and height
    static void Describe(TypeBuilder<LauncherConfiguration>& type);
};

struct DisplayConfiguration {
    float sortingOrder = 100;  ///< sorting order of the canvas; higher is in front
    /// Name of a template with a canvas, whose scaling is copied to the panel's canvas.
    std::string panelSettingsFileName = "TesterGUI_PanelSettings";
    std::string uxmlFileName = "TesterGUI_Layout";  ///< template of the panel
    bool showAutoScrollOnMain = true;
    float backgroundOpacity = 0.7f;
    static void Describe(TypeBuilder<DisplayConfiguration>& type);
};

struct ColorFilterConfiguration {
    std::string filterString = "RazirSelector";
    ConfigColor color{0, 1, 0, 1};
    bool enabled = true;
    static void Describe(TypeBuilder<ColorFilterConfiguration>& type);
};

struct ConsoleConfiguration {
    bool showConsole = true;
    int32_t bufferLength = 3000;      ///< how many messages the console keeps
    int32_t bufferRemoveChunk = 100;  ///< how many old messages are removed at once
    int32_t maxMessageLen = 300;      ///< characters; longer messages are cut off
    std::vector<ColorFilterConfiguration> colorFilters{{"RazirSelector", {0.2f, 0.7f, 0.2f, 1}, false},
                                                       {"Advertisements", {0.6f, 0.4f, 0.8f, 1}, false},
                                                       {"Veltrane", {0.8f, 0.2f, 0.7f, 1}, false},
                                                       {"CrossPromotion", {0.6f, 0.4f, 0.4f, 1}, false},
                                                       {"the", {0.6f, 0.7f, 0.4f, 1}, false}};
    std::vector<std::string> predefinedFilters{"RazirSelector", "Advertisements", "CrossPromotion",
                                               "Veltrane", "error"};
    static void Describe(TypeBuilder<ConsoleConfiguration>& type);
};

/// A rectangle in shares of the screen.
struct NormalizedRect {
    float x = 0, y = 0, width = 0, height = 0;
    static void Describe(TypeBuilder<NormalizedRect>& type);
};

struct FPSCounterSettings {
    bool captureInTheBackground = true;  ///< measure from the start, not only after the overlay was opened
    int32_t sampleCount = 240;           ///< frames in the graph
    int32_t textureHeight = 40;          ///< pixels
    Color32 plotColor{0, 255, 0, 255};
    Color32 guidesColor{51, 178, 178, 128};
    Color32 bgColor{31, 102, 77, 153};
    Color32 bgColorAlt{102, 128, 128, 153};
    Color32 markerColor{229, 51, 51, 255};
    NormalizedRect initialRectNormalized{0.01f, 0.01f, 0.98f, 0.2f};
    int32_t fontSize = 20;
    float opacity = 0.6f;
    float textureRefreshInterval = 0.1f;  ///< seconds between two redraws of the graph
    static void Describe(TypeBuilder<FPSCounterSettings>& type);
};

struct FoldoutVisibilityPreference {
    std::string foldoutType;
    std::string foldoutName;  ///< the short name of the section's class
    bool enabled = false;
    bool enabledByDefault = false;
    static void Describe(TypeBuilder<FoldoutVisibilityPreference>& type);
};

/// Which sections the overlay contains.
struct FoldoutVisibility {
    std::vector<FoldoutVisibilityPreference> foldoutStatus;

    bool ShouldDisplayFoldout(const Type& section) const;
    /// Whether a section is shown that isn't in foldoutStatus, see DefaultVisibilityAttribute.
    static bool GetDefaultEnabledStatus(const Type& section);
    static void Describe(TypeBuilder<FoldoutVisibility>& type);
};

/// The settings of the tester overlay. Like all configuration, they are shipped with the game and can be
/// changed remotely.
class TesterGUIConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "TesterGUIConfigNode";
    /// Storage key. The value is 1 if the overlay was open when the program ended, otherwise 0.
    static constexpr auto VisibilityPrefsKey = "TesterGUIVisibilityKey";
    std::string_view Key() const override { return ConfigKey; }

    /// The current settings, or the defaults while there is no configuration service.
    static std::shared_ptr<TesterGUIConfigNode> Current();
    bool ShouldShowOnStart() const;

    GeneralConfiguration generalConfiguration;
    LauncherConfiguration launcherConfiguration;
    DisplayConfiguration displayConfiguration;
    ConsoleConfiguration console;
    FPSCounterSettings fpsCounterSettings;
    FoldoutVisibility enabledStatusConfiguration;

    static void Describe(TypeBuilder<TesterGUIConfigNode>& type);
};

}  // namespace Veltrane::TesterGUI
