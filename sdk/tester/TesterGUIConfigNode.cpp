/*
 * Describes the overlay's settings to the type system and makes the decisions that depend on
 * several of them. The Describe functions list the fields of each struct, and the registration at
 * the end enters the types under their full names. Other tester classes get the settings through
 * Current() at the point where they need them. ShouldShowOnStart and ShouldDisplayFoldout then
 * turn the plain values into a yes or no.
 */
#include "sdk/tester/TesterGUIConfigNode.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"
#include "platform/storage/Storage.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/core/TesterContract.h"

namespace Veltrane::TesterGUI {

// A free function, since an enum can't hold a static Describe as the structs do. A new enumerator
// needs its own row here to be known by name.
void DescribeType(TypeBuilder<ScreenCorner>& type) {
    type.Row("TopLeft", ScreenCorner::TopLeft)
        .Row("BottomLeft", ScreenCorner::BottomLeft)
        .Row("TopRight", ScreenCorner::TopRight)
        .Row("BottomRight", ScreenCorner::BottomRight)
        .Row("None", ScreenCorner::None);
}

// The type system knows just the fields listed in such a function, so a new member of a struct has
// to be added here as well.
void ConfigColor::Describe(TypeBuilder<ConfigColor>& type) {
    type.Field<&ConfigColor::r>().Field<&ConfigColor::g>().Field<&ConfigColor::b>().Field<&ConfigColor::a>();
}

void Color32::Describe(TypeBuilder<Color32>& type) {
    type.Field<&Color32::r>().Field<&Color32::g>().Field<&Color32::b>().Field<&Color32::a>();
}

void GeneralConfiguration::Describe(TypeBuilder<GeneralConfiguration>& type) {
    type.Field<&GeneralConfiguration::showOnStartup>()
        .Field<&GeneralConfiguration::disableTesterGUI>()
        .Field<&GeneralConfiguration::rememberStateBetweenSessions>();
}

void LauncherConfiguration::Describe(TypeBuilder<LauncherConfiguration>& type) {
    type.Field<&LauncherConfiguration::sequence>().Field<&LauncherConfiguration::cornerSize>();
}

void DisplayConfiguration::Describe(TypeBuilder<DisplayConfiguration>& type) {
    type.Field<&DisplayConfiguration::sortingOrder>()
        .Field<&DisplayConfiguration::panelSettingsFileName>()
        .Field<&DisplayConfiguration::uxmlFileName>()
        .Field<&DisplayConfiguration::showAutoScrollOnMain>()
        .Field<&DisplayConfiguration::backgroundOpacity>();
}

void ColorFilterConfiguration::Describe(TypeBuilder<ColorFilterConfiguration>& type) {
    type.Field<&ColorFilterConfiguration::filterString>()
        .Field<&ColorFilterConfiguration::color>()
        .Field<&ColorFilterConfiguration::enabled>();
}

void ConsoleConfiguration::Describe(TypeBuilder<ConsoleConfiguration>& type) {
    type.Field<&ConsoleConfiguration::showConsole>()
        .Field<&ConsoleConfiguration::bufferLength>()
        .Field<&ConsoleConfiguration::bufferRemoveChunk>()
        .Field<&ConsoleConfiguration::maxMessageLen>()
        .Field<&ConsoleConfiguration::colorFilters>()
        .Field<&ConsoleConfiguration::predefinedFilters>();
}

void NormalizedRect::Describe(TypeBuilder<NormalizedRect>& type) {
    type.Field<&NormalizedRect::x>()
        .Field<&NormalizedRect::y>()
        .Field<&NormalizedRect::width>()
        .Field<&NormalizedRect::height>();
}

void FPSCounterSettings::Describe(TypeBuilder<FPSCounterSettings>& type) {
    type.Field<&FPSCounterSettings::captureInTheBackground>()
        .Field<&FPSCounterSettings::sampleCount>()
        .Field<&FPSCounterSettings::textureHeight>()
        .Field<&FPSCounterSettings::plotColor>()
        .Field<&FPSCounterSettings::guidesColor>()
        .Field<&FPSCounterSettings::bgColor>()
        .Field<&FPSCounterSettings::bgColorAlt>()
        .Field<&FPSCounterSettings::markerColor>()
        .Field<&FPSCounterSettings::initialRectNormalized>()
        .Field<&FPSCounterSettings::fontSize>()
        .Field<&FPSCounterSettings::opacity>()
        .Field<&FPSCounterSettings::textureRefreshInterval>();
}

void FoldoutVisibilityPreference::Describe(TypeBuilder<FoldoutVisibilityPreference>& type) {
    type.Field<&FoldoutVisibilityPreference::foldoutType>()
        .Field<&FoldoutVisibilityPreference::foldoutName>()
        .Field<&FoldoutVisibilityPreference::enabled>()
        .Field<&FoldoutVisibilityPreference::enabledByDefault>();
}

void FoldoutVisibility::Describe(TypeBuilder<FoldoutVisibility>& type) {
    type.Field<&FoldoutVisibility::foldoutStatus>();
}

// Lists the groups of settings only. The two keys are constants of the class and not part of the
// data.
void TesterGUIConfigNode::Describe(TypeBuilder<TesterGUIConfigNode>& type) {
    type.Field<&TesterGUIConfigNode::generalConfiguration>()
        .Field<&TesterGUIConfigNode::launcherConfiguration>()
        .Field<&TesterGUIConfigNode::displayConfiguration>()
        .Field<&TesterGUIConfigNode::console>()
        .Field<&TesterGUIConfigNode::fpsCounterSettings>()
        .Field<&TesterGUIConfigNode::enabledStatusConfiguration>();
}

// An entry for the section decides, even against the section's own default. The entry's
// enabledByDefault isn't read here.
bool FoldoutVisibility::ShouldDisplayFoldout(const Type& section) const {
    // Searches by the short class name. If a name occurs twice, the first entry counts.
    auto told = std::ranges::find(foldoutStatus, section.Name(), &FoldoutVisibilityPreference::foldoutName);
    return told != foldoutStatus.end() ? told->enabled : GetDefaultEnabledStatus(section);
}

// A section without the attribute is shown, so a class needs it only to be hidden by default.
bool FoldoutVisibility::GetDefaultEnabledStatus(const Type& section) {
    auto marker = section.FindInherited<DefaultVisibilityAttribute>();
    return !marker || marker->enabledByDefault;
}

std::shared_ptr<TesterGUIConfigNode> TesterGUIConfigNode::Current() {
    // Each call makes a new node here, so a change to one isn't seen by the next caller.
    if (!Core::Config) return std::make_shared<TesterGUIConfigNode>();
    return Core::Config->GetConfigNode<TesterGUIConfigNode>();
}

// disableTesterGUI outranks the other two settings. With the defaults, showOnStartup false and
// rememberStateBetweenSessions true, the stored state alone decides.
bool TesterGUIConfigNode::ShouldShowOnStart() const {
    if (generalConfiguration.disableTesterGUI) return false;
    // TesterGUIService writes 1 when the panel is attached, and 0 when it is hidden with the wish
    // to save that. Hiding at shutdown leaves the value alone, so an overlay that was open to the
    // end is still stored as 1.
    auto wasOpen = platform::Storage::Current().GetInt(VisibilityPrefsKey) == 1;
    return generalConfiguration.showOnStartup ||
           (wasOpen && generalConfiguration.rememberStateBetweenSessions);
}

// The names are plain strings and don't follow when a class is renamed. Each type stands after the
// types of its own fields, down to the node that contains the groups.
void RegisterTesterGUIConfigNode(TypeRegistry& types) {
    types.Add<ScreenCorner>("Veltrane.TesterGUI.ScreenCorner");
    types.Add<ConfigColor>("Veltrane.TesterGUI.ConfigColor");
    types.Add<Color32>("Veltrane.TesterGUI.Color32");
    types.Add<GeneralConfiguration>("Veltrane.TesterGUI.GeneralConfiguration");
    types.Add<LauncherConfiguration>("Veltrane.TesterGUI.LauncherConfiguration");
    types.Add<DisplayConfiguration>("Veltrane.TesterGUI.DisplayConfiguration");
    types.Add<ColorFilterConfiguration>("Veltrane.TesterGUI.ColorFilterConfiguration");
    types.Add<ConsoleConfiguration>("Veltrane.TesterGUI.ConsoleConfiguration");
    types.Add<NormalizedRect>("Veltrane.TesterGUI.NormalizedRect");
    types.Add<FPSCounterSettings>("Veltrane.TesterGUI.FPSCounterSettings");
    types.Add<FoldoutVisibilityPreference>("Veltrane.TesterGUI.FoldoutVisibilityPreference");
    types.Add<FoldoutVisibility>("Veltrane.TesterGUI.FoldoutVisibility");
    types.Add<TesterGUIConfigNode>("Veltrane.TesterGUI.TesterGUIConfigNode");
}

}  // namespace Veltrane::TesterGUI
