#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/scene/Component.h"

namespace Game {

/// How sun and sky look at one time of day.
struct DaylightHour {
    std::string name;
    /// Degrees: the sun's height above the horizon, and the direction of its light, clockwise from north.
    float height = 45, heading = 60;
    Color light{};
    float strength = 2;
    Color above{}, below{};  ///< ambient light from the sky and from the ground
    Color top{}, horizon{};  ///< colours of the sky
    float fog = 0.0026f, lamps = 0;
    static void Describe(TypeBuilder<DaylightHour>& type);
};

/// Makes the Light and the Sky on the same object look like one of its `hours`. The scene sets the `hour`
/// with which the game starts, and missions change it.
class Daylight : public Component {
public:
    static void Describe(TypeBuilder<Daylight>& type);

    std::string hour = "day";
    std::vector<DaylightHour> hours;

    void ShowHour(std::string name);  ///< fades to this hour; an unknown name only logs a warning

    void OnCreate() override;

private:
    const DaylightHour* HourOf(const std::string& name) const;
    void Apply(const DaylightHour& from, const DaylightHour& to, float share) const;
};

}  // namespace Game
