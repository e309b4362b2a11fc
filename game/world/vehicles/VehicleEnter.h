#pragma once

#include "game/world/vehicles/VehicleSync.h"

namespace Game {

/// Marks the zone from which the player can get into a car or an aeroplane.
class VehicleEnter : public Component {
public:
    static constexpr int Layer = 9;
    static void Describe(TypeBuilder<VehicleEnter>& type);

    Ref<Game::VehicleSync> VehicleSync;
    int32_t SeatID = 0;

    bool CanPlayerEnter() const;

    void OnStart() override { Owner().SetLayer(Layer); }
};

}  // namespace Game
