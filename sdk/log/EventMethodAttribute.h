#pragma once

namespace Veltrane::Events {

/// A marker for methods that events in a scene can call. The editor lists them when an event is set up.
struct EventMethodAttribute {};

}  // namespace Veltrane::Events
