#pragma once

namespace Veltrane::Events {

/// Marks methods that events in a scene can call. The editor offers these methods for an event's calls.
struct EventMethodAttribute {};

}  // namespace Veltrane::Events
