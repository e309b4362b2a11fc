#pragma once

#include <string>
#include <string_view>

#include "game/base/Static.h"

namespace Game {

/// The window that sells vehicles. FindWindow<IVehicleStore>() finds it.
class IVehicleStore {
public:
    static inline StaticEvent<const std::string&> OnVehicleBoughtEvent;  ///< the vehicle's templateName

    virtual ~IVehicleStore() = default;
    virtual void Open() = 0;
    virtual bool IsBought(std::string_view templateName) const = 0;
};

}  // namespace Game
