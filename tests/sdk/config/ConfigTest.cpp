#include <gmock/gmock.h>

#include "platform/core/Array.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/config/Config.h"
#include "sdk/core/CoreConfigNodes.h"
#include "sdk/host/RegisterTypes.h"
#include "sdk/json/Exceptions.h"
#include "sdk/json/Json.h"

using namespace Veltrane;
using Serialization::Json;
using testing::ElementsAre;

namespace {

struct Wheel {
    std::string name;
    int32_t size = 7;
    static void Describe(TypeBuilder<Wheel>& type) {
        type.Field<&Wheel::name>().Field<&Wheel::size>(Alias{"diameter"});
    }
};

class GarageNode : public ConfigNode {
public:
    std::string_view Key() const override { return "garage"; }

    NullableString owner;
    std::string street;
    int32_t places = 2;
    Wheel spare;
    std::shared_ptr<Wheel> fifth;
    std::vector<int32_t> prices;
    std::vector<std::shared_ptr<Wheel>> wheels;
    Array<int32_t> days{1, 2};
    OrderedMap<std::string, int32_t> stock;
    OrderedMap<int32_t, std::shared_ptr<Wheel>> shelves;

    static void Describe(TypeBuilder<GarageNode>& type) {
        type.Field<&GarageNode::owner>()
            .Field<&GarageNode::street>()
            .Field<&GarageNode::places>()
            .Field<&GarageNode::spare>()
            .Field<&GarageNode::fifth>()
            .Field<&GarageNode::prices>()
            .Field<&GarageNode::wheels>()
            .Field<&GarageNode::days>()
            .Field<&GarageNode::stock>()
            .Field<&GarageNode::shelves>();
    }
};

class ShopNode : public JsonConfigNode {
public:
    int32_t doors = 1;
    static void Describe(TypeBuilder<ShopNode>& type) { type.Field<&ShopNode::doors>(); }
};

class FixedNode : public ConfigNode {
public:
    std::string_view Key() const override { return "fixed"; }
    bool WantsExternalUpdates() const override { return false; }
    int32_t value = 0;
    static void Describe(TypeBuilder<FixedNode>& type) { type.Field<&FixedNode::value>(); }
};

class ConfigTest : public testing::Test {
protected:
    void Load(std::string_view text) {
        config = std::make_shared<Config>(*Json::GetPropertyTreeFromJson(text));
    }
    void Patch(std::string_view text) { config->Update(*Json::GetPropertyTreeFromJson(text)); }

    LogCapture log;
    std::shared_ptr<Config> config;
};

TEST_F(ConfigTest, OneObjectServesAllWhileSomebodyKeepsIt) {
    Load(R"({"garage":{"places":4}})");
    auto garage = config->GetConfigNode<GarageNode>("garage");
    EXPECT_EQ(garage->places, 4);
    EXPECT_EQ(config->GetConfigNode<GarageNode>("garage"), garage);
    garage->places = 5;
    garage = nullptr;
    EXPECT_EQ(config->GetConfigNode<GarageNode>("garage")->places, 4);
}

TEST_F(ConfigTest, AnAbsentSectionReadsAsItsDefaults) {
    Load("{}");
    auto garage = config->GetConfigNode<GarageNode>("garage");
    EXPECT_EQ(garage->places, 2);
    EXPECT_EQ(config->GetConfigNode<GarageNode>("garage"), garage);
    EXPECT_TRUE(
        log.Has(LogLevel::Info, "Could not find property tree data under garage. Defaulting values!"));
}

TEST_F(ConfigTest, ASectionAskedForAsAnotherTypeIsReadAgain) {
    Load(R"({"garage":{"value":3}})");
    auto garage = config->GetConfigNode<GarageNode>("garage");
    EXPECT_EQ(config->GetConfigNode<FixedNode>("garage")->value, 3);
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
}

TEST_F(ConfigTest, ATypesNameIsTheKeyWhicheverModuleItWasIn) {
    TypeRegistry::Instance().InAssembly("Tests");
    TypeRegistry::Instance().Add<ShopNode>("Tests.ShopNode");
    Load(R"({"Tests.ShopNode, Tests":{"doors":2}})");
    EXPECT_EQ(config->GetConfigNode<ShopNode>()->doors, 2);
    Load(R"({"Tests.ShopNodeOther, Old":{"doors":3}, "Tests.ShopNode, Old":{"doors":4}})");
    EXPECT_EQ(config->GetConfigNode<ShopNode>()->doors, 4);
}

TEST_F(ConfigTest, APatchChangesObjectsInPlace) {
    Load(
        R"({"garage":{"owner":"Ann","street":"Main","spare":{"name":"s"},"wheels":[{"name":"a"},{"name":"b"}],
             "prices":[1,2],"stock":{"oil":1,"nuts":2},"shelves":{"1":{"name":"x"},"2":null}}})");
    auto garage = config->GetConfigNode<GarageNode>("garage");
    auto first = garage->wheels[0];
    int told = 0;
    garage->UpdatedExternally.Add([&] {
        ++told;
        EXPECT_EQ(garage->places, 9);  // all values are set before the event is raised
    });
    Patch(R"({"garage":{"owner":"NULL","places":9,"spare":{"diameter":8},"fifth":{"name":"new"},
              "wheels":{"0":{"size":5},"1":null},"prices":{"3":40},"days":{"1":20},
              "stock":{"oil":10,"cups":3},"shelves":{"1":{"size":1},"2":{"name":"y"},"3":{"name":"z"}}}})");
    EXPECT_EQ(told, 1);
    EXPECT_EQ(garage->owner, std::nullopt);
    EXPECT_EQ(garage->street, "Main");
    EXPECT_EQ(garage->spare.name, "s");
    EXPECT_EQ(garage->spare.size, 8);
    ASSERT_TRUE(garage->fifth);
    EXPECT_EQ(garage->fifth->name, "new");
    EXPECT_EQ(garage->wheels[0], first);
    EXPECT_EQ(first->name, "a");
    EXPECT_EQ(first->size, 5);
    EXPECT_EQ(garage->wheels[1], nullptr);
    EXPECT_THAT(garage->prices, ElementsAre(1, 2, 0, 40));
    EXPECT_THAT(garage->days, ElementsAre(1, 20));
    EXPECT_EQ(garage->stock, (OrderedMap<std::string, int32_t>{{"oil", 10}, {"nuts", 2}}));
    EXPECT_EQ(garage->shelves.size(), 2u);
    EXPECT_EQ((*garage->shelves.Find(1))->size, 1);
    ASSERT_TRUE(*garage->shelves.Find(2));
    EXPECT_EQ((*garage->shelves.Find(2))->name, "y");
    EXPECT_EQ(log.Count(LogLevel::Error), 0u);
}

TEST_F(ConfigTest, WhatDoesNotFitIsLoggedAndTheRestHolds) {
    const std::vector<std::pair<const char*, const char*>> cases = {
        {R"({"roof":1})", "Could not find field `roof` for object of type <"},
        {R"({"places":"many"})", "Can't parse and match type for field: places with value 'many'"},
        {R"({"days":{"2":1}})",
         "Dynamic expansion of arrays is not supported through reflection. Array will not be updated!"},
        {R"({"prices":{"-1":1}})", "'-1' is no position"},
        {R"({"prices":{"x":1}})", "'x' is no position"},
        {R"({"prices":{"2000000000":1}})", "'2000000000' is no position"},
        {R"({"prices":{"99999999999999999999":1}})", "'99999999999999999999' is no position"},
    };
    for (auto& [patch, error] : cases) {
        Load(R"({"garage":{"prices":[1]}})");
        auto garage = config->GetConfigNode<GarageNode>("garage");
        log.Clear();
        Patch(R"({"garage":)" + std::string(patch) + "}");
        Patch(R"({"garage":{"street":"Side"}})");
        ASSERT_EQ(log.Count(LogLevel::Error), 1u) << patch;
        EXPECT_EQ(log.Texts(LogLevel::Error)[0].find(error), 0u) << log.Texts(LogLevel::Error)[0];
        EXPECT_EQ(garage->street, "Side");
        EXPECT_THAT(garage->prices, ElementsAre(1));
        EXPECT_THAT(garage->days, ElementsAre(1, 2));
    }
}

class InnerNode : public JsonConfigNode {
public:
    int32_t volume = 7;
    bool isOpen = true;
    bool WantsExternalUpdates() const override { return isOpen; }
    static void Describe(TypeBuilder<InnerNode>& type) { type.Field<&InnerNode::volume>(); }
};

class OuterNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "outer";
    std::string_view Key() const override { return ConfigKey; }

    int32_t count = 5;
    Wheel spare{.name = "default", .size = 3};
    std::vector<int32_t> prices{1, 2};
    InnerNode inner;
    static void Describe(TypeBuilder<OuterNode>& type) {
        type.Field<&OuterNode::count>()
            .Field<&OuterNode::spare>()
            .Field<&OuterNode::prices>()
            .Field<&OuterNode::inner>();
    }
};

TEST_F(ConfigTest, NestedNodesHearOfTheirPatches) {
    TypeRegistry::Instance().Add<InnerNode>("Tests.InnerNode");
    Load(R"({"outer":{"inner":{"volume":1}}})");
    auto outer = config->GetConfigNode<OuterNode>();
    int told = 0;
    outer->inner.UpdatedExternally.Add([&] { ++told; });
    Patch(R"({"outer":{"count":1}})");
    EXPECT_EQ(told, 0);
    Patch(R"({"outer":{"inner":{"volume":2}}})");
    EXPECT_EQ(told, 1);
    EXPECT_EQ(outer->inner.volume, 2);
    outer->inner.isOpen = false;
    Patch(R"({"outer":{"inner":{"volume":3}}})");
    EXPECT_EQ(told, 1);
    EXPECT_EQ(outer->inner.volume, 2);
}

TEST_F(ConfigTest, AListenerThatThrowsKeepsNoOtherNodeAsItWas) {
    Load(R"({"garage":{"places":1},"outer":{"count":1}})");
    auto garage = config->GetConfigNode<GarageNode>("garage");
    auto outer = config->GetConfigNode<OuterNode>();
    garage->UpdatedExternally.Add([] { throw std::runtime_error("listener"); });
    int told = 0;
    garage->UpdatedExternally.Add([&] { ++told; });
    Patch(R"({"garage":{"places":2},"outer":{"count":2}})");
    EXPECT_EQ(outer->count, 2);
    EXPECT_EQ(told, 1);
}

TEST_F(ConfigTest, NullResetsToWhatAFreshNodeHolds) {
    Load(R"({"outer":{"count":6,"spare":{"name":"shipped","size":4},"prices":[3,4,5]}})");
    auto outer = config->GetConfigNode<OuterNode>();
    Patch(R"({"outer":{"count":null,"spare":null,"prices":null}})");
    auto fresh = Json::DeserializeFromPropertyTree<OuterNode>(*config->GetPropertyTree("outer"));
    EXPECT_EQ(outer->count, fresh->count);
    EXPECT_EQ(outer->spare.name, fresh->spare.name);
    EXPECT_EQ(outer->prices, fresh->prices);
    EXPECT_NE(outer->spare.name, "shipped");
}

TEST_F(ConfigTest, ANodeCanRefuseUpdates) {
    Load(R"({"fixed":{"value":1}})");
    auto node = config->GetConfigNode<FixedNode>("fixed");
    node->UpdatedExternally.Add([] { FAIL(); });
    Patch(R"({"fixed":{"value":2}})");
    EXPECT_EQ(node->value, 1);
    EXPECT_EQ(config->GetProperty("fixed/value")->Value(), "2");
}

/// Reads the whole configuration.
struct Town : IPropertyTreeUpdateWatcher, IContainerUpdateWatcher {
    void OwnerPropertyTreeUpdated() override { story += "tree "; }
    void OwnerContainerUpdated() override { story += "container "; }
    static void Describe(TypeBuilder<Town>& type) { type.Field<&Town::name>(); }
    std::string name, story;
};

TEST_F(ConfigTest, AnObjectReadFromTheRootHearsOfChanges) {
    RegisterCoreTypes(TypeRegistry::Instance());
    TypeRegistry::Instance().Add<Town, IPropertyTreeUpdateWatcher, IContainerUpdateWatcher>("Tests.Town");
    Load(R"({"name":"Veltrane","garage":{"places":4}})");
    auto town = config->DeserializePropertyTree<Town>(config);
    EXPECT_EQ(town->name, "Veltrane");
    Patch(R"({"garage":{"places":5}})");
    EXPECT_EQ(town->story, "container tree ");
}

TEST_F(ConfigTest, APatchTurnsTheDiagnosticsSwitch) {
    Load(R"({"diagnostics":{"throwExceptions":true}})");
    auto node = config->GetConfigNode<DiagnosticsConfig>("diagnostics");
    Exceptions::Initialize(config->GetPropertyTree("diagnostics"));
    Patch(R"({"diagnostics":{"throwExceptions":"False"}})");
    EXPECT_FALSE(Exceptions::ThrowsExceptions());
    EXPECT_FALSE(node->throwExceptions);
}

TEST_F(ConfigTest, ObjectsFromBeforeTheStopStayAsTheyAre) {
    Load(R"({"garage":{"places":4}})");
    auto garage = config->GetConfigNode<GarageNode>("garage");
    config->ClearWeakReferences();
    Patch(R"({"garage":{"places":5}})");
    EXPECT_EQ(garage->places, 4);
    EXPECT_EQ(config->GetConfigNode<GarageNode>("garage")->places, 5);
}

}  // namespace
