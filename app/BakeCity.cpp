// Generates the maps that tell where people can walk and cars can drive in the city. Run it after changing
// the city's ground or the things on it:
//
//     ninja -C build/dev bake_city
//     build/dev/app/bake_city walk | gzip -9n > assets/city/walk_map.bytes
//     build/dev/app/bake_city drive | gzip -9n > assets/city/drive_ground.bytes

#include <iostream>

#include "game/world/city/City.h"
#include "platform/app/App.h"

static void Print(std::span<const std::byte> file) {
    std::cout.write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
}

int main(int count, char** words) {
    platform::App app(platform::AppSetup({}));
    if (!Game::CityThings::Current()) {
        std::cerr << "There is no city below assets/city.\n";
        return 1;
    }
    auto isForCars = count > 1 && std::string_view(words[1]) == "drive";
    isForCars ? Print(Game::City::BakeDriveGround()->Write()) : Print(Game::City::BakeWalkMap()->Write());
}
