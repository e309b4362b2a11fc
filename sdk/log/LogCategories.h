#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "sdk/log/Log.h"

namespace Veltrane::FilteredLogger {

/// What rules can call the place of a message: "Veltrane", "Veltrane.UI", "Veltrane.UI.UIService" and
/// "Veltrane.UI.UIService.Show" for that method, "GameManager" alone for a class without a namespace. Found
/// once for each function. Any thread.
const std::vector<std::string>& CategoriesOf(const LogSite& site);

/// The same from a function's name as the compiler writes it, with result, parameters and template arguments.
std::vector<std::string> CategoriesOf(std::string_view functionName);

}  // namespace Veltrane::FilteredLogger
