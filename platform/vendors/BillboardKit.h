#pragma once

#include <string>

#include "platform/core/Reachable.h"
#include "platform/core/Signal.h"

namespace platform {

/// The kit that paints advertisements on surfaces in the game.
class BillboardKit : public Reachable<BillboardKit> {
public:
    struct Impression {
        std::string placement;
        double netRevenue = 0;  ///< US dollars
    };
    virtual ~BillboardKit() = default;

    Signal<const Impression&> ImpressionPaid;
};

}  // namespace platform
