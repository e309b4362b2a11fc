/*
 * Defines the ad units and the list of them from which DescribeType() makes one row each.
 */
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

/// The ways in which a campaign can be shown.
enum class AdUnit : int32_t {
    EmbeddedSquare = 0,
    Banner = 1,
    Interstitial = 2,
    Rewarded = 3,
    MoreGames = 4,
    InteractiveIcon = 5,
};
// Add a new enumerator here too, otherwise DescribeType() gives it no row.
inline constexpr std::array AllAdUnits = {AdUnit::EmbeddedSquare, AdUnit::Banner,    AdUnit::Interstitial,
                                          AdUnit::Rewarded,       AdUnit::MoreGames, AdUnit::InteractiveIcon};
void DescribeType(TypeBuilder<AdUnit>& type);
std::string ToText(AdUnit unit);

}  // namespace Veltrane::CrossPromo
