#pragma once

#include <string>
#include <string_view>

#include "game/base/Static.h"

namespace Game {

/// Who sells vehicles: FindWindow<IVehicleStore>().
class IVehicleStore {
public:
    static inline StaticEvent<const std::string&> OnVehicleBoughtEvent;  ///< with its templateName

    virtual ~IVehicleStore() = default;
    virtual void Open() = 0;
    virtual bool IsBought(std::string_view templateName) const = 0;
};

}  // namespace Game
