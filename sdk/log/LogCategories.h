#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "sdk/log/Log.h"

namespace Veltrane::FilteredLogger {

/// Returns the categories of messages from this place in the code. For the method
/// Veltrane::UI::UIService::Show() they are "Veltrane", "Veltrane.UI", "Veltrane.UI.UIService" and
/// "Veltrane.UI.UIService.Show". For a class without a namespace, it is only the class's name. The result is
/// kept for each function. Thread-safe.
const std::vector<std::string>& CategoriesOf(const LogSite& site);

/// Returns the categories for a function's name as the compiler writes it, with return type, parameters and
/// template arguments.
std::vector<std::string> CategoriesOf(std::string_view functionName);

}  // namespace Veltrane::FilteredLogger
