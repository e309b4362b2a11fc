/*
 * Answers each billboard placement after a delay, with a picture or a failure. Add remembers the
 * placement, decides whether it will get something and starts a timer; Fill then raises the
 * placement's signal and, after a picture, reports the payment.
 */
#include "sdk/vendors/SimulatedBillboards.h"

#include <algorithm>

#include "platform/core/MainThread.h"
#include "platform/device/Device.h"
#include "sdk/vendors/SimulatedAdvertisement.h"

namespace Veltrane {

namespace {

/// Cuts the picture to the shape of a billboard, which is twice as wide as high.
std::shared_ptr<Picture> FitToBoard(const Picture& picture) {
    // A picture of 1000 by 800 keeps 500 rows. Of the 300 others, 150 are skipped at the top, at 4
    // bytes per pixel. A picture lower than half its width is copied whole.
    auto width = picture.Width(), height = std::min(picture.Height(), width / 2);
    auto fitted = std::make_shared<Picture>(width, height);
    auto bytes = fitted->Change();
    auto cutAbove = size_t(picture.Height() - height) / 2 * size_t(width) * 4;
    std::ranges::copy(picture.Pixels().subspan(cutAbove, bytes.size()), bytes.begin());
    return fitted;
}

}  // namespace

void SimulatedBillboards::Add(Placement& placement) {
    constexpr float Seconds = 3, SecondsWhenSlow = 30;
    placements.push_back(&placement);
    if (behaviour == VendorBehaviour::Silent) return;
    // Decided when the placement is added, not when the timer fires: the first gets a picture, the
    // second doesn't.
    auto hasSomething = behaviour != VendorBehaviour::Failing && asked++ % 2 == 0;
    MainThread::Current().PostAfter(behaviour == VendorBehaviour::Slow ? SecondsWhenSlow : Seconds,
                                    [this, &placement, hasSomething, alive = std::weak_ptr(lifetime)] {
                                        // `alive` must be tested first, since `placements` belongs
                                        // to this object. The placement may have been removed
                                        // during the wait, and its reference may then no longer be
                                        // used.
                                        if (!alive.expired() && std::ranges::count(placements, &placement))
                                            Fill(placement, hasSomething);
                                    });
}

void SimulatedBillboards::Fill(Placement& placement, bool hasSomething) {
    auto isOnline = Device::Current().facts.reachability != Reachability::None;
    // While offline, Next isn't called, so no game is skipped.
    auto picture = hasSomething && isOnline ? AdvertisedGame::Next().LoadPicture("landscape") : nullptr;
    if (!picture) return placement.ContentFailed.Raise();
    placement.ContentLoaded.Raise(FitToBoard(*picture));
    ImpressionPaid.Raise(Impression{placement.name, 0.0005});
}

}  // namespace Veltrane
