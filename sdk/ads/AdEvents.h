#pragma once

namespace Veltrane::Advertisements {

/// Base of the events that AdvertisementsService::RaiseEvent() sends to the controllers of all ad units.
class IAdEvent {
public:
    virtual ~IAdEvent() = default;
};

/// A controller that implements this interface receives the events of type T.
template <class T>
class IAdEventHandler {
public:
    virtual ~IAdEventHandler() = default;
    virtual void OnAdEvent(const T& adEvent) = 0;
};

namespace Events {
class FullscreenAdShownEvent : public IAdEvent {};   ///< an advertisement is about to cover the screen
class FullscreenAdHiddenEvent : public IAdEvent {};  ///< the advertisement has closed or could not be shown
}  // namespace Events

}  // namespace Veltrane::Advertisements
