/*
 * Free helper functions without state of their own, apart from the random draws, which advance the
 * platform's current generator. They turn numbers and times into text, test and draw vectors,
 * search and copy scene objects, push bodies, check screen visibility and adjust curves. The
 * public functions build on a few private ones: number texts go through Short, float vector tests
 * through IsZero, and random values through Draw.
 */
#include "game/world/people/Extensions.h"

#include <array>
#include <cmath>
#include <cstdio>
#include <limits>

#include "game/base/SetTextParameter.h"
#include "platform/animation/Animator.h"
#include "platform/canvas/Rectangle.h"
#include "platform/core/Random.h"
#include "platform/device/Screen.h"
#include "platform/render/Camera.h"
#include "platform/scene/SceneObject.h"

namespace Game::Extensions {
namespace {

/// The number with at most `digits` decimals, without zeros at the end.
std::string Short(double value, int digits) {
    std::array<char, 32> text;
    std::snprintf(text.data(), text.size(), "%.*f", digits, value);
    std::string result = text.data();
    // Without a decimal point the zeros at the end belong to the number: stripping them would turn
    // 100 into 1.
    if (result.find('.') == std::string::npos) return result;
    result.erase(result.find_last_not_of('0') + 1);
    // 120.0 has become "120." by now, so the point has to go too.
    if (result.back() == '.') result.pop_back();
    return result;
}

// The tolerance is a few of the smallest steps a float can make, so even 1e-30 doesn't count as
// zero.
bool IsZero(float value) { return std::abs(value) < 8 * std::numeric_limits<float>::denorm_min(); }

int32_t Draw(int32_t from, int32_t to) { return platform::Random::Current().Range(from, to); }
float Draw(float from, float to) { return platform::Random::Current().Range(from, to); }

}  // namespace

std::string KiloFormat(int32_t num) {
    // As doubles, these make the divisions below keep their decimals: 1,500,000 gives 1.5 and then
    // "1.5M".
    constexpr double Thousand = 1000, Million = 1'000'000;
    if (num > 99'999'999) return Short(num / Million, 1) + "M";
    if (num > 999'999) return Short(num / Million, 2) + "M";
    if (num > 99'999) return Short(num / Thousand, 1) + "K";
    if (num >= 10'000) return Short(num / Thousand, 2) + "K";
    return WithThousands(num);
}

std::string ToFileName(const DateTime& time) {
    using namespace std::chrono;
    // Whole days since the year 1; what remains of the ticks after subtracting them is the time of
    // day.
    auto days = floor<std::chrono::days>(time.ticks);
    constexpr auto BeforeEpoch = 719'162;  // days from the year 1 to 1970
    year_month_day date{sys_days(days - std::chrono::days(BeforeEpoch))};
    hh_mm_ss clock{floor<seconds>(time.ticks - days)};
    std::array<char, 40> text;
    // Padding with zeros keeps the fields at a fixed width, so that names sort by time for years
    // of four digits.
    std::snprintf(text.data(), text.size(), "%04d-%02u-%02u-%02d%02d%02d", int(date.year()),
                  unsigned(date.month()), unsigned(date.day()), int(clock.hours().count()),
                  int(clock.minutes().count()), int(clock.seconds().count()));
    return text.data();
}

bool IsVectorZero(Vector2Int v) { return v == Vector2Int(); }
bool IsVectorZero(Vector2 v) { return IsZero(v.x) && IsZero(v.y); }
bool IsVectorZero(const Vector3& v) { return IsZero(v.x) && IsZero(v.y) && IsZero(v.z); }

int32_t Random(Vector2Int v) { return Draw(v.x, v.y); }
Vector2Int Random(Vector2Int min, Vector2Int max) {
    // Draws x before y: another order would give other vectors from the same generator state.
    auto x = Draw(min.x, max.x);
    return {x, Draw(min.y, max.y)};
}
// Here v holds the lower limits of both axes, whereas the overload with one argument takes its
// components as lower and upper limit.
Vector2Int Random(Vector2Int v, int32_t max) { return Random(v, Vector2Int{max, max}); }
float Random(Vector2 v) { return Draw(v.x, v.y); }
Vector2 Random(Vector2 min, Vector2 max) {
    auto x = Draw(min.x, max.x);
    return {x, Draw(min.y, max.y)};
}
Vector2 Random(Vector2 v, float max) { return Random(v, Vector2{max, max}); }
Vector3 Random(const Vector3& min, const Vector3& max) {
    auto x = Draw(min.x, max.x), y = Draw(min.y, max.y);
    return {x, y, Draw(min.z, max.z)};
}
Vector3 Random(const Vector3& v, float max) { return Random(v, Vector3{max, max, max}); }

Vector3 RoundZeroValues(const Vector3& v) {
    // The comparison is also false for NaN, which therefore becomes 0. For example, {-2, 0.5, 0}
    // gives {0, 0.5, 0}.
    auto round = [](float value) { return value > std::numeric_limits<float>::denorm_min() ? value : 0; };
    return {round(v.x), round(v.y), round(v.z)};
}

// The values are relative to each object's parent, so the two objects coincide in the world only
// if their parents do.
void CopyLocalValues(SceneObject& t, const SceneObject& copyFrom) {
    t.SetLocalPosition(copyFrom.LocalPosition());
    t.SetLocalRotation(copyFrom.LocalRotation());
    t.SetLocalScale(copyFrom.LocalScale());
}

SceneObject* FindChildRecursively(SceneObject& t, std::string_view childName, bool includeParent) {
    if (includeParent && t.Name() == childName) return &t;
    for (auto child : t.Children()) {
        // Passing true tests the child itself before its descendants. A match deep below the first
        // child thus wins over a second child of that name.
        if (auto found = FindChildRecursively(*child, childName, true)) return found;
    }
    return nullptr;
}

void AddForce(Body& body, const Vector3& force, PushKind mode, bool relative) {
    // A relative force is given along the object's own axes, and its rotation turns it into world
    // axes.
    body.Push(relative ? body.Owner().Rotation() * force : force, mode);
}
void AddTorque(Body& body, const Vector3& torque, PushKind mode, bool relative) {
    body.Twist(relative ? body.Owner().Rotation() * torque : torque, mode);
}

bool HasAnimation(const Animator& animation, std::string_view name) {
    if (!animation.plan) return false;
    // Compares the names of states, on every layer of the plan.
    return std::ranges::any_of(animation.plan->layers, [&](auto& layer) {
        return std::ranges::any_of(layer.states, [&](auto& state) { return state.name == name; });
    });
}

int32_t IsVisibleCorners(Rectangle& rectangle, const Camera* camera) {
    auto size = Screen::Current().Size();
    auto isOnScreen = [&](const Vector3& corner) {
        // Without a camera the corners are taken as screen coordinates already.
        auto point = camera ? camera->ToScreen(corner) : corner;
        return Rect{0, 0, size.x, size.y}.Contains({point.x, point.y});
    };
    return static_cast<int32_t>(std::ranges::count_if(rectangle.Corners(), isOnScreen));
}

bool IsFullyVisible(Rectangle& rectangle, const Camera* camera) {
    return rectangle.Owner().IsActive() && IsVisibleCorners(rectangle, camera) == 4;
}

bool Equals(const Color& a, const Color& other, bool ignoreAlpha) {
    if (ignoreAlpha) return a.red == other.red && a.green == other.green && a.blue == other.blue;
    // Two NaN components count as the same here, which == alone would deny.
    auto same = [](float x, float y) { return x == y || (std::isnan(x) && std::isnan(y)); };
    return same(a.red, other.red) && same(a.green, other.green) && same(a.blue, other.blue) &&
           same(a.alpha, other.alpha);
}

void MakeLinear(Curve& curve) {
    auto& keys = curve.keys;
    // Starting at the second key leaves curves with fewer than two keys alone. The first key's
    // inTangent and the last key's outTangent also stay, as no segment touches them.
    for (size_t i = 1; i < keys.size(); ++i) {
        auto &a = keys[i - 1], &b = keys[i];
        // The slope of the segment: from value 1 at time 0 to value 5 at time 2 it is 2, and both
        // ends get it.
        auto tangent = (static_cast<double>(b.value) - a.value) / (static_cast<double>(b.time) - a.time);
        a.outTangent = b.inTangent = static_cast<float>(tangent);
    }
}

}  // namespace Game::Extensions
