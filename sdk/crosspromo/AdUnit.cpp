/*
 * Turns ad units into text, and builds the rows of the type description from that same text, so
 * both always use one set of names.
 */
#include "sdk/crosspromo/AdUnit.h"

namespace Veltrane::CrossPromo {

void DescribeType(TypeBuilder<AdUnit>& type) {
    for (auto unit : AllAdUnits) type.Row(ToText(unit), unit);
}

std::string ToText(AdUnit unit) {
    switch (unit) {
        case AdUnit::EmbeddedSquare:
            return "EmbeddedSquare";
        case AdUnit::Banner:
            return "Banner";
        case AdUnit::Interstitial:
            return "Interstitial";
        case AdUnit::Rewarded:
            return "Rewarded";
        case AdUnit::MoreGames:
            return "MoreGames";
        case AdUnit::InteractiveIcon:
            return "InteractiveIcon";
    }
    // Reached only by a number that no enumerator has: 9 becomes "9".
    return std::to_string(static_cast<int32_t>(unit));
}

}  // namespace Veltrane::CrossPromo
