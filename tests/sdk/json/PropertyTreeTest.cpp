#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/core/EngineLog.h"
#include "sdk/json/Exceptions.h"
#include "sdk/json/Json.h"
#include "sdk/json/PropertyTree.h"

using namespace Veltrane;
using Serialization::Json;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::shared_ptr<PropertyTree> Throwing(const char* text) {
    auto tree = std::make_shared<PropertyTree>();
    tree->AddProperty("throwExceptions", text);
    return tree;
}

class PropertyTreeTest : public testing::Test {
protected:
    PropertyTreeTest() { Exceptions::Initialize(Throwing("true")); }

    static std::shared_ptr<PropertyTree> Tree(std::string_view json) {
        return Json::GetPropertyTreeFromJson(json);
    }
    /// Notes what the tree and its values tell.
    void Listen(PropertyTree& tree, std::string name) {
        connections.emplace_back(tree.ObjectChanged.Add([=, this] { told.push_back(name); }));
        for (auto [key, property] : tree.Properties()) {
            connections.emplace_back(
                property->ValueChangedFrom().Add([=, this, key = key](auto& current, auto& previous) {
                    told.push_back(name + key + ":" + previous.value_or("?") + ">" + current.value_or("?"));
                }));
        }
    }

    std::vector<std::string> told;
    std::vector<ScopedConnection> connections;
    LogCapture log;
};

TEST_F(PropertyTreeTest, PathsReachAcrossLevels) {
    auto tree = Tree(R"({"a":{"b":"1","c":{}},"d":"2"})");
    EXPECT_TRUE(tree->ContainsPropertyKey("a/b"));
    EXPECT_TRUE(tree->ContainsKey("a/c"));
    EXPECT_FALSE(tree->ContainsPropertyKey("a/c"));
    EXPECT_FALSE(tree->ContainsPropertyTreeKey("d"));
    EXPECT_EQ(tree->GetProperty("a/b")->Value(), "1");
    EXPECT_EQ(tree->GetPropertyTree("a/c"), tree->GetPropertyTree("a")->GetPropertyTree("c"));
    EXPECT_EQ(tree->GetProperty("x/y"), nullptr);
    EXPECT_THAT(log.Entries(), IsEmpty());
}

TEST_F(PropertyTreeTest, AMissingSubtreeIsToldFromWhereTheSearchFailed) {
    auto tree = Tree(R"({"a":{}})");
    EXPECT_EQ(tree->GetPropertyTree("x/y"), nullptr);
    EXPECT_EQ(tree->GetPropertyTree("a/b/c"), nullptr);
    EXPECT_EQ(tree->GetPropertyTree("plain"), nullptr);
    EXPECT_THAT(log.Texts(LogLevel::Warning),
                ElementsAre("Requested path x/y cannot be resolved in property tree ",
                            "Requested path b/c cannot be resolved in property tree "));
}

TEST_F(PropertyTreeTest, ADefaultMakesTheWayToItsValue) {
    PropertyTree tree;
    Listen(tree, "root");
    auto made = tree.GetProperty("a/b", NullableString("5"));
    EXPECT_EQ(made->Value(), "5");
    EXPECT_TRUE(tree.ContainsPropertyTreeKey("a"));
    EXPECT_EQ(tree.GetProperty("a/b", NullableString("6")), made);
    EXPECT_THAT(told, ElementsAre("root"));
}

TEST_F(PropertyTreeTest, AKeyNamesOneThing) {
    auto tree = Tree(R"({"value":"1","tree":{}})");
    EXPECT_THROW(tree->AddProperty("tree", "x"), ArgumentError);
    EXPECT_THROW(tree->AddPropertyTree("value", std::make_shared<PropertyTree>()), ArgumentError);

    Exceptions::Initialize(Throwing("false"));
    EXPECT_EQ(tree->AddProperty("tree", "x"), nullptr);
    tree->AddPropertyTree("value", std::make_shared<PropertyTree>());
    EXPECT_EQ(Json::GetJsonFromPropertyTree(*tree), R"({"value":"1","tree":{}})");
    EXPECT_THAT(
        log.Texts(LogLevel::Error),
        ElementsAre(
            "Exception has not been thrown! A property with the same key 'tree' already exists in the "
            "property tree. Consider using AddOrUpdateProperty method if you want different behaviour.",
            "Exception has not been thrown! A property tree with the same key 'value' already exists in the "
            "property tree."));
    EXPECT_THROW(tree->AddProperty("value", "2"), ArgumentError)
        << "the map refuses it, whatever the switch says";
}

TEST_F(PropertyTreeTest, EveryEditIsToldOnce) {
    auto tree = Tree(R"({"a":"1"})");
    Listen(*tree, "");
    tree->AddOrUpdateProperty("a", "1");
    EXPECT_THAT(told, ElementsAre(""));
    told.clear();
    tree->AddOrUpdateProperty("a", "2");
    EXPECT_THAT(told, ElementsAre("a:1>2", ""));
    told.clear();
    EXPECT_TRUE(tree->RemoveProperty("a"));
    EXPECT_FALSE(tree->RemoveProperty("a"));
    EXPECT_FALSE(tree->RemovePropertyTree("a"));
    EXPECT_THAT(told, ElementsAre(""));
}

TEST_F(PropertyTreeTest, APatchChangesWhatItNames) {
    struct Case {
        const char *tree, *patch, *merged;
    };
    for (auto& [before, patch, merged] : {
             Case{R"({"a":1,"b":2})", R"({"b":3,"c":4})", R"({"a":1,"b":3,"c":4})"},
             Case{R"({"t":{"a":1,"b":2}})", R"({"t":{"b":3}})", R"({"t":{"a":1,"b":3}})"},
             Case{R"({"t":{"a":1}})", R"({"t":null})", R"({"t":null})"},
             Case{R"({"t":{"a":1}})", R"({"t":5})", R"({"t":{"a":1}})"},
             Case{R"({"a":1})", R"({"a":{"b":2}})", R"({"a":{"b":2}})"},
             Case{R"({"a":1})", R"({"a":null})", R"({"a":null})"},
             Case{R"({"a":1})", R"({"a":"x"})",
                  R"({"a":"x"})"},  // what was a number must not lose its quotes
             Case{R"({"t":{"a":1}})", R"({"t/a":2})", R"({"t":{"a":2}})"},
         }) {
        auto tree = Tree(before);
        tree->Update(*Tree(patch));
        EXPECT_EQ(Json::GetJsonFromPropertyTree(*tree), merged) << before << " + " << patch;
    }
    EXPECT_THAT(
        log.Texts(LogLevel::Warning),
        ElementsAre(
            "The change from PropertyTree to Property is not supported for values other than 'null'!"));
}

TEST_F(PropertyTreeTest, APatchTellsItsChangesWhenAllAreMade) {
    auto tree = Tree(R"({"a":1,"b":1,"t":{"c":1}})");
    Listen(*tree, "");
    Listen(*tree->GetPropertyTree("t"), "t/");
    connections.emplace_back(tree->GetProperty("a")->ValueChanged().Add(
        [&](auto&) { EXPECT_EQ(tree->GetProperty("b")->Value(), "3"); }));
    tree->Update(*Tree(R"({"a":2,"b":3,"t":{"c":1}})"));
    EXPECT_THAT(told, ElementsAre("t/", "a:1>2", "b:1>3", ""));
}

TEST_F(PropertyTreeTest, APatchChangesEverythingWhateverListenersThrow) {
    auto tree = Tree(R"({"a":1,"t":{"b":1},"u":{"c":1}})");
    tree->GetProperty("t/b")->ValueChanged().Add([](auto&) { throw std::runtime_error("listener"); });
    tree->GetPropertyTree("t")->ObjectChanged.Add([] { throw std::runtime_error("listener"); });
    tree->Update(*Tree(R"({"a":2,"t":{"b":2},"u":{"c":2}})"));
    EXPECT_EQ(Json::GetJsonFromPropertyTree(*tree), R"({"a":2,"t":{"b":2},"u":{"c":2}})");
}

}  // namespace
