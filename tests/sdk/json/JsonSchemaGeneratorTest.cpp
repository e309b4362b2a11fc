#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/core/TypeRegistry.h"
#include "sdk/json/Json.h"
#include "sdk/json/JsonMarkers.h"
#include "sdk/json/JsonSchemaGenerator.h"
#include "sdk/json/RegisterValueTypes.h"

using namespace Veltrane;
using namespace Veltrane::Serialization;
using testing::ElementsAre;

namespace {

enum class Level { High = 5, Low = 0 };
void DescribeType(TypeBuilder<Level>& type) { type.Row("High", Level::High).Row("Low", Level::Low); }

struct IAction {
    virtual ~IAction() = default;
};
struct Jump : IAction {};
struct Walk : IAction {};

struct Root {
    int32_t a = 0;
    static void Describe(TypeBuilder<Root>& type) { type.Field<&Root::a>(); }
};
struct Leaf : Root {
    std::string b;
    std::vector<float> floats;
    std::vector<std::optional<float>> maybeFloats;
    std::vector<std::optional<int32_t>> maybeNumbers;
    std::shared_ptr<IAction> action;
    std::shared_ptr<Leaf> next;
    Level level = Level::Low;
    static void Describe(TypeBuilder<Leaf>& type) {
        type.Field<&Leaf::b>(HideInInspector())
            .Field<&Leaf::floats>()
            .Field<&Leaf::maybeFloats>()
            .Field<&Leaf::maybeNumbers>()
            .Field<&Leaf::action>()
            .Field<&Leaf::next>()
            .Field<&Leaf::level>();
    }
};

class JsonSchemaGeneratorTest : public testing::Test {
protected:
    JsonSchemaGeneratorTest() {
        auto& types = TypeRegistry::Instance();
        RegisterValueTypes(types);
        types.InAssembly("Tests");
        types.Add<Level>("Tests.Schema.Level");
        types.AddInterface<IAction>("Tests.Schema.IAction");
        types.Add<Jump, IAction>("Tests.Schema.Jump");
        types.Add<Walk, IAction>("Tests.Schema.Walk");
        types.Add<Root>("Tests.Schema.Root");
        types.Add<Leaf, Root>("Tests.Schema.Leaf");
    }
};

TEST_F(JsonSchemaGeneratorTest, IsWrittenLikeEverythingElse) {
    EXPECT_EQ(
        Json::SerializeToString(JsonSchemaGenerator::Generate(TypeOf<Root>())),
        R"({"fields":{"Tests.Schema.Root":{"possibleTypesId":["Tests.Schema.Root"],"title":"Root",)"
        R"("hideInInspector":false,"isGeneric":false}},"types":{"Tests.Schema.Root":{"properties":{"a":)"
        R"({"possibleTypesId":["int"],"title":"a","hideInInspector":false,"isGeneric":false}},)"
        R"("type":"object","assemblyType":"Tests.Schema.Root"},"int":{"type":"integer",)"
        R"("assemblyType":"System.Int32"}}})");
}

TEST_F(JsonSchemaGeneratorTest, DescribesEveryTypeOnce) {
    auto schema = JsonSchemaGenerator::Generate(TypeOf<Leaf>());
    std::vector<std::string> types, properties;
    for (auto [reference, type] : schema.types) types.push_back(reference + " " + type->type);
    EXPECT_THAT(
        types,
        ElementsAre("Tests.Schema.Leaf object", "int integer", "string string", "List<System.Single> array",
                    "float decimal", "List<System.Nullable`1[[System.Single, mscorlib]]> array",
                    "List<System.Nullable`1[[System.Int32, mscorlib]]> array", "Tests.Schema.Jump object",
                    "Tests.Schema.Walk object", "Tests.Schema.Level enum"));
    auto& leaf = dynamic_cast<const ComplexSchemaTypeDefinition&>(*schema.GetTypeDefinition(TypeOf<Leaf>()));
    for (auto [name, property] : leaf.properties) properties.push_back(name);
    EXPECT_THAT(properties,
                ElementsAre("a", "b", "floats", "maybeFloats", "maybeNumbers", "action", "next", "level"))
        << "the base's first";

    auto action = schema.GetFieldDefinition("action", &TypeOf<Leaf>());
    EXPECT_TRUE(action->isGeneric);
    EXPECT_THAT(action->possibleTypes, ElementsAre(&TypeOf<Jump>(), &TypeOf<Walk>()));
    EXPECT_TRUE(schema.GetFieldDefinition("b", &TypeOf<Leaf>())->hideInInspector);
    EXPECT_THAT(schema.GetFieldDefinition("", &TypeOf<std::vector<float>>())->possibleTypesId,
                ElementsAre("float"));

    using Actions = std::vector<std::shared_ptr<IAction>>;
    auto actions = JsonSchemaGenerator::Generate(TypeOf<Actions>());
    EXPECT_THAT(actions.GetFieldDefinition("", &TypeOf<Actions>())->possibleTypes,
                ElementsAre(&TypeOf<Jump>(), &TypeOf<Walk>()));
    EXPECT_EQ(schema.GetFieldDefinition("missing", &TypeOf<Leaf>()), nullptr);

    auto& level = dynamic_cast<const EnumSchemaTypeDefinition&>(*schema.GetTypeDefinition(TypeOf<Level>()));
    EXPECT_EQ(Json::SerializeToString(level.values), R"({"Low":"0","High":"5"})");
}

}  // namespace
