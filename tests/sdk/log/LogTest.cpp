#include <gtest/gtest.h>
#include <thread>

#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/host/RegisterTypes.h"
#include "sdk/log/Log.h"
#include "sdk/log/LogCategories.h"
#include "sdk/log/LoggerOutputs.h"
#include "tests/support/TestApp.h"

using namespace Veltrane;
using namespace Veltrane::FilteredLogger;

namespace Veltrane::UI {

/// Logs from a place that rules can name.
struct UIService {
    void Show(uint32_t priority = 0) { Log::Info("shown", priority); }
};

}  // namespace Veltrane::UI

namespace {

/// Remembers the texts that all outputs of one type took.
template <int Kind>
class Recorder : public ILoggerOutput {
public:
    Recorder() { ++made; }
    void Log(std::string_view message, uint32_t, Severity, Object*) override { texts.emplace_back(message); }
    static inline std::vector<std::string> texts;
    static inline int made = 0;
};

class CountingOutput : public ILoggerOutput {
public:
    void Log(std::string_view, uint32_t, Severity, Object*) override { ++count; }
    static inline std::atomic<int> count = 0;
};

struct TestConfig : ILoggerOutputConfig {
    const Type* output = &TypeOf<Recorder<0>>();
    Severity filter = EverySeverity;
    std::vector<CategoryConfig> categories;
    bool disablesBuiltIn = true;

    std::vector<CategoryConfig> Categories() const override { return categories; }
    Severity TypeFilter() const override { return filter; }
    const Type* OutputProviderType() const override { return output; }
    bool DisableBuiltInOutput() const override { return disablesBuiltIn; }
};

struct TestLoader : ILoggerOutputConfigLoader {
    TestLoader() { made = this; }
    ConfigRef Load() override { return config; }
    bool AutogenerateCategories() const override { return false; }

    ConfigRef config = std::make_shared<TestConfig>();
    static inline TestLoader* made = nullptr;
};

class LogTest : public testing::Test {
protected:
    LogTest() {
        RegisterCoreTypes(TypeRegistry::Instance());
        TypeRegistry::Instance().Add<Recorder<0>, ILoggerOutput>("Tests.Recorder0");
        TypeRegistry::Instance().Add<Recorder<1>, ILoggerOutput>("Tests.Recorder1");
        TypeRegistry::Instance().Add<CountingOutput, ILoggerOutput>("Tests.CountingOutput");
        Log::Reset();
        Log::Create();
        Log::SetAutogenerateCategories(true);
        Recorder<0>::texts.clear();
        Recorder<1>::texts.clear();
    }
    ~LogTest() override { Log::Reset(); }

    static std::shared_ptr<TestConfig> Add(TestConfig config = {}) {
        auto shared = std::make_shared<TestConfig>(std::move(config));
        Log::AddConfig(shared);
        return shared;
    }
    const std::vector<std::string>& texts = Recorder<0>::texts;
    LogCapture engineLog;
};

using Texts = std::vector<std::string>;

TEST_F(LogTest, BuildsAMessageOnceForEachOutputThatTakesIt) {
    TestConfig errorsOnly, second;
    errorsOnly.filter = Severity::Error;
    second.output = &TypeOf<Recorder<1>>();
    Add(errorsOnly);
    int built = 0;
    auto build = [&] {
        ++built;
        return std::string("built");
    };
    Log::Warning(build);
    EXPECT_EQ(built, 0);
    Log::Error(build);
    EXPECT_EQ(built, 1);
    Add(second);
    Log::Error(build);
    EXPECT_EQ(built, 3);
    EXPECT_EQ(texts, (Texts{"built", "built"}));
    EXPECT_EQ(Recorder<1>::texts, Texts{"built"});
    EXPECT_TRUE(engineLog.Entries().empty());
}

TEST_F(LogTest, FormatsForEveryKindOfCall) {
    Add();
    Log::InfoFormat("{0} :: {1}", "Audio", 3);
    Log::WriteFormat(Severity::Error, 2, nullptr, "{0}", 1.5f);
    EXPECT_EQ(texts, (Texts{"Audio :: 3", "1.5"}));
    EXPECT_THROW(Log::InfoFormat("{1}", 0), FormatError);
}

TEST_F(LogTest, TheMostSpecificRuleDecides) {
    struct Case {
        const char* name;
        std::vector<CategoryConfig> rules;
        uint32_t priority;
        bool isShown;
    };
    const std::vector<Case> cases = {
        {"no rule fits", {{"Veltrane.Audio", Severity::None}}, 0, true},
        {"a namespace is muted", {{"Veltrane.UI", Severity::None}}, 0, false},
        {"a class in it is let through",
         {{"Veltrane.UI", Severity::None}, {"Veltrane.UI.UIService", Severity::All}},
         0,
         true},
        {"a method is muted again",
         {{"Veltrane.UI.UIService", Severity::All}, {"Veltrane.UI.UIService.Show", Severity::Error}},
         0,
         false},
        {"letter case counts", {{"Veltrane.ui", Severity::None}}, 0, true},
        {"too low a priority", {{"Veltrane", Severity::All, 3}}, 2, false},
        {"just the priority", {{"Veltrane", Severity::All, 3}}, 3, true},
    };
    for (auto& each : cases) {
        TestConfig config;
        config.categories = each.rules;
        auto added = Add(config);
        UI::UIService().Show(each.priority);
        EXPECT_EQ(texts.size(), each.isShown) << each.name;
        Log::RemoveConfig(*added);
        Recorder<0>::texts.clear();
    }
}

TEST_F(LogTest, RulesRestWithoutCategories) {
    TestConfig config;
    config.categories = {{"Veltrane.UI", CategoryConfig::EvaluateSeverityFilter(false, true, true)}};
    Add(config);
    UI::UIService().Show();
    EXPECT_TRUE(texts.empty());
    Log::SetAutogenerateCategories(false);
    UI::UIService().Show();
    EXPECT_EQ(texts, Texts{"shown"});
}

TEST_F(LogTest, EachOutputTellsWhetherItWouldTakeAMessage) {
    TestConfig errorsOnly;
    errorsOnly.filter = Severity::Error;
    auto added = Add(errorsOnly);
    auto logger = Logger::OfProcess();
    EXPECT_FALSE(logger->CanDisplayLog(*added, 0, Severity::Info));
    EXPECT_TRUE(logger->CanDisplayLog(*added, 0, Severity::Error));
    EXPECT_TRUE(logger->CanDisplayLog(errorsOnly, 0, Severity::Info));  // this output was never added
}

TEST_F(LogTest, OfTwoRulesWithOneNameTheFirstHolds) {
    TestConfig config;
    config.categories = {{"Veltrane.UI", Severity::None}, {"Veltrane.UI", Severity::All}};
    Add(config);
    ASSERT_EQ(engineLog.Count(LogLevel::Warning), 1u);
    EXPECT_NE(engineLog.Entries()[0].text.find(
                  "' contains duplicate categories:\nVeltrane.UI\nFirst found category"),
              std::string::npos);
    UI::UIService().Show();
    EXPECT_TRUE(texts.empty());
}

TEST_F(LogTest, ConfigurationsReplaceTheBuiltInOutputWhileTheyStay) {
    auto errorsOnly = Add();
    TestConfig additional;
    additional.disablesBuiltIn = false;
    auto made = Recorder<0>::made;
    Add(additional);
    EXPECT_EQ(Recorder<0>::made, made);  // both configurations name the same output

    Log::Info("replaced");
    EXPECT_EQ(texts, (Texts{"replaced", "replaced"}));
    EXPECT_TRUE(engineLog.Entries().empty());

    auto another = Add();
    Log::RemoveConfig(*another);
    Log::Info("still replaced");
    EXPECT_TRUE(engineLog.Entries().empty());

    Log::RemoveConfig(*errorsOnly);
    Log::Info("back");
    EXPECT_EQ(engineLog.Texts(LogLevel::Info), Texts{"back"});
    EXPECT_EQ(texts.size(), 5u);
}

TEST_F(LogTest, WithoutAKnownOutputTheEngineLogIsUsed) {
    for (auto type :
         {static_cast<const Type*>(nullptr), &TypeOf<ILoggerOutput>(), &TypeOf<CategoryConfig>()}) {
        TestConfig config;
        config.output = type;
        auto added = Add(config);
        engineLog.Clear();
        Log::Info("kept");
        EXPECT_EQ(engineLog.Texts(LogLevel::Info), Texts{"kept"});
        Log::RemoveConfig(*added);
    }
}

TEST_F(LogTest, OutputsWriteOnlyWhatHasOneSeverity) {
    testing::internal::CaptureStdout();
    for (auto severity : {Severity::None, Severity::Error, Severity::All}) {
        ConsoleOutput().Log("said", 0, severity, nullptr);
        EngineConsoleOutput().Log("said", 0, severity, nullptr);
    }
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "said\n");
    EXPECT_EQ(engineLog.Entries().size(), 1u);
}

TEST_F(LogTest, AConfigurationIsAddedOnce) {
    auto config = Add();
    Log::AddConfig(config);
    EXPECT_EQ(texts, Texts{"You are trying to load already loaded config."});
}

TEST_F(LogTest, ModulesAddOutputsByRegisteringALoader) {
    TestApp app;
    Log::Info("too early");
    TypeRegistry::Instance().Add<TestLoader, ILoggerOutputConfigLoader>("Tests.TestLoader");
    Log::Create();
    Log::Info("added");
    auto errorsOnly = std::make_shared<TestConfig>();
    errorsOnly->filter = Severity::Error;
    TestLoader::made->LoggerOutputConfigChangedFrom.Raise(errorsOnly, TestLoader::made->config);
    Log::Info("filtered out");
    Log::Error("error");
    EXPECT_EQ(texts, (Texts{"added", "error"}));
}

TEST_F(LogTest, TellsWhetherAMessageWouldBeShown) {
    EXPECT_TRUE(Log::CanDisplayLog(Severity::Info));
    TestConfig config;
    config.filter = static_cast<Severity>(6);
    Add(config);
    EXPECT_FALSE(Log::CanDisplayLog(Severity::Info));
    EXPECT_TRUE(Log::CanDisplayLog(Severity::Warning));
}

TEST_F(LogTest, OutputsChangeWhileOthersLog) {
    TestConfig config;
    config.output = &TypeOf<CountingOutput>();
    config.categories = {{"Veltrane", Severity::All}};
    auto kept = Add(config);
    CountingOutput::count = 0;
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([] {
            for (int n = 0; n < 2000; ++n) Log::InfoFormat("{0}", n);
        });
    }
    for (int n = 0; n < 200; ++n) {
        TestConfig passing;
        passing.output = &TypeOf<ConsoleOutput>();
        passing.filter = Severity::Error;
        Log::RemoveConfig(*Add(passing));
    }
    for (auto& thread : threads) thread.join();
    EXPECT_EQ(CountingOutput::count, 8000);
}

TEST(LogCategoriesTest, AreCutFromTheFunctionName) {
    const std::vector<std::pair<const char*, Texts>> cases = {
        {"void Veltrane::UI::UIService::Show() const",
         {"Veltrane", "Veltrane.UI", "Veltrane.UI.UIService", "Veltrane.UI.UIService.Show"}},
        {"std::map<std::string, std::vector<int> > N::C::M(std::function<void(int)>) &",
         {"N", "N.C", "N.C.M"}},
        {"N::C::C()::<lambda(int)>::<lambda()>", {"N", "N.C", "N.C.C"}},
        {"N::C::~C()", {"N", "N.C", "N.C.~C"}},
        {"N::C<T>::M<int>()::<lambda(auto:11)> [with auto:11 = int]", {"N", "N.C", "N.C.M"}},
        {"void N::{anonymous}::C::M()", {"N", "N.C", "N.C.M"}},
        {"N::C::operator std::string() const", {"N", "N.C", "N.C.operator"}},
        {"bool N::C::operator<(int) const", {"N", "N.C", "N.C.operator"}},
        {"bool N::C::operator()(int) const", {"N", "N.C", "N.C.operator"}},
        {"void (* N::C::M(int))(int)", {"N", "N.C", "N.C.M"}},
        {"static constexpr N::Result N::C::operatorName()", {"N", "N.C", "N.C.operatorName"}},
        {"void GameManager::ReloadLevel()", {"GameManager"}},
        {"int main()", {"main"}},
        {"<lambda()>", {}},
    };
    for (auto& [name, categories] : cases)
        EXPECT_EQ(CategoriesOf(std::string_view(name)), categories) << name;
}

}  // namespace
