#pragma once

/// What the panel's layout has to hold: names of objects, wherever they are.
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
