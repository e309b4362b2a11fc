#pragma once

namespace Veltrane::Advertisements {

/// What the ads service tells its controllers.
class IAdEvent {
public:
    virtual ~IAdEvent() = default;
};

/// A controller that extends this hears of the events.
template <class T>
class IAdEventHandler {
public:
    virtual ~IAdEventHandler() = default;
    virtual void OnAdEvent(const T& adEvent) = 0;
};

namespace Events {
class FullscreenAdShownEvent : public IAdEvent {};   ///< one is about to cover the screen
class FullscreenAdHiddenEvent : public IAdEvent {};  ///< it is gone, or never came
}  // namespace Events

}  // namespace Veltrane::Advertisements
