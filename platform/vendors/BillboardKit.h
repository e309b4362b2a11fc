#pragma once

#include <memory>
#include <string>

#include "platform/core/Reachable.h"
#include "platform/core/Ref.h"
#include "platform/core/Signal.h"

namespace platform {

class Camera;
class Picture;

/// The kit that paints advertisements on surfaces in the game.
class BillboardKit : public Reachable<BillboardKit> {
public:
    struct Impression {
        std::string placement;
        double netRevenue = 0;  ///< US dollars
    };
    /// A surface. The game shows what comes.
    struct Placement {
        std::string name;
        bool isClickable = true;
        Signal<const std::shared_ptr<Picture>&> ContentLoaded;
        Signal<> ContentFailed;
    };
    virtual ~BillboardKit() = default;

    virtual bool IsInitialized() const = 0;
    virtual void Initialize() = 0;
    virtual void Add(Placement& placement) = 0;     ///< wants something to show
    virtual void Remove(Placement& placement) = 0;  ///< before it ends

    bool areClickable = false;
    WeakRef<Camera> camera;  ///< through which the surfaces are seen
    Signal<const Impression&> ImpressionPaid;
};

}  // namespace platform
