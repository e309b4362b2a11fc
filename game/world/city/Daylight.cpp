#include "game/world/city/Daylight.h"

#include <algorithm>

#include "platform/animation/Tween.h"
#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/render/Light.h"
#include "platform/render/Sky.h"
#include "platform/scene/SceneObject.h"

namespace Game {
namespace {

float Between(float a, float b, float share) { return a + (b - a) * share; }

Color Between(const Color& a, const Color& b, float share) {
    return {Between(a.red, b.red, share), Between(a.green, b.green, share), Between(a.blue, b.blue, share),
            1};
}

}  // namespace

void DaylightHour::Describe(TypeBuilder<DaylightHour>& type) {
    type.Field<&DaylightHour::name>()
        .Field<&DaylightHour::height>()
        .Field<&DaylightHour::heading>()
        .Field<&DaylightHour::light>()
        .Field<&DaylightHour::strength>()
        .Field<&DaylightHour::above>()
        .Field<&DaylightHour::below>()
        .Field<&DaylightHour::top>()
        .Field<&DaylightHour::horizon>()
        .Field<&DaylightHour::fog>()
        .Field<&DaylightHour::lamps>();
}

void Daylight::Describe(TypeBuilder<Daylight>& type) {
    type.Field<&Daylight::hour>().Field<&Daylight::hours>().Method("ShowHour", &Daylight::ShowHour);
}

void Daylight::OnCreate() {
    if (auto now = HourOf(hour)) Apply(*now, *now, 1);
}

const DaylightHour* Daylight::HourOf(const std::string& name) const {
    auto found = std::ranges::find(hours, name, &DaylightHour::name);
    if (found != hours.end()) return &*found;
    EngineLog::Warning(Format("There is no hour \"{0}\".", name));
    return nullptr;
}

void Daylight::ShowHour(std::string name) {
    constexpr float Dusk = 4;  // seconds that the change takes
    auto from = HourOf(hour), to = HourOf(name);
    if (!to || hour == name) return;
    if (!from) from = to;
    hour = std::move(name);
    StopAllRoutines();
    StartRoutine(RunTween({.seconds = Dusk, .ease = Ease::InOut},
                          [this, from = *from, to = *to](float share) { Apply(from, to, share); }));
}

void Daylight::Apply(const DaylightHour& from, const DaylightHour& to, float share) const {
    Owner().SetLocalRotation(Quaternion::FromEuler(
        {Between(from.height, to.height, share), Between(from.heading, to.heading, share), 0}));
    if (auto sun = Find<Light>()) {
        sun->color = Between(from.light, to.light, share);
        sun->strength = Between(from.strength, to.strength, share);
        sun->above = Between(from.above, to.above, share);
        sun->below = Between(from.below, to.below, share);
    }
    if (auto sky = Find<Sky>()) {
        sky->top = Between(from.top, to.top, share);
        sky->horizon = Between(from.horizon, to.horizon, share);
        sky->fog = Between(from.fog, to.fog, share);
        sky->lamps = Between(from.lamps, to.lamps, share);
    }
}

void RegisterDaylight(TypeRegistry& types) {
    types.Add<DaylightHour>("Game.DaylightHour");
    AddComponent<Daylight>(types, "Game.Daylight");
}

}  // namespace Game
