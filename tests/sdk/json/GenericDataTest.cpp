#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/core/Clock.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/json/Decimal.h"
#include "sdk/json/GenericDataBuilder.h"
#include "sdk/json/Json.h"
#include "sdk/json/JsonMarkers.h"
#include "sdk/json/LegacyGenericData.h"
#include "sdk/json/RegisterValueTypes.h"

using namespace Veltrane;
using namespace Veltrane::Serialization;
using testing::ElementsAre;

namespace {

enum class Mode : int32_t { Off = 0, On = 2 };
void DescribeType(TypeBuilder<Mode>& type) { type.Row("Off", Mode::Off).Row("On", Mode::On); }

struct IReward {
    virtual ~IReward() = default;
};
struct Coins : IReward {
    int32_t amount = 5;
    bool isDouble = true;
    char16_t sign = u'A';
    Mode mode = Mode::On, named = Mode::On;
    TimeSpan delay{std::chrono::seconds(1)};
    static void Describe(TypeBuilder<Coins>& type) {
        type.Field<&Coins::amount>(Alias{"sum"})
            .Field<&Coins::isDouble>()
            .Field<&Coins::sign>()
            .Field<&Coins::mode>()
            .Field<&Coins::named>(SerializeToJsonAsString())
            .Field<&Coins::delay>();
    }
};

struct Node : IGenericDataProvider {
    int32_t plain = 1;
    std::shared_ptr<IReward> reward;
    std::vector<std::shared_ptr<IReward>> rewards;
    OrderedMap<std::string, std::shared_ptr<IReward>> byName;
    std::shared_ptr<Coins> marked;
    std::vector<std::string> texts;
    Value anything;
    std::function<void()> callback;

    static void Describe(TypeBuilder<Node>& type) {
        type.Field<&Node::plain>()
            .Field<&Node::reward>()
            .Field<&Node::rewards>(GenericObject())
            .Field<&Node::byName>(GenericObject())
            .Field<&Node::marked>(GenericObject())
            .Field<&Node::texts>(DontSerializeToJson())
            .Field<&Node::anything>(DontSerializeToJson())
            .Field<&Node::callback>();
    }

    std::shared_ptr<PropertyTree> data = std::make_shared<PropertyTree>();
    std::shared_ptr<PropertyTree> GenericData() override { return data; }
    void MarkDirty() override {}
    void UpdateIfDirty() override {}
    std::shared_ptr<PropertyTree> GetGenericData(std::string_view path) override {
        return data->GetPropertyTree(path);
    }
    std::shared_ptr<PropertyTree> GetOrCreateGenericData(std::string_view path) override {
        return GetGenericData(path);
    }
};

class GenericDataTest : public testing::Test {
protected:
    GenericDataTest() {
        auto& types = TypeRegistry::Instance();
        RegisterValueTypes(types);
        types.InAssembly("Tests");
        types.AddInterface<IReward>("Tests.IReward");
        types.Add<Coins, IReward>("Tests.Coins");
        types.Add<Node, IGenericDataProvider>("Tests.Node");
    }
    static std::string Written(Node& node, std::string_view data) {
        node.data = Json::GetPropertyTreeFromJson(data);
        return Json::SerializeToString(node);
    }
    LogCapture log;
};

TEST_F(GenericDataTest, MissingMembersAreWrittenFromIt) {
    Node node;
    EXPECT_EQ(Written(node, R"({"reward":{"core_InstanceType":"Tests.Coins","mode":{"core_InstanceValue":"2"},
                                          "named":{"core_InstanceValue":"2"},"amount":{"core_InstanceValue":""},
                                          "isDouble":{},"sign":{},"other":{}}})"),
              R"({"plain":1,"reward":{"core_InstanceType":"Tests.Coins","sum":0,"isDouble":false,"sign":"0",)"
              R"("mode":2,"named":"On"},"rewards":null,"byName":null,"marked":null})");
    EXPECT_EQ(Written(node, R"({"reward":{"amount":{"core_InstanceValue":"5"}}})"),
              R"({"plain":1,"reward":null,"rewards":null,"byName":null,"marked":null})")
        << "an object without its type cannot be read back";
    node.reward = std::make_shared<Coins>();
    EXPECT_THAT(Written(node, R"({"reward":{"core_InstanceType":"Tests.Coins"}})"),
                testing::HasSubstr(R"("sum":5)"))
        << "a value that is there comes first";
}

TEST_F(GenericDataTest, WhatIsBuiltFromAnObjectIsWrittenAgain) {
    Node node;
    node.rewards = {std::make_shared<Coins>(), nullptr};
    node.byName.Add("first", std::make_shared<Coins>());
    node.marked = std::make_shared<Coins>();
    GenericDataBuilder::FillGenericDataForObject(node, TypeOf<Node>(), &node);
    auto coins = std::string(
        R"({"core_InstanceType":"Tests.Coins, Tests","sum":5,"isDouble":true,"sign":"65","mode":2,"named":"On",)"
        R"("delay":"00:00:01"})");
    EXPECT_EQ(Json::SerializeToString(node), R"({"plain":1,"reward":null,"rewards":[)" + coins +
                                                 R"(,null],"byName":{"first":)" + coins + R"(},"marked":)" +
                                                 coins + "}");
    EXPECT_THAT(log.Texts(LogLevel::Warning), ElementsAre("Array element is null"));
    EXPECT_EQ(Json::GetJsonFromPropertyTree(*node.data->GetPropertyTree("rewards/1")), "{}");
}

TEST_F(GenericDataTest, OnlyProvidersHaveIt) {
    struct Plain {
        int32_t before = 1, generic = 2;
        static void Describe(TypeBuilder<Plain>& type) {
            type.Field<&Plain::generic>(GenericObject()).Field<&Plain::before>();
        }
    };
    EXPECT_EQ(Json::SerializeToString(Plain()), R"({"before":1})");
    EXPECT_THAT(log.Texts(LogLevel::Error), ElementsAre("Could not serialize generic data of the generic"));
}

TEST_F(GenericDataTest, FieldsHoldWhatTheyCan) {
    auto support = [](std::string_view name) {
        return GenericDataBuilder::GetSerializationSupportForField(*TypeOf<Node>().FindField(name));
    };
    EXPECT_EQ(support("plain"), SerializationSupport::Engine);
    EXPECT_EQ(support("texts"), SerializationSupport::Engine);
    EXPECT_EQ(support("marked"), SerializationSupport::Engine);
    EXPECT_EQ(support("reward"), SerializationSupport::CoreGeneric);
    EXPECT_EQ(support("rewards"), SerializationSupport::CoreGeneric);
    EXPECT_EQ(support("byName"), SerializationSupport::CoreGeneric);
    EXPECT_EQ(support("anything"), SerializationSupport::None);
    EXPECT_EQ(support("callback"), SerializationSupport::None);
}

struct Legacy : ILegacyGenericDataProvider {
    std::vector<GenericObjectNode> roots, all;
    const std::vector<GenericObjectNode>& RootGenericObjects() const override { return roots; }
    const std::vector<GenericObjectNode>& GenericObjects() const override { return all; }
};

TEST_F(GenericDataTest, TheOlderNodeListBecomesATree) {
    Legacy legacy;
    GenericObjectNode root{
        "1", "offer/reward", "", "Tests.Coins", {{"amount", "2"}, {"", "2"}, {"type", "2"}, {"x", "9"}}};
    GenericObjectNode leaf{"2", "", R"({"a":5,"type":"t","b":{"c":1}})", "", {}};
    GenericObjectNode ring{"3", "ring", "", "", {{"again", "3"}, {"and again", "3"}}};
    legacy.roots = {root, {"4", "empty", "", "", {}}};
    legacy.all = {root, leaf, ring};
    auto value = R"({"type":"t","b":{"c":{"core_InstanceValue":1}},"a":{"core_InstanceValue":5}})";
    EXPECT_EQ(Json::GetJsonFromPropertyTree(
                  *LegacyGenericDataConverter::ConvertLegacyGenericDataToContainer(legacy)),
              Format(R"({{"offer":{{"reward":{{"core_InstanceType":"Tests.Coins","amount":{0},"1":{0}}}}}}})",
                     value));
    legacy.roots = {ring};
    EXPECT_TRUE(LegacyGenericDataConverter::ConvertLegacyGenericDataToContainer(legacy)) << "rings end";
}

}  // namespace
