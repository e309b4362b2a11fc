// Makes the city's walk map anew, after a change of its ground or of what stands there:
//
//     ninja -C build/dev bake_city && build/dev/app/bake_city | gzip -9n > assets/city/walk_map.bytes

#include <iostream>

#include "game/world/city/City.h"
#include "platform/app/App.h"

int main() {
    platform::App app({});
    auto map = Game::City::BakeWalkMap();
    if (!map) {
        std::cerr << "There is no city below assets/city.\n";
        return 1;
    }
    auto file = map->Write();
    std::cout.write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
}
