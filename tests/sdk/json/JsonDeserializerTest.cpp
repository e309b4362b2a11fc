#include <cmath>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/core/Clock.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/json/Decimal.h"
#include "sdk/json/Json.h"
#include "sdk/json/JsonDeserializer.h"
#include "sdk/json/JsonMarkers.h"
#include "sdk/json/RegisterValueTypes.h"

using namespace Veltrane;
using namespace Veltrane::Serialization;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

enum class Side : int32_t { None = 0, Left = 1, Right = 2 };
void DescribeType(TypeBuilder<Side>& type) {
    type.Row("None", Side::None).Row("Left", Side::Left).Row("Right", Side::Right);
}

struct Shape {
    virtual ~Shape() = default;
    int32_t sides = 7;
    static void Describe(TypeBuilder<Shape>& type) { type.Field<&Shape::sides>(); }
};
struct Square : Shape {
    float width = 0;
    static void Describe(TypeBuilder<Square>& type) {
        type.Field<&Square::width>().FormerlyKnownAs("Tests.OldSquare");
    }
};
struct Unrelated {
    int32_t sides = 0;
};

/// One field's alias is the other's name.
struct Crossed {
    int32_t first = 0, second = 0;
    static void Describe(TypeBuilder<Crossed>& type) {
        type.Field<&Crossed::second>(Alias{"first"}).Field<&Crossed::first>();
    }
};

struct Record : IDeserializationCallback {
    int32_t number = 5;
    std::string text = "kept";
    NullableString nullable = "kept";
    Side side = Side::Left;
    std::shared_ptr<Shape> shape;
    Shape inPlace;
    std::vector<int32_t> list = {9, 9};
    std::shared_ptr<PropertyTree> tree;
    std::optional<float> maybe;
    Value anything;
    std::vector<int32_t> seenAtEnd;

    void OnDeserialization() override { seenAtEnd = list; }
    static void Describe(TypeBuilder<Record>& type) {
        type.Field<&Record::number>(Alias{"n"}, FormerName{"count"})
            .Field<&Record::text>()
            .Field<&Record::nullable>()
            .Field<&Record::side>()
            .Field<&Record::shape>()
            .Field<&Record::inPlace>()
            .Field<&Record::list>()
            .Field<&Record::tree>()
            .Field<&Record::maybe>()
            .Field<&Record::anything>();
    }
};

struct Price {
    int32_t amount = 1, tax = 2;
    static void Describe(TypeBuilder<Price>& type) { type.Field<&Price::amount>().Field<&Price::tax>(); }
};

/// An object that isn't empty when it is made.
struct Shop {
    OrderedMap<std::string, int32_t> stock{{"nail", 5}};
    std::vector<Price> prices{{7, 8}, {7, 8}};
    Price best{7, 8};
    static void Describe(TypeBuilder<Shop>& type) {
        type.Field<&Shop::stock>().Field<&Shop::prices>().Field<&Shop::best>();
    }
};

class JsonDeserializerTest : public testing::Test {
protected:
    JsonDeserializerTest() {
        auto& types = TypeRegistry::Instance();
        RegisterValueTypes(types);
        types.InAssembly("Tests");
        types.Add<Shape>("Tests.Shape");
        types.Add<Square, Shape>("Tests.Square");
        types.Add<Unrelated>("Tests.Unrelated");
        types.Add<Record, IDeserializationCallback>("Tests.Record");
    }

    /// Reads the text directly and by way of a tree: both must give the same.
    template <class T, class Check>
    void Read(std::string_view json, Check&& check,
              StringNullTreatment nulls = StringNullTreatment::Default) {
        SCOPED_TRACE(json);
        log.Clear();
        auto fromText = Json::DeserializeFromString<T>(json, nulls);
        check(fromText);
        auto told = log.Texts(LogLevel::Error);
        log.Clear();
        T fromTree{};
        Json::DeserializeInto(TypeOf<T>(), &fromTree, *Json::GetPropertyTreeFromJson(json), nulls);
        check(fromTree);
        EXPECT_EQ(log.Texts(LogLevel::Error), told);
    }
    template <class T>
    T Parsed(std::string_view text, bool isParsed = true) {
        T value{};
        EXPECT_EQ(JsonDeserializer::TryParseValueType(TypeOf<T>(), text, &value), isParsed) << text;
        return value;
    }
    LogCapture log;
};

TEST_F(JsonDeserializerTest, SingleValues) {
    EXPECT_TRUE(Parsed<bool>(" TRUE "));
    EXPECT_FALSE(Parsed<bool>("1", false));
    EXPECT_EQ(Parsed<int32_t>(" -12 ") + Parsed<int32_t>("+2"), -10);
    for (auto text : {"1e3", "1.0", "", "+-1", "2147483648", "abc"})
        EXPECT_EQ(Parsed<int32_t>(text, false), 0);
    EXPECT_EQ(Parsed<uint8_t>("255"), 255);
    EXPECT_EQ(Parsed<uint8_t>("256", false), 0);
    EXPECT_EQ(Parsed<float>("1,000.5"), 1000.5f);
    EXPECT_EQ(Parsed<double>("(1.5)") + Parsed<double>("2-") + Parsed<double>("+\u00A4 3.5e0 "), 0);
    EXPECT_TRUE(std::isnan(Parsed<float>("NaN")));
    EXPECT_EQ(Parsed<double>("-Infinity"), -INFINITY);
    EXPECT_EQ(Parsed<double>("1e-999"), 0);
    for (auto text : {"1e999", "inf", "0x10", "", ".", "1.2.3", "1 2"})
        EXPECT_EQ(Parsed<double>(text, false), 0) << text;
    EXPECT_EQ(Parsed<Decimal>("1,000.50").ToString(), "1000.50");
    EXPECT_EQ(Parsed<char16_t>("A"), u'A');
    EXPECT_EQ(Parsed<char16_t>("65"), u'A');
    EXPECT_EQ(Parsed<char16_t>("7"), u'7');
    EXPECT_EQ(Parsed<char16_t>("é"), u'é');
    EXPECT_EQ(Parsed<char16_t>("65536", false), u'\0');
    EXPECT_EQ(Parsed<Side>("Right"), Side::Right);
    EXPECT_EQ(Parsed<Side>("Left, Right"), Side(3));
    EXPECT_EQ(Parsed<Side>("17"), Side(17));
    EXPECT_EQ(Parsed<Side>("right", false), Side::None);
    EXPECT_EQ(Parsed<DateTime>("2024-01-01").ticks, Ticks(638'396'640'000'000'000));
    EXPECT_EQ(Parsed<TimeSpan>("soon", false), TimeSpan());
}

TEST_F(JsonDeserializerTest, KeysFindTheirFields) {
    Read<Record>(R"({"number":1,"unknown":2,"Side":2})", [](const Record& record) {
        EXPECT_EQ(record.number, 1);
        EXPECT_EQ(record.text, "kept");
        EXPECT_EQ(record.side, Side::Left);
    });
    Read<Crossed>(R"({"first":1})", [](const Crossed& crossed) {
        EXPECT_EQ(crossed.first, 1) << "a name is stronger than another's alias";
        EXPECT_EQ(crossed.second, 0);
    });
    EXPECT_EQ(Json::SerializeToString(Crossed{1, 2}), R"({"second":2,"first":1})");
    Read<Record>(R"({"n":1,"inPlace":{"sides":4}})", [](const Record& record) {
        EXPECT_EQ(record.number, 1);
        EXPECT_EQ(record.inPlace.sides, 4);
    });
    Read<Record>(R"({"count":1})", [](const Record& record) { EXPECT_EQ(record.number, 1); });
    Read<Record>("", [](const Record& record) { EXPECT_EQ(record.number, 5); });
}

TEST_F(JsonDeserializerTest, NullMeansNoneUnlessItIsAText) {
    for (auto json : {R"({"nullable":null,"text":null,"number":null,"side":null,"list":null,"maybe":null})",
                      R"({"nullable":"null","text":"null","number":"null"})"}) {
        Read<Record>(json, [](const Record& record) {
            EXPECT_EQ(record.nullable, std::nullopt);
            EXPECT_EQ(record.text, "");
            EXPECT_EQ(record.number, 0);
        });
        EXPECT_THAT(log.Entries(), IsEmpty());
    }
    Read<Record>(
        R"({"nullable":null,"number":null})",
        [](const Record& record) {
            EXPECT_EQ(record.nullable, "null");
            EXPECT_EQ(record.number, 0);
        },
        StringNullTreatment::NullToString);
    EXPECT_THAT(log.Texts(LogLevel::Error),
                ElementsAre("Can't parse and match type for field: number with value 'null'"));
    Read<std::vector<NullableString>>(R"(["a",null,"null"])", [](auto& list) {
        EXPECT_THAT(list, ElementsAre("a", std::nullopt, "null"));
    });
}

TEST_F(JsonDeserializerTest, ALeafThatWasNullAndIsSetHasItsNewValue) {
    auto tree = Json::GetPropertyTreeFromJson(R"({"maybe":null,"nullable":null})");
    tree->GetProperty("maybe")->SetValue("7");
    tree->GetProperty("nullable")->SetValue("x");
    Record record;
    Json::DeserializeInto(TypeOf<Record>(), &record, *tree);
    EXPECT_EQ(record.maybe, 7);
    EXPECT_EQ(record.nullable, "x");
}

TEST_F(JsonDeserializerTest, WhatDoesNotFitIsToldAndLeavesTheRest) {
    Read<Record>(R"({"number":"abc","shape":5,"text":{"a":1},"side":2})", [](const Record& record) {
        EXPECT_EQ(record.number, 0);
        EXPECT_EQ(record.shape, nullptr);
        EXPECT_EQ(record.text, "kept");
        EXPECT_EQ(record.side, Side::Right);
    });
    EXPECT_THAT(log.Texts(LogLevel::Error),
                ElementsAre("Can't parse and match type for field: number with value 'abc'",
                            "Can't parse and match type for field: shape with value '5'",
                            "Can't read an object or array as type 'System.String' for field: text"));
    Read<std::vector<int32_t>>(R"([1,"x",3])", [](auto& list) { EXPECT_THAT(list, ElementsAre(1, 0, 3)); });
    EXPECT_THAT(log.Texts(LogLevel::Error),
                ElementsAre("Can't parse and match type for field: array[1] with value 'x'"));
}

TEST_F(JsonDeserializerTest, TheTextNamesTheTypeWithinBounds) {
    struct Case {
        const char* name;
        bool isSquare;
    };
    for (auto [name, isSquare] :
         {Case{"Tests.Square, Tests", true}, Case{"Tests.Square, Tests, Version=1.0.0.0", true},
          Case{"Tests.OldSquare", true}, Case{"Tests.Unknown", false}, Case{"", false},
          Case{"Tests.Unrelated", false}, Case{"Tests.Record", false}}) {
        Read<Record>(std::string(R"({"shape":{"sides":4,"core_InstanceType":")") + name + R"("}})",
                     [=](const Record& record) {
                         ASSERT_TRUE(record.shape);
                         EXPECT_EQ(record.shape->sides, 4);
                         EXPECT_EQ(dynamic_cast<Square*>(record.shape.get()) != nullptr, isSquare) << name;
                     });
    }
    auto tree = Json::GetPropertyTreeFromJson(R"({"core_InstanceType":"Tests.Square","width":2})");
    auto shape = Json::DeserializeFromPropertyTree<Shape>(*tree);
    EXPECT_EQ(dynamic_cast<Square&>(*shape).width, 2);
}

TEST_F(JsonDeserializerTest, TreesAndUntypedValues) {
    auto source = Json::GetPropertyTreeFromJson(R"({"tree":{"a":1}})");
    EXPECT_EQ(Json::DeserializeFromPropertyTree<Record>(*source)->tree, source->GetPropertyTree("tree"));
    Read<Record>(R"({"tree":{"a":1},"maybe":1.5,"anything":{"a":1,"b":null,"c":[true]}})",
                 [](const Record& record) {
                     EXPECT_EQ(Json::GetJsonFromPropertyTree(*record.tree), R"({"a":1})");
                     EXPECT_EQ(record.maybe, 1.5f);
                     auto map = record.anything.As<OrderedMap<std::string, Value>>();
                     EXPECT_EQ(map["a"].As<std::string>(), "1");
                     EXPECT_TRUE(map["b"].IsNull());
                     EXPECT_EQ(map["c"].As<Array<Value>>()[0].As<std::string>(), "true");
                 });
}

TEST_F(JsonDeserializerTest, TheEndIsToldOnceEverythingIsRead) {
    Read<Record>(R"({"list":[1,2]})", [](const Record& record) {
        EXPECT_THAT(record.list, ElementsAre(1, 2)) << "a list is replaced";
        EXPECT_THAT(record.seenAtEnd, ElementsAre(1, 2));
    });
}

TEST_F(JsonDeserializerTest, Collections) {
    Read<std::vector<Value>>(R"([{"a":1},2,"x"])", [](auto& list) {
        ASSERT_EQ(list.size(), 3u);
        EXPECT_EQ(list[0].template As<std::string>(), "2") << "single values come first";
    });
    Read<Array<int32_t, 2>>("[[1,2],[3,4]]", [](auto& table) {
        EXPECT_THAT(table.Lengths(), ElementsAre(2, 2));
        EXPECT_THAT(std::vector(table.begin(), table.end()), ElementsAre(1, 2, 3, 4));
    });
    Read<Array<int32_t, 2>>("[[1,2],[3],5]", [](auto& table) {
        EXPECT_THAT(std::vector(table.begin(), table.end()), ElementsAre(1, 2, 3, 0, 0, 0));
    });
    Read<Array<Array<int32_t>>>("[[1,2],[3]]", [](auto& rows) { EXPECT_THAT(rows[1], ElementsAre(3)); });
    Read<Array<int32_t>>(R"({"1":5,"0":4})", [](auto& array) { EXPECT_THAT(array, ElementsAre(4, 5)); });
    Read<OrderedMap<int32_t, std::string>>(R"({"1":"a","2":"b"})", [](auto& map) {
        EXPECT_EQ(map, (OrderedMap<int32_t, std::string>{{1, "a"}, {2, "b"}}));
    });
    EXPECT_THROW((Json::DeserializeFromString<OrderedMap<int32_t, int32_t>>(R"({"1":1,"01":2})")),
                 ArgumentError);

    std::string holes = "[[1";
    for (int i = 0; i < 100'000; ++i) holes += ",1";
    holes += "]";
    for (int i = 0; i < 100'000; ++i) holes += ",[]";
    holes += "]";
    EXPECT_EQ((Json::DeserializeFromString<Array<int32_t, 2>>(holes).size()), 0u)
        << "short texts make no huge arrays";
}

TEST_F(JsonDeserializerTest, WhatIsReadDoesNotMixWithEarlierValues) {
    Read<Shop>(R"({"stock":{"nail":1},"prices":[{"amount":3}],"best":{"amount":3}})", [](auto& shop) {
        EXPECT_EQ(shop.stock, (OrderedMap<std::string, int32_t>{{"nail", 1}}));
        ASSERT_EQ(shop.prices.size(), 1u);
        EXPECT_EQ(shop.prices[0].tax, 2);
        EXPECT_EQ(shop.best.tax, 2);
    });
}

TEST_F(JsonDeserializerTest, WhatIsWrittenIsReadBack) {
    Record record;
    record.shape = std::make_shared<Shape>();
    record.maybe = -0.25f;
    record.nullable = "€ \"\n";
    auto json = Json::SerializeToString(record);
    EXPECT_EQ(Json::SerializeToString(Json::DeserializeFromString<Record>(json)), json);
}

}  // namespace
