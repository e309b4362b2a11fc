#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/core/EngineLog.h"
#include "sdk/json/Exceptions.h"
#include "sdk/json/ReflectionUtility.h"
#include "sdk/json/RegisterValueTypes.h"
#include "sdk/json/SmartProperty.h"

using namespace Veltrane;
using testing::ElementsAre;

namespace {

struct IThing {
    virtual ~IThing() = default;
};
struct AbstractThing : IThing {
    virtual void Act() = 0;
};
struct Thing : AbstractThing {
    void Act() override {}
    static void Describe(TypeBuilder<Thing>& type) { type.FormerlyKnownAs("Tests.Reflection.OldThing"); }
};
struct OtherThing : IThing {
    explicit OtherThing(int32_t number) : number(number) {}
    int32_t number;
    static void Describe(TypeBuilder<OtherThing>& type) { type.Constructor<int32_t>(); }
};

class ReflectionUtilityTest : public testing::Test {
protected:
    ReflectionUtilityTest() {
        auto& types = TypeRegistry::Instance();
        RegisterValueTypes(types);
        types.InAssembly("Tests");
        types.AddInterface<IThing>("Tests.Reflection.IThing");
        types.Add<AbstractThing, IThing>("Tests.Reflection.AbstractThing");
        types.Add<Thing, AbstractThing>("Tests.Reflection.Thing");
        types.Add<OtherThing, IThing>("Tests.Reflection.OtherThing");
        TypeOf<std::vector<Thing>>();
    }
    LogCapture log;
};

TEST_F(ReflectionUtilityTest, FormerNamesCountForStoredData) {
    EXPECT_EQ(ReflectionUtility::GetType("Tests.Reflection.OldThing"), nullptr);
    for (auto name :
         {"Tests.Reflection.Thing", "Tests.Reflection.OldThing", "Tests.Reflection.OldThing, Tests",
          "Tests.Reflection.Thing, Tests, Version=1.2.3.4, Culture=neutral, PublicKeyToken=null"}) {
        EXPECT_EQ(ReflectionUtility::GetTypeIncludingFormerNames(name), &TypeOf<Thing>()) << name;
    }
    EXPECT_EQ(ReflectionUtility::GetTypeIncludingFormerNames(
                  "System.Collections.Generic.List`1[[Tests.Reflection.OldThing, Tests]], mscorlib"),
              &TypeOf<std::vector<Thing>>());
    EXPECT_EQ(ReflectionUtility::GetTypeIncludingFormerNames(
                  "Veltrane.SmartProperty`1[[System.Int32, mscorlib]], Game"),
              &TypeOf<SmartProperty<int32_t>>());
    EXPECT_EQ(ReflectionUtility::GetTypeIncludingFormerNames(""), nullptr);
}

TEST_F(ReflectionUtilityTest, SaysWhyAGenericNameIsUnknown) {
    Exceptions::Initialize(nullptr);
    EXPECT_THROW(ReflectionUtility::GetTypeIncludingFormerNames("Unknown`1[[System.Int32, mscorlib]]"),
                 ArgumentError);
    EXPECT_EQ(ReflectionUtility::GetTypeIncludingFormerNames("Unknown`1[[Tests.Missing, Tests]], Tests"),
              nullptr);
    EXPECT_EQ(ReflectionUtility::GetTypeIncludingFormerNames("Unknown`1[[System.Int32], Tests"), nullptr);
    EXPECT_THAT(log.Texts(LogLevel::Error),
                ElementsAre("Unknown type 'Tests.Missing, Tests' while resolving generic type.",
                            "'Unknown`1[[System.Int32], Tests' is not a valid generic arguments format."));
}

TEST_F(ReflectionUtilityTest, ListsWhatDerivesFromAType) {
    auto found = [](const InheritingTypesFilter& filter) {
        std::vector<std::string> names;
        for (auto type : ReflectionUtility::GetInheritingTypes(TypeOf<IThing>(), filter))
            names.push_back(type->Name());
        return names;
    };
    EXPECT_THAT(found({}), ElementsAre("Thing", "OtherThing"));
    EXPECT_THAT(found({.includeAbstract = true}), ElementsAre("AbstractThing", "Thing", "OtherThing"));
    EXPECT_THAT(found({.includeAbstract = true, .includeInterfaces = true, .includeBaseType = true}),
                ElementsAre("IThing", "AbstractThing", "Thing", "OtherThing"));
    EXPECT_THAT(found({.excludingDerivingFrom = {&TypeOf<AbstractThing>()}}), ElementsAre("OtherThing"));
}

TEST_F(ReflectionUtilityTest, MakesObjectsByName) {
    EXPECT_TRUE(ReflectionUtility::CreateInstance("Tests.Reflection.OldThing"));
    Value number = 5;
    auto made = ReflectionUtility::CreateInstance("Tests.Reflection.OtherThing", {&number, 1});
    EXPECT_EQ(std::static_pointer_cast<OtherThing>(made)->number, 5);
    EXPECT_EQ(ReflectionUtility::CreateInstance("Tests.Missing"), nullptr);
    EXPECT_THROW(ReflectionUtility::CreateInstance("Tests.Reflection.AbstractThing"), NotSupportedError);
}

}  // namespace
