#pragma once

namespace Veltrane::TesterGUI {

constexpr auto ProductName = "Veltrane", CompanyName = "Veltrane";

}  // namespace Veltrane::TesterGUI
