#pragma once

#include <cstdint>
#include <string_view>

#include "platform/core/Signal.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Advertisements {

enum class AdState : int32_t {
    PreInitialization = 0,  ///< the state before the first preparation
    Preparing = 1,
    PrepareFailed = 2,
    Ready = 3,
    WillShow = 4,
    Showing = 5,     ///< the advertisement is on screen
    ShowFailed = 6,  ///< the advertisement could not be shown, or was interrupted
    Clicked = 7,
    Hidden = 8,
    Finished = 9,  ///< the show has ended, its result is available
    Default = 10,  ///< the state of a controller that has no provider
};
std::string_view NameOf(AdState state);  ///< the enumerator's name, for logs

/// Something that has an AdState: a provider or a controller of advertisements. Main thread only.
class IAdState {
public:
    IAdState() = default;
    IAdState(const IAdState&) = delete;
    IAdState& operator=(const IAdState&) = delete;
    virtual ~IAdState() = default;
    virtual AdState State() const = 0;
    Signal<AdState> StateChanged;  ///< also raised when the same state is reported again
};

}  // namespace Veltrane::Advertisements
