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
    float height = 45, heading = 60;  ///< degrees: how far down and where to the sun shines
    Color light{};
    float strength = 2;
    Color above{}, below{};  ///< see Light
    Color top{}, horizon{};  ///< see Sky
    float fog = 0.0026f, lamps = 0;
    static void Describe(TypeBuilder<DaylightHour>& type);
};

/// Sets the light and the sky beside it. A scene chooses the hour that it begins with, a mission another one.
class Daylight : public Component {
public:
    static void Describe(TypeBuilder<Daylight>& type);

    std::string hour = "day";
    std::vector<DaylightHour> hours;

    void ShowHour(std::string name);  ///< within a few seconds; nothing for one that is not there

    void OnCreate() override;

private:
    const DaylightHour* HourOf(const std::string& name) const;
    void Apply(const DaylightHour& from, const DaylightHour& to, float share) const;
};

}  // namespace Game
