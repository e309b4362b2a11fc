#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <limits>

#include "platform/core/Clock.h"
#include "platform/core/EngineLog.h"
#include "platform/core/Math.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/json/Decimal.h"
#include "sdk/json/Json.h"
#include "sdk/json/JsonMarkers.h"
#include "sdk/json/JsonSerializer.h"
#include "sdk/json/RegisterValueTypes.h"

using namespace Veltrane;
using namespace Veltrane::Serialization;
using testing::ElementsAre;
using testing::SizeIs;

namespace {

enum class Plain : int32_t { First = 0, Second = 2 };
void DescribeType(TypeBuilder<Plain>& type) { type.Row("First", Plain::First).Row("Second", Plain::Second); }
enum class Named : uint8_t { None = 0, Left = 1, Right = 2 };
void DescribeType(TypeBuilder<Named>& type) {
    type.Row("None", Named::None).Row("Left", Named::Left).Row("Right", Named::Right);
    type.With(SerializeToJsonAsString()).With(Flags());
}
enum class Wide : int64_t { First };

struct IShape {
    virtual ~IShape() = default;
};
struct Base {
    int32_t below = 1;
    static void Describe(TypeBuilder<Base>& type) { type.Field<&Base::below>(); }
};
struct Derived : Base, IShape {
    std::string own = "o\"wn";
    static void Describe(TypeBuilder<Derived>& type) { type.Field<&Derived::own>(); }
};
struct Marked {
    static void Describe(TypeBuilder<Marked>& type) { type.With(EncodeInstanceTypeToJson()); }
};

struct DontSerializeHere {};

struct Undescribed {
    int32_t number = 5;
};
struct Unread : Undescribed {};
struct IGuest {
    virtual ~IGuest() = default;
};
struct Guest : IGuest {
    std::string name = "Al";
    static void Describe(TypeBuilder<Guest>& type) { type.Field<&Guest::name>(); }
};

struct Everything {
    int32_t number = 5;
    NullableString none;
    std::shared_ptr<IShape> shape = std::make_shared<Derived>();
    std::shared_ptr<Derived> same = std::make_shared<Derived>();
    std::shared_ptr<Derived> missing;
    std::vector<std::shared_ptr<IShape>> shapes = {std::make_shared<Derived>(), nullptr};
    Plain asName = Plain::Second;
    float asText = 0.5f;
    int32_t hidden = 1, skipped = 1;
    std::function<void()> callback;

    static void Describe(TypeBuilder<Everything>& type) {
        type.Field<&Everything::number>(Alias{"n"})
            .Field<&Everything::none>()
            .Field<&Everything::shape>()
            .Field<&Everything::same>()
            .Field<&Everything::missing>()
            .Field<&Everything::shapes>()
            .Field<&Everything::asName>(SerializeToJsonAsString())
            .Field<&Everything::asText>(SerializeToJsonAsString())
            .Field<&Everything::hidden>(DontSerializeToJson())
            .Field<&Everything::skipped>(DontSerializeHere())
            .Field<&Everything::callback>();
    }
};

struct WritesItself : ICustomJsonSerialization {
    std::shared_ptr<PropertyTree> Serialize() const override {
        return Json::GetPropertyTreeFromJson(R"({"x":1})");
    }
    void Deserialize(const std::shared_ptr<PropertyTree>&) override {}
};

class JsonSerializerTest : public testing::Test {
protected:
    JsonSerializerTest() {
        auto& types = TypeRegistry::Instance();
        RegisterValueTypes(types);
        types.InAssembly("Tests");
        types.AddInterface<IShape>("Tests.IShape");
        types.Add<Base>("Tests.Base");
        types.Add<Derived, Base, IShape>("Tests.Derived");
        types.Add<Marked>("Tests.Marked");
        types.Add<WritesItself, ICustomJsonSerialization>("Tests.WritesItself");
    }
    template <class T>
    static std::string Written(const T& value) {
        return Json::SerializeToString(value);
    }
    LogCapture log;
};

TEST_F(JsonSerializerTest, SingleValues) {
    EXPECT_EQ(Written(int8_t(-5)) + Written(uint64_t(-1)), "-518446744073709551615");
    EXPECT_EQ(Written(0.1f), "0.1");
    EXPECT_EQ(Written(1.0f / 3), "0.3333333");
    EXPECT_EQ(Written(1e20f) + " " + Written(1e-7f) + " " + Written(123456792.0f),
              "1E+20 1E-07 1.234568E+08");
    EXPECT_EQ(Written(0.1 + 0.2), "0.3");
    EXPECT_EQ(Written(std::numeric_limits<float>::quiet_NaN()), "NaN");
    EXPECT_EQ(Written(-std::numeric_limits<double>::infinity()), "-Infinity");
    EXPECT_EQ(Written(true) + Written(u'A'), "true65");
    EXPECT_EQ(Written(std::string("a\"b")), R"("a\"b")");
    EXPECT_EQ(Written(NullableString()) + Written(std::shared_ptr<Base>()) + Written(Value()),
              "nullnullnull");
    EXPECT_EQ(Written(DateTime{Ticks(638'396'640'000'000'000)}), R"("2024-01-01T00:00:00")");
    EXPECT_EQ(Written(TimeSpan{std::chrono::seconds(90)}), R"("00:01:30")");
    EXPECT_EQ(Written(*Decimal::Parse("1.50")), "1.50");
    EXPECT_EQ(Written(Plain::Second), "2");
    EXPECT_EQ(Written(Named::Left) + Written(Named(3)) + Written(Named(8)), R"("Left""Left, Right""8")");
    EXPECT_THROW(Written(Wide::First), InvalidCast);
}

TEST_F(JsonSerializerTest, Objects) {
    EXPECT_EQ(Written(Derived()), R"({"own":"o\"wn","below":1})") << "own fields before the base's";
    EXPECT_EQ(Written(Marked()), R"({"core_InstanceType":"Tests.Marked, Tests"})");
    EXPECT_EQ(Written(WritesItself()), R"({"x":1})");
    auto json = JsonSerializer::Serialize(TypeOf<Everything>(), std::make_unique<Everything>().get(), "",
                                          JsonSerializationArgs().Skip<DontSerializeHere>());
    EXPECT_EQ(json,
              R"({"n":5,"none":null,)"
              R"("shape":{"core_InstanceType":"Tests.Derived, Tests","own":"o\"wn","below":1},)"
              R"("same":{"own":"o\"wn","below":1},"missing":null,"shapes":[{"own":"o\"wn","below":1},null],)"
              R"("asName":"Second","asText":"0.5"})");
}

TEST_F(JsonSerializerTest, PlacesAndColors) {
    EXPECT_EQ(Written(Vector2{1, 2}) + Written(Vector3{1, 2, 3}), R"({"x":1,"y":2}{"x":1,"y":2,"z":3})");
    EXPECT_EQ(Written(Color{1, 0.5f, 0, 1}), R"({"r":1,"g":0.5,"b":0,"a":1})");
    EXPECT_EQ(Json::DeserializeFromString<Vector3>(R"({"x":1,"z":3})"), (Vector3{1, 0, 3}));
}

TEST_F(JsonSerializerTest, Collections) {
    EXPECT_EQ(Written(std::vector<int32_t>{1, 2, 3}) + Written(std::vector<int32_t>()), "[1,2,3][]");
    Array<int32_t, 2> table({2, 2});
    for (int32_t i = 0; i < 4; ++i) table[i] = i + 1;
    EXPECT_EQ(Written(table) + Written(Array<int32_t, 2>({0, 3})), "[[1,2],[3,4]][]");
    EXPECT_EQ(Written(OrderedMap<std::string, int32_t>{{"b", 1}, {"\"", 2}}), R"({"b":1,"\"":2})");
    EXPECT_EQ(Written(OrderedMap<Plain, bool>{{Plain::Second, true}}), R"({"Second":true})");
    EXPECT_EQ(Written(OrderedMap<std::string, Value>{{"a", 1}, {"b", std::string("x")}, {"c", nullptr}}),
              R"({"a":1,"b":"x","c":null})");
    EXPECT_EQ(Written(OrderedMap<std::string, int32_t>{{"a", 1}, {"", 2}, {"b", 3}}), R"({"a":1,"b":3})");
    EXPECT_EQ(Written(OrderedMap<std::shared_ptr<Base>, int32_t>()), "null");
    EXPECT_THAT(log.Texts(LogLevel::Error),
                ElementsAre("An entry with an empty key can't stand in JSON. It is left out.",
                            "Type Tests.Base can't be used as a key in serialized dictionary!"));
}

TEST_F(JsonSerializerTest, AKeyMakesAMember) {
    int32_t value = 5;
    EXPECT_EQ(JsonSerializer::Serialize(TypeOf<int32_t>(), &value, "k"), R"("k":5)");
    EXPECT_EQ(JsonSerializer::Serialize(TypeOf<int32_t>(), &value, R"("k")"), R"("k":5)");
}

TEST_F(JsonSerializerTest, TellsOnceWhatIsLost) {
    TypeRegistry::Instance().AddInterface<IGuest>("Tests.IGuest");
    TypeRegistry::Instance().Add<Guest, IGuest>("Tests.Guest");
    for (int time = 0; time < 2; ++time) {
        EXPECT_EQ(Written(Undescribed()), "{}");
        EXPECT_EQ(Json::DeserializeFromString<Unread>(R"({"number":1})").number, 5);
        EXPECT_EQ(Written(std::vector<std::shared_ptr<IGuest>>{std::make_shared<Guest>()}),
                  R"([{"name":"Al"}])");
    }
    EXPECT_THAT(log.Texts(LogLevel::Warning), SizeIs(3));
}

TEST_F(JsonSerializerTest, PrettyPrintsOnDemand) {
    EXPECT_EQ(Json::SerializeToString(Base(), true), "{\n\t\"below\": 1\n}");
    EXPECT_EQ(Json::SerializeToPropertyTree(Base())->GetProperty("below")->Value(), "1");
}

}  // namespace
