#pragma once

#include "platform/core/Math.h"
#include "sdk/log/Namespaces.h"

/// Looks of the overlay's elements: names of templates in assets/UI/Tester, and colours.
namespace Veltrane::TesterGUI::UIStyles {

constexpr auto toolbarFoldout = "Foldout";
constexpr auto subFoldout = "SubFoldout";
constexpr auto rowName = "RowName";
constexpr auto valueBoxClass = "ValueBox";
constexpr auto confirmButton = "ConfirmButton";
constexpr auto cancelButton = "CancelButton";
constexpr auto smallButton = "SmallButton";  ///< for a button in the title of a foldout
constexpr auto statusBox = "Status";
constexpr auto progressBar = "ProgressBar";
constexpr auto markedLabel = "MarkedLabel";  ///< SetColor() changes its background, not the text
constexpr auto logRow = "LogRow";
constexpr auto logLabel = "LogLabel";
constexpr auto colorSwatch = "ColorToggle";

constexpr float baseBgLuma = 0.14f;  ///< brightness of the panel's grey background, 0 to 1
constexpr Color warningColor{1, 1, 0, 1}, errorColor{1, 0.2f, 0.4f, 1},
    exceptionColor = errorColor, normalColor{1, 1, 1, 1}, dimColor{0.7f, 0.7f, 0.7f, 0.7f};

}  // namespace Veltrane::TesterGUI::UIStyles
