#pragma once

/// Names of objects that are looked up in the panel's template, at any depth. Background, StatusBar and
/// CloseButtonName are required, the others are optional.
namespace Veltrane::TesterGUI::UIObjectNames {

constexpr auto Background = "background";
constexpr auto StatusBar = "statusBar";
constexpr auto ConsolePosSliderName = "ConsolePosSlider";
constexpr auto ScreenScaleSliderName = "ScreenScaleSlider";
constexpr auto ToolbarPanelName = "ToolbarPanel";
constexpr auto CloseButtonName = "CloseButton";
constexpr auto OutputPanelName = "OutputPanel";
constexpr auto AppHeaderLabel = "appHeader";

}  // namespace Veltrane::TesterGUI::UIObjectNames
