#pragma once

#include <cstdint>
#include <string_view>

#include "platform/core/Signal.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Advertisements {

enum class AdState : int32_t {
    PreInitialization = 0,  ///< nothing done yet
    Preparing = 1,
    PrepareFailed = 2,
    Ready = 3,
    WillShow = 4,
    Showing = 5,     ///< it is on screen
    ShowFailed = 6,  ///< it didn't begin, or broke off
    Clicked = 7,
    Hidden = 8,
    Finished = 9,  ///< the result is there
    Default = 10,  ///< of a controller without a provider
};
std::string_view NameOf(AdState state);  ///< as logs write it

/// Whoever goes through these states. Main thread only.
class IAdState {
public:
    IAdState() = default;
    IAdState(const IAdState&) = delete;
    IAdState& operator=(const IAdState&) = delete;
    virtual ~IAdState() = default;
    virtual AdState State() const = 0;
    Signal<AdState> StateChanged;  ///< also when the same state comes again
};

}  // namespace Veltrane::Advertisements
