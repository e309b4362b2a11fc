#pragma once

#include <memory>

#include "platform/vendors/BillboardKit.h"
#include "sdk/log/Namespaces.h"
#include "sdk/vendors/VendorBehaviour.h"

namespace Veltrane {

/// Simulates the vendor's library for the city's billboards: delivers a picture for every second billboard,
/// and reports a payment for it.
class SimulatedBillboards : public BillboardKit {
public:
    explicit SimulatedBillboards(VendorBehaviour behaviour) : behaviour(behaviour) {}

    bool IsInitialized() const override { return isInitialized; }
    void Initialize() override { isInitialized = true; }
    void Add(Placement& placement) override;
    void Remove(Placement& placement) override { std::erase(placements, &placement); }

private:
    void Fill(Placement& placement, bool hasSomething);

    VendorBehaviour behaviour;
    bool isInitialized = false;
    std::vector<Placement*> placements;
    size_t asked = 0;
    /// Timers hold a weak_ptr to it, and do nothing once this object is destroyed.
    std::shared_ptr<int> lifetime = std::make_shared<int>();
};

}  // namespace Veltrane
