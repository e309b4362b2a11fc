#pragma once

#include <memory>

#include "platform/vendors/BillboardKit.h"
#include "sdk/log/Namespaces.h"
#include "sdk/vendors/Mood.h"

namespace Veltrane {

/// Stands in for the kit of the city's boards: has an advertisement for every second one, and pays for it.
class SimulatedBillboards : public BillboardKit {
public:
    explicit SimulatedBillboards(Mood mood) : mood(mood) {}

    bool IsInitialized() const override { return isInitialized; }
    void Initialize() override { isInitialized = true; }
    void Add(Placement& placement) override;
    void Remove(Placement& placement) override { std::erase(placements, &placement); }

private:
    void Fill(Placement& placement, bool hasSomething);

    Mood mood;
    bool isInitialized = false;
    std::vector<Placement*> placements;
    size_t asked = 0;
    std::shared_ptr<int> mark = std::make_shared<int>();  ///< what comes later than the end does nothing
};

}  // namespace Veltrane
