#pragma once

#include <string>

#include "platform/core/OrderedMap.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo::WaterfallSource {

/// A path with placeholders. For example, "api/Whitelists/{productId}" with the parameter {"{productId}",
/// "7"} gives "api/Whitelists/7".
class Route {
public:
    explicit Route(std::string pattern, OrderedMap<std::string, std::string> parameters = {})
        : Pattern(std::move(pattern)), Parameters(std::move(parameters)) {}

    std::string Pattern;
    OrderedMap<std::string, std::string> Parameters;  ///< the keys include the braces

    std::string Build() const;  ///< throws std::out_of_range if a parameter is missing
    std::string ToString() const { return Build(); }
};

}  // namespace Veltrane::CrossPromo::WaterfallSource
