#pragma once

#include <memory>
#include <string>

#include "platform/core/Reachable.h"
#include "platform/core/Ref.h"
#include "platform/core/Signal.h"

namespace platform {

class Camera;
class Picture;

/// Interface to a vendor's library that provides advertisements for surfaces in the game world, such as
/// billboards.
class BillboardKit : public Reachable<BillboardKit> {
public:
    struct Impression {  // an advertisement was seen and paid for
        std::string placement;
        double netRevenue = 0;  ///< US dollars
    };
    /// A surface for advertisements. The library loads pictures for it, and the game shows them.
    struct Placement {
        std::string name;
        bool isClickable = true;
        Signal<const std::shared_ptr<Picture>&> ContentLoaded;
        Signal<> ContentFailed;
    };
    virtual ~BillboardKit() = default;

    virtual bool IsInitialized() const = 0;
    virtual void Initialize() = 0;
    virtual void Add(Placement& placement) = 0;  ///< requests pictures; `placement` must exist until Remove()
    virtual void Remove(Placement& placement) = 0;

    bool areClickable = false;
    WeakRef<Camera> camera;  ///< the camera through which the player sees the surfaces
    Signal<const Impression&> ImpressionPaid;
};

}  // namespace platform
