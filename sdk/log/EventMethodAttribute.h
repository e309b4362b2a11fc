#pragma once

namespace Veltrane::Events {

/// On a method: the editor of configured events offers it as a target.
struct EventMethodAttribute {};

}  // namespace Veltrane::Events
