#pragma once

#include "platform/core/Clock.h"
#include "platform/core/Math.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/data/Guid.h"
#include "sdk/data/SaveStream.h"
#include "sdk/json/Decimal.h"

namespace Veltrane {

enum class Side : int32_t { Left = -1, Right = 70'000 };
inline void DescribeType(TypeBuilder<Side>& type) { type.Row("Left", Side::Left).Row("Right", Side::Right); }

struct Part {
    virtual ~Part() = default;
    int32_t number = 0;
    static void Describe(TypeBuilder<Part>& type) { type.Field<&Part::number>(); }
};
struct Wheel : Part {
    float size = 0;
    static void Describe(TypeBuilder<Wheel>& type) { type.Field<&Wheel::size>(); }
};

/// A value of each kind that the save stream knows.
struct Everything {
    bool boolean = true;
    char16_t character = u'é';
    int8_t tiny = -3;
    uint16_t small = 60'000;
    int32_t integer = -300;
    uint64_t large = ~uint64_t(0);
    float single = 0.1f;
    double real = -1e300;
    Decimal decimal = *Decimal::Parse("-12345678901234567890.1230");
    std::string text = "naïve";
    NullableString none, empty = "";
    Side side = Side::Right;
    DateTime time{Ticks(638'396'640'000'000'001)};
    TimeSpan length{Ticks(-5)};
    Guid guid = *Guid::Parse("00112233-4455-6677-8899-AABBccddeeff");
    Serialization::TypeObject kind{&TypeOf<Part>()}, noKind;
    std::optional<int32_t> maybe = 7;
    Value anything = 2.5;
    Array<uint8_t> bytes{1, 2, 255};
    std::vector<NullableString> list{"a", std::nullopt, ""};
    Array<int16_t, 2> table{{2, 3}};
    Array<float> row{1.5f, 2.5f};
    OrderedMap<Side, std::vector<int32_t>> map{{Side::Left, {1, 2}}, {Side::Right, {}}};
    Vector2 size{0.5f, -1};
    std::vector<Vector3> way{{1, 2, 3}, {}};
    Color color{0.1f, 0.2f, 0.3f, 0.4f};
    Part part;
    std::shared_ptr<Part> first = std::make_shared<Wheel>(), same = first, other;

    static void Describe(TypeBuilder<Everything>& type) {
        type.Field<&Everything::boolean>()
            .Field<&Everything::character>()
            .Field<&Everything::tiny>()
            .Field<&Everything::small>()
            .Field<&Everything::integer>()
            .Field<&Everything::large>()
            .Field<&Everything::single>()
            .Field<&Everything::real>()
            .Field<&Everything::decimal>()
            .Field<&Everything::text>()
            .Field<&Everything::none>()
            .Field<&Everything::empty>()
            .Field<&Everything::side>()
            .Field<&Everything::time>()
            .Field<&Everything::length>()
            .Field<&Everything::guid>()
            .Field<&Everything::kind>()
            .Field<&Everything::noKind>()
            .Field<&Everything::maybe>()
            .Field<&Everything::anything>()
            .Field<&Everything::bytes>()
            .Field<&Everything::list>()
            .Field<&Everything::table>()
            .Field<&Everything::row>()
            .Field<&Everything::map>()
            .Field<&Everything::size>()
            .Field<&Everything::way>()
            .Field<&Everything::color>()
            .Field<&Everything::part>()
            .Field<&Everything::first>()
            .Field<&Everything::same>()
            .Field<&Everything::other>();
    }
};

inline void RegisterEverything(TypeRegistry& types) {
    types.InAssembly("Test");
    types.Add<Side>("Side");
    types.Add<Part>("Part");
    types.Add<Wheel, Part>("Wheel");
    types.Add<Everything>("Everything");
}

}  // namespace Veltrane
