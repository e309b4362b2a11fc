#pragma once

#include <string>

#include "platform/core/OrderedMap.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo::WaterfallSource {

/// A path with places to fill: "api/Whitelists/{productId}" and {"{productId}", "7"}.
class Route {
public:
    explicit Route(std::string pattern, OrderedMap<std::string, std::string> parameters = {})
        : Pattern(std::move(pattern)), Parameters(std::move(parameters)) {}

    std::string Pattern;
    OrderedMap<std::string, std::string> Parameters;  ///< keys with their braces

    std::string Build() const;  ///< throws std::out_of_range for a place without a parameter
    std::string ToString() const { return Build(); }
};

}  // namespace Veltrane::CrossPromo::WaterfallSource
