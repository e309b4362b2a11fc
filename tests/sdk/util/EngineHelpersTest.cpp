#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/resources/Resources.h"
#include "sdk/config/FieldAttributes.h"
#include "sdk/util/CoreModuleInfo.h"
#include "sdk/util/FontUtility.h"
#include "sdk/util/NativeProxyUtility.h"
#include "sdk/util/OperationWait.h"
#include "sdk/util/Performance.h"
#include "sdk/util/Platform.h"
#include "tests/support/TestApp.h"

using namespace Veltrane;
using namespace std::chrono_literals;
using testing::ElementsAre;

namespace {

class EngineHelpersTest : public testing::Test {
protected:
    EngineHelpersTest() {
        Platform::Reset();
        ModuleInfo::CoreModuleInfo::Reset();
    }

    TestApp app;
    LogCapture log;
};

using PlatformTest = EngineHelpersTest;

TEST_F(PlatformTest, ReadsWhatTheBuildLeft) {
    EXPECT_EQ(Platform::Current(), Platform::MissingPlatformFile);
    EXPECT_EQ(Platform::CurrentPlatformName(), "Unknown");
    struct Case {
        const char* text;
        int platform;
        const char* name;
    };
    for (auto [text, platform, name] :
         {Case{"3\n", 3, "Android"}, Case{"none", 0, "Unknown"}, Case{"12", 12, "Nintendo Switch"}}) {
        Platform::Reset();
        Resources::Current().Provide(Platform::PlatformFileResourcePath, text);
        EXPECT_EQ(Platform::Current(), platform);
        EXPECT_EQ(Platform::CurrentPlatformName(), name);
    }
    EXPECT_EQ(Platform::GetPlatformName(5), "WSAPlayer");
    EXPECT_EQ(Platform::GetPlatformName(18), "Unknown");
    EXPECT_EQ(Platform::GetPlatformName(-2), "Unknown");
}

using FontUtilityTest = EngineHelpersTest;

TEST_F(FontUtilityTest, FallsBackToTheDefaultFont) {
    auto font = Font::MakeTestFont();
    using Utility::FontUtility;
    EXPECT_EQ(FontUtility::ValidateText(font, "plain,\ttwo\r\nlines 🚗"), font);
    EXPECT_TRUE(log.Entries().empty());
    EXPECT_EQ(FontUtility::ValidateText(font, "a\uE000"), FontUtility::DefaultFont());
    EXPECT_TRUE(log.Has(LogLevel::Warning, "Unsupported character \uE000 (57344) in text \"a\uE000\""));
}

using OperationWaitTest = EngineHelpersTest;

Routine LoadCity(std::string& order) {
    WaitForSceneLoad city("City", LoadMode::Additive);
    city.ProgressChangedTo.Add([&](float progress) { order += Format("{0}", progress) + ' '; });
    co_yield city;
    order += "loaded ";
    co_yield WaitForSceneUnload("City");
    order += "unloaded ";
    co_yield WaitForSceneUnload("City");
    order += "end";
}

TEST_F(OperationWaitTest, HoldsARoutineUntilTheSceneIsThere) {
    Resources::Current().Provide("scenes/City", R"({"objects": []})");
    auto runner = World::Current().Create("Runner");
    struct Plain : Component {};
    std::string order;
    runner->Add<Plain>()->StartRoutine(LoadCity(order));
    EXPECT_EQ(order, "");
    app.Advance(500ms);
    EXPECT_EQ(order, "0.9 1 loaded unloaded end");
    EXPECT_EQ(log.Count(LogLevel::Error), 2u);  // the last one had nothing to wait for
}

using PerformanceTest = EngineHelpersTest;

TEST_F(PerformanceTest, TellsHowLongSomethingTook) {
    using Diagnostics::Performance;
    Performance::StartExecution("load");
    app.Time().Advance(12'345us);
    Performance::EndExecution("load");
    app.Time().Advance(1s);
    EXPECT_EQ(Performance::TryGetExecutionTimeTicks("load"), 123'450);
    EXPECT_FLOAT_EQ(*Performance::TryGetExecutionTimeSeconds("load"), 0.012345f);
    EXPECT_FALSE(Performance::TryGetExecutionTimeTicks("none"));
    Performance::EndExecution("none");
    EXPECT_THAT(log.Texts(LogLevel::Info),
                ElementsAre("Performance: Execution of \"load\" took 12 ms (123450 ticks)",
                            "Performance: The key \"none\" has not been measured",
                            "Performance: The key \"none\" not being currently measured. ignoring"));
}

using NativeProxyTest = EngineHelpersTest;

struct Receiver : Component {
    void OnCreate() override { componentsAtCreation = Owner().Components().size(); }
    size_t componentsAtCreation = 0;
};
struct Helper : Component {};

TEST_F(NativeProxyTest, MakesOneCompleteReceiverPerName) {
    using Native::NativeProxyUtility;
    AddComponent<Helper>(TypeRegistry::Instance(), "Tests.Helper");
    const Type* more[] = {&TypeOf<Helper>()};
    bool wasActive = true;
    auto proxy = NativeProxyUtility::GetOrAddNativeProxy<Receiver>(
        "Permissions",
        [&](Receiver& receiver, auto all) { wasActive = receiver.Owner().IsActive() || all.size() != 2; },
        more);
    EXPECT_FALSE(wasActive);
    EXPECT_EQ(proxy->componentsAtCreation, 2u);
    EXPECT_EQ(proxy->Owner().Parent()->Name(), "NativeProxyParent");
    EXPECT_EQ(proxy->Owner().InScene(), World::Current().KeptScene().get());
    EXPECT_EQ(NativeProxyUtility::GetOrAddNativeProxy<Receiver>("Permissions"), proxy);
    auto other = NativeProxyUtility::GetOrAddNativeProxy<Receiver>("Other");
    EXPECT_NE(other, proxy);
    EXPECT_EQ(other->Owner().Parent(), proxy->Owner().Parent());

    EXPECT_TRUE(NativeProxyUtility::RemoveNativeProxy<Receiver>("Permissions"));
    EXPECT_FALSE(NativeProxyUtility::RemoveNativeProxy<Receiver>("Permissions"));
    EXPECT_NE(NativeProxyUtility::GetOrAddNativeProxy<Receiver>("Permissions"), proxy);
}

using FieldAttributesTest = EngineHelpersTest;

struct Shape {
    virtual ~Shape() = default;
};
struct Circle : Shape {};
struct Ring : Circle {};

TEST_F(FieldAttributesTest, ListsTheTypesToChooseFrom) {
    auto& types = TypeRegistry::Instance();
    types.Add<Shape>("Tests.Shapes.Shape");
    types.Add<Circle, Shape>("Tests.Shapes.Circle");
    types.Add<Ring, Circle>("Tests.Shapes.Ring");
    TypeSelectorAttribute all(TypeOf<Shape>());
    EXPECT_FALSE(all.AllowSearch);
    EXPECT_THAT(all.Items(), ElementsAre("Tests.Shapes.Circle", "Tests.Shapes.Ring"));
    TypeSelectorAttribute some(TypeOf<Shape>());
    some.IncludeBaseType = some.ShortenTypeNames = true;
    some.ExcludeDerivingFrom = {&TypeOf<Circle>()};
    EXPECT_THAT(some.Items(), ElementsAre("Shape"));
}

TEST_F(FieldAttributesTest, WritesColorsAsTheWebDoes) {
    ColoredHeaderAttribute header{{1, 0.5f, 0, 1}, "Title"};
    EXPECT_EQ(header.HexColor(), "FF8000");
    for (auto text : {"#0080FF", "0080ff", "0080FFFF"}) {
        header.SetHexColor(text);
        EXPECT_EQ(header.HexColor(), "0080FF");
        EXPECT_EQ(header.Color.alpha, 1);
    }
    header.SetHexColor("08F");
    EXPECT_EQ(header.HexColor(), "0088FF");
    header.SetHexColor("no color");
    EXPECT_EQ(header.Color, (Color{0, 0, 0, 1}));
}

using CoreModuleInfoTest = EngineHelpersTest;

TEST_F(CoreModuleInfoTest, ListsTheInstalledModules) {
    using ModuleInfo::CoreModuleInfo;
    Resources::Current().Provide(CoreModuleInfo::ResourceLoadPath,
                                 R"([{"id": "c", "version": "2.1.0/beta/x", "displayName": "core"},
                                     {"id": "a", "version": "abc", "displayName": "Ads"},
                                     {"id": "t", "version": "1.2", "displayName": "Tester"}])");
    std::string names;
    for (auto& module : CoreModuleInfo::ModulesSorted()) names += module.displayName + ' ';
    EXPECT_EQ(names, "Ads core Tester ");
    auto& modules = CoreModuleInfo::Modules();
    EXPECT_EQ(modules.Find("c")->Version().ToString(), "2.1.0");
    EXPECT_EQ(modules.Find("c")->Stream(), "beta");
    EXPECT_EQ(modules.Find("a")->Version().ToString(), "0.0.0");
    EXPECT_EQ(modules.Find("t")->Stream(), std::nullopt);
    EXPECT_TRUE(CoreModuleInfo::HasKey("t"));
    EXPECT_EQ(*CoreModuleInfo::Versions().Find("c"), "2.1.0/beta/x");
}

TEST_F(CoreModuleInfoTest, TellsOnceThatTheListIsMissing) {
    using ModuleInfo::CoreModuleInfo;
    EXPECT_FALSE(CoreModuleInfo::HasKey("c"));
    EXPECT_TRUE(CoreModuleInfo::Modules().empty());
    EXPECT_THAT(log.Texts(LogLevel::Error),
                ElementsAre("[CoreModuleInfo] Could not load resource Core/CoreModuleVersions"));
}

TEST_F(CoreModuleInfoTest, AnIdThatComesTwiceEndsTheReading) {
    using ModuleInfo::CoreModuleInfo;
    Resources::Current().Provide(CoreModuleInfo::ResourceLoadPath,
                                 R"([{"id": "c"}, {"id": "c"}, {"id": "a"}])");
    EXPECT_THROW(CoreModuleInfo::Modules(), ArgumentError);
    EXPECT_EQ(CoreModuleInfo::Modules().size(), 1u);
}

TEST(VersionTest, ReadsAndCompares) {
    for (auto text : {"", "1", "1.", "1.2.3.4.5", "1.-2", "a.b", "1.99999999999"}) {
        EXPECT_FALSE(Version::Parse(text)) << text;
    }
    EXPECT_EQ(Version::Parse("1.2.3.4")->ToString(), "1.2.3.4");
    EXPECT_LT(*Version::Parse("1.9"), *Version::Parse("1.10"));
    EXPECT_LT(*Version::Parse("1.4"), *Version::Parse("1.4.0"));
}

}  // namespace
