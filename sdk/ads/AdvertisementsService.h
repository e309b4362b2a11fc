#pragma once

#include <vector>

#include "sdk/ads/AdEvents.h"
#include "sdk/ads/IAdvertisementsService.h"

namespace Veltrane::Advertisements {

/// Creates, starts and stops the controllers, one for each ad unit, and sends events to all of them.
class AdvertisementsService : public IAdvertisementsService {
public:
    static void Describe(TypeBuilder<AdvertisementsService>& type);
    ~AdvertisementsService() override { DeinitializeService(); }

    bool IsInitialized() const override { return isInitialized; }
    void InitializeService() override;
    void DeinitializeService() override;

    /// Sends the event to all controllers that implement IAdEventHandler<Event>. After events about
    /// full-screen advertisements, it also raises the signal FullscreenAdShown.
    template <class Event>
    void RaiseEvent() {
        auto listening = controllers;
        for (auto& unit : listening) {
            auto handler = dynamic_cast<IAdEventHandler<Event>*>(unit.controller.get());
            if (handler) handler->OnAdEvent(Event());
        }
        constexpr bool isShown = std::is_same_v<Event, Events::FullscreenAdShownEvent>;
        if (isShown || std::is_same_v<Event, Events::FullscreenAdHiddenEvent>) {
            FullscreenAdShown.RaiseLogged(
                "[AdvertisementsService:FullscreenAdShown] Exception while invoking event ", isShown);
        }
    }

protected:
    std::shared_ptr<IAdUnitControllerBase> FindController(const Type& resultType) override;

private:
    struct Unit {
        const Type* resultType;
        std::shared_ptr<IAdUnitControllerBase> controller;
    };
    static std::shared_ptr<IAdUnitControllerBase> CreateController(const Type& resultType);

    std::vector<Unit> controllers;
    /// Keeps the configuration alive, so that AdvertisementsConfigNode::Current() always returns the same
    /// object.
    std::shared_ptr<void> configNode;
    ScopedConnection quit;
    bool isInitialized = false;
};

}  // namespace Veltrane::Advertisements
