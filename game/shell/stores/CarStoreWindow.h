#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/Static.h"
#include "sdk/ui/StandardWindow.h"

namespace Game {

/// Sells vehicles and knows which ones are the player's.
class CarStoreWindow : public Veltrane::UI::StandardWindow {
public:
    struct VehicleParameter {
        static void Describe(TypeBuilder<VehicleParameter>& type);
        std::string name;
        std::string templateName;  ///< part of the names of the vehicle's objects

        bool IsBought() const;
        void SetBought(bool value) const;
    };
    static void Describe(TypeBuilder<CarStoreWindow>& type);

    static inline StaticEvent<const std::string&> OnVehicleBoughtEvent;  ///< with its templateName

    std::vector<VehicleParameter> vehicles;

    bool IsBought(std::string_view templateName) const;  ///< the vehicle of an object of that name
};

}  // namespace Game
