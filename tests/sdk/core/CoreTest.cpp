#include <gmock/gmock.h>
#include <optional>
#include <thread>

#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/config/Config.h"
#include "sdk/config/ConfigTools.h"
#include "sdk/core/BackRequest.h"
#include "sdk/core/Core.h"
#include "sdk/core/RemoteConfigHandler.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/core/StateService.h"
#include "sdk/host/LoggerConfigurator.h"
#include "sdk/host/RegisterTypes.h"
#include "sdk/json/RegisterValueTypes.h"
#include "sdk/log/Log.h"
#include "sdk/util/ThreadUtility.h"
#include "tests/support/TestApp.h"

using namespace Veltrane;
using testing::ElementsAre;
using testing::IsEmpty;

namespace Tests {

std::vector<std::string> story;  ///< what the services do, in order

/// Behaviour of a test's services by name.
std::set<std::string> failing, throwing, waiting, dropping, throwingLater;

class IEngine : public virtual ICoreService {
public:
    static void Describe(TypeBuilder<IEngine>& type) {
        type.With(ServiceTypeKeyAttribute{"servicesFacade/servicesConfig/engineType", "Tests.Engine"})
            .With(ServiceInitializationConfigurationAttribute{true});
    }
};

class IRadio : public virtual ICoreService {
public:
    static void Describe(TypeBuilder<IRadio>& type) { type.With(ServiceIdentifyingTypeAttribute()); }
};

/// Adds its starts and stops to `story`.
template <class T>
class Teller : public AsyncCoreService {
public:
    ~Teller() override {
        --living;
        Core::SharedServices();  // a service that is being destroyed may still ask for others
    }
    static inline int living = 0;
    /// Reports how the start went, while the SDK waits for it.
    static inline std::function<void(bool)> report;

protected:
    Teller() { ++living; }
    void Initialize(std::function<void(bool)> callback) override {
        story.push_back(T::Name);
        if (throwing.contains(T::Name)) throw std::runtime_error("It broke.");
        if (dropping.contains(T::Name)) return;
        if (throwingLater.contains(T::Name)) {
            MainThread::Current().PostAfter(1, [callback] { throw std::runtime_error("It broke later."); });
        } else if (waiting.contains(T::Name)) {
            report = std::move(callback);
        } else {
            callback(!failing.contains(T::Name));
        }
    }
    void Deinitialize(std::function<void()> callback) override {
        story.push_back(std::string("no ") + T::Name);
        callback();
    }
};

struct Engine : Teller<Engine>, IEngine {
    static constexpr const char* Name = "Engine";
    static void Describe(TypeBuilder<Engine>& type) { type.With(RequiredServicesAttribute()); }
};
struct QuietEngine : Teller<QuietEngine>, IEngine {
    static constexpr const char* Name = "QuietEngine";
    static void Describe(TypeBuilder<QuietEngine>& type) { type.With(RequiredServicesAttribute()); }
};

/// Registered as IRadio. Starts after Wheels, if that exists.
struct Radio : Teller<Radio>, IRadio {
    static constexpr const char* Name = "Radio";
    static void Describe(TypeBuilder<Radio>& type);
};
struct BetterRadio : Radio {};
struct OtherRadio : Teller<OtherRadio>, IRadio {
    static constexpr const char* Name = "OtherRadio";
    static void Describe(TypeBuilder<OtherRadio>& type) { type.With(RequiredServicesAttribute()); }
};

/// Declares no dependencies, so it starts after all services with a key.
struct Wheels : Teller<Wheels> {
    static constexpr const char* Name = "Wheels";
};

struct Driver : Teller<Driver> {
    static constexpr const char* Name = "Driver";
    static void Describe(TypeBuilder<Driver>& type) {
        type.With(RequiredServicesAttribute::Of<IEngine, IRadio>());
    }
};
void Radio::Describe(TypeBuilder<Radio>& type) {
    type.With(RequiredServicesAttribute::Of<IEngine>())
        .With(InitializeAfterServicesAttribute{{"Tests.Wheels", "Tests.Nobody"}});
}

/// Starts synchronously: it is ready when Initialize() returns.
struct Horn : CoreService {
    static void Describe(TypeBuilder<Horn>& type) { type.With(RequiredServicesAttribute()); }
    void Initialize() override {
        story.push_back("Horn");
        if (throwing.contains("Horn")) throw std::runtime_error("It broke.");
    }
    void Deinitialize() override { story.push_back("no Horn"); }
};

/// Registered without its base.
struct Baseless : Teller<Baseless> {
    static constexpr const char* Name = "Baseless";
};

struct Hen : Teller<Hen> {
    static constexpr const char* Name = "Hen";
    static void Describe(TypeBuilder<Hen>& type) { type.With(RequiredServicesAttribute{{"Tests.Egg"}}); }
};
struct Egg : Teller<Egg> {
    static constexpr const char* Name = "Egg";
    static void Describe(TypeBuilder<Egg>& type) { type.With(RequiredServicesAttribute{{"Tests.Hen"}}); }
};

class RemoteHandler : public Initialization::IRemoteConfigHandler {
public:
    bool IsAwaitable() const override { return isAwaitable; }
    void Initialize(std::function<void()> callback) override {
        story.push_back("handler");
        ready = std::move(callback);
    }
    void Deinitialize(std::function<void()> callback) override {
        story.push_back("no handler");
        callback();
    }
    static inline std::function<void()> ready;
    static inline bool isAwaitable = true;
};

class StateDouble : public CoreService, public States::IStateService {
public:
    static void Describe(TypeBuilder<StateDouble>& type) { type.With(RequiredServicesAttribute()); }
    void StartUp() override { story.push_back("states started"); }
    void ShutDown(std::function<void()> callback) override {
        story.push_back("states stopped");
        callback();
    }
    void ProcessBackRequest() override { story.push_back("states go back"); }
    bool IsStarted() const override { return true; }
    bool IsShuttingDown() const override { return false; }
    bool IsSwitchingState() const override { return false; }
    void EnterState(const std::string&) override {}
    void ExitState(States::IState&) override {}
    Signal<>& StartSucceeded() override { return startSucceeded; }
    Signal<States::IState*, States::IState*>& ActiveStateChanged() override { return activeStateChanged; }

private:
    void Initialize() override {}
    void Deinitialize() override {}
    Signal<> startSucceeded;
    Signal<States::IState*, States::IState*> activeStateChanged;
};

class PluginsDouble : public CoreService,
                      public Plugins::IPluginsService,
                      public Plugins::ISystem,
                      public Plugins::ITracking,
                      public Plugins::IConfig {
public:
    static void Describe(TypeBuilder<PluginsDouble>& type) { type.With(RequiredServicesAttribute()); }
    static inline std::string remotePatch;
    Plugins::ISystem& System() override { return *this; }
    Plugins::ITracking& Tracking() override { return *this; }
    Plugins::IConfig& Config() override { return *this; }
    void LogEvent(std::string_view name) override { story.emplace_back(name); }
    std::string GetParameter(std::string_view key, std::string_view defaultValue) override {
        return key == "CORE_CONFIG_DIFF" ? remotePatch : std::string(defaultValue);
    }

private:
    void Initialize() override {}
    void Deinitialize() override {}
};

class WindowsDouble : public CoreService, public UI::IFocusedWindows, public UI::IBackRequestHandler {
public:
    static void Describe(TypeBuilder<WindowsDouble>& type) { type.With(RequiredServicesAttribute()); }
    static inline bool handles = true;
    UI::IBackRequestHandler* FocusedBackRequestHandler() const override {
        return handles ? const_cast<WindowsDouble*>(this) : nullptr;
    }
    void ProcessBackRequest() override { story.push_back("window goes back"); }
    void HideFocusedWindow() override { story.push_back("window hides"); }

private:
    void Initialize() override {}
    void Deinitialize() override {}
};

void Register(TypeRegistry& types) {
    types.AddInterface<IEngine, ICoreService>("Tests.IEngine");
    types.AddInterface<IRadio, ICoreService>("Tests.IRadio");
    types.Add<Driver, AsyncCoreService>("Tests.Driver");
    types.Add<Wheels, AsyncCoreService>("Tests.Wheels");
    types.Add<Radio, AsyncCoreService, IRadio>("Tests.Radio");
    types.Add<BetterRadio, Radio>("Tests.BetterRadio");
    types.Add<OtherRadio, AsyncCoreService, IRadio>("Tests.OtherRadio");
    types.Add<Engine, AsyncCoreService, IEngine>("Tests.Engine");
    types.Add<QuietEngine, AsyncCoreService, IEngine>("Tests.QuietEngine");
    types.Add<Horn, CoreService>("Tests.Horn");
    types.Add<Baseless>("Tests.Baseless");
    types.Add<Hen, AsyncCoreService>("Tests.Hen");
    types.Add<Egg, AsyncCoreService>("Tests.Egg");
    types.Add<RemoteHandler, Initialization::IRemoteConfigHandler>("Tests.RemoteHandler");
    types.Add<StateDouble, CoreService, States::IStateService>("Tests.StateDouble");
    types.Add<PluginsDouble, CoreService, Plugins::IPluginsService>("Tests.PluginsDouble");
    types.Add<WindowsDouble, CoreService>("Tests.WindowsDouble");
}

ServiceSlot<IEngine> engineSlot;

}  // namespace Tests

using namespace Tests;

namespace {

class CoreTest : public testing::Test {
protected:
    CoreTest() {
        RegisterValueTypes(TypeRegistry::Instance());
        RegisterCoreTypes(TypeRegistry::Instance());
        Register(TypeRegistry::Instance());
        Begin<IEngine, Driver, Wheels, Radio, Engine>();
    }
    ~CoreTest() override { Core::Reset(); }

    /// Simulates a new process in which only these services exist.
    template <class... Services>
    void Begin(std::string facade = "\"initializeCoreAutomatically\":false") {
        Core::Reset({&TypeOf<Services>()...});
        Resources::Current().Provide("Core/config", "{\"servicesFacade\":{" + facade + "}}");
        log.Clear();
        story.clear();
        failing.clear();
        throwing.clear();
        waiting.clear();
        dropping.clear();
        throwingLater.clear();
    }
    void Start() {
        Core::Initialize([this](bool succeeded) { results.push_back(succeeded); });
    }
    void TellEvents() {
        Core::WillInitialize.Add([] { story.push_back("WillInitialize"); });
        Core::InitializationSucceeded.Add([] { story.push_back("InitializationSucceeded"); });
        Core::InitializationFailed.Add([] { story.push_back("InitializationFailed"); });
        Core::WillDeinitialize.Add([] { story.push_back("WillDeinitialize"); });
        Core::Deinitialized.Add([] { story.push_back("Deinitialized"); });
    }

    TestApp app;
    LogCapture log;
    std::vector<bool> results;
};

TEST_F(CoreTest, ServicesStartAfterWhatTheyDependOnAndStopInReverse) {
    Start();
    EXPECT_THAT(story, ElementsAre("Engine", "Wheels", "Radio", "Driver"));
    EXPECT_THAT(results, ElementsAre(true));
    EXPECT_TRUE(Core::IsInitialized());
    EXPECT_EQ(engineSlot, Core::GetService<IEngine>());
    EXPECT_TRUE(engineSlot);
    EXPECT_TRUE(log.Has(LogLevel::Info, "Will initialize service asynchronously: IRadio"));
    EXPECT_TRUE(log.Has(LogLevel::Info, "'Core' initialization finished with success."));

    story.clear();
    Core::Deinitialize();
    EXPECT_THAT(story, ElementsAre("no Driver", "no Radio", "no Wheels", "no Engine"));
    EXPECT_FALSE(Core::IsInitialized());
    EXPECT_FALSE(engineSlot);
    EXPECT_FALSE(Core::Config);
    EXPECT_FALSE(Core::GetService<IRadio>());
    app.Advance(std::chrono::milliseconds(20));
    EXPECT_EQ(Engine::living, 0);
}

TEST_F(CoreTest, AServiceThatDropsItsCallbackHasFailedToStart) {
    using namespace std::chrono_literals;
    for (auto names : {&dropping, &throwingLater}) {
        Begin<IEngine, Driver, Wheels, Radio, Engine>();
        *names = {"Wheels"};  // no other service requires Wheels
        Start();
        app.Advance(2s);
        EXPECT_THAT(story, ElementsAre("Engine", "Wheels", "Radio", "Driver"));

        Begin<IEngine, Driver, Wheels, Radio, Engine>();
        *names = {"Engine"};  // other services require Engine
        Start();
        app.Advance(2s);
        EXPECT_THAT(story, ElementsAre("Engine"));
        EXPECT_FALSE(Core::IsInitializing());
    }
    EXPECT_THAT(results, ElementsAre(true, false, true, false));
}

TEST_F(CoreTest, WhoKeepsTheSdkWaitingIsNamed) {
    using namespace std::chrono_literals;
    waiting = {"Radio"};
    Start();
    app.Advance(9s);
    EXPECT_THAT(log.Texts(LogLevel::Warning), IsEmpty());
    app.Advance(2s);
    EXPECT_THAT(log.Texts(LogLevel::Warning), ElementsAre(testing::HasSubstr("'Tests.Radio'")));
    Radio::report(true);
    Radio::report(false);  // only the first answer counts
    EXPECT_THAT(results, ElementsAre(true));
}

/// The behaviour host, which delivers such calls later, hasn't started yet.
TEST_F(CoreTest, TheRemoteConfigurationMayComeFromAnotherThread) {
    Begin<IEngine, Engine>(R"("initializeCoreAutomatically":false,"waitForRemoteConfig":true,
                              "remoteConfigHandlerTypeName":"Tests.RemoteHandler")");
    Start();
    std::thread([] { Utility::ThreadUtility::ExecuteOnMainThread([] { RemoteHandler::ready(); }); }).join();
    EXPECT_THAT(results, IsEmpty());
    app.Advance(std::chrono::milliseconds(20));
    EXPECT_THAT(results, ElementsAre(true));
}

/// The SDK must neither wait for ever nor end the program.
TEST_F(CoreTest, ADroppedRemoteConfigurationDelaysNothing) {
    using namespace std::chrono_literals;
    Begin<IEngine, Engine>(R"("initializeCoreAutomatically":false,"waitForRemoteConfig":true,
                              "remoteConfigHandlerTypeName":"Tests.RemoteHandler")");
    Start();
    EXPECT_TRUE(Core::IsInitializing());
    RemoteHandler::ready = nullptr;
    app.Advance(1s);
    EXPECT_THAT(results, ElementsAre(true));
}

TEST_F(CoreTest, TheConfigurationChoosesImplementations) {
    Begin<IEngine, Engine, QuietEngine, Driver, Radio>(
        R"("initializeCoreAutomatically":false,"servicesConfig":{"engineType":"Tests.QuietEngine"})");
    Start();
    EXPECT_THAT(story, ElementsAre("QuietEngine", "Radio", "Driver"));

    // This is what remains of a patch that was taken back.
    Begin<IEngine, Engine, QuietEngine>(
        R"("initializeCoreAutomatically":false,"servicesConfig":{"engineType":null})");
    Start();
    EXPECT_THAT(story, ElementsAre("Engine"));
}

TEST_F(CoreTest, AServiceIsKnownByItsBasesInterface) {
    Begin<IEngine, Engine, Driver, BetterRadio>();
    Start();
    EXPECT_THAT(story, ElementsAre("Engine", "Radio", "Driver"));
    EXPECT_THAT(results, ElementsAre(true));
}

TEST_F(CoreTest, AServiceThatWasRegisteredWithoutItsBaseIsNamed) {
    Begin<IEngine, Engine, Baseless>();
    Start();
    EXPECT_THAT(story, ElementsAre("Engine"));
    EXPECT_THAT(log.Texts(LogLevel::Warning), ElementsAre(testing::HasSubstr("'Tests.Baseless'")));
}

TEST_F(CoreTest, NothingThatAPatchPutsInPlaceOfServiceNamesKeepsItFromStarting) {
    for (auto patch : {R"({"servicesFacade":{"servicesConfig":{"engineType":{"a":1}}}})",
                       R"({"servicesFacade":{"servicesConfig":[1,2]}})", R"({"servicesFacade":null})",
                       R"({"servicesFacade/servicesConfig":{"engineType":[7]}})"}) {
        for (auto next : {R"({"other":1})", R"({"servicesFacade":{"waitForRemoteConfig":false}})"}) {
            Begin<IEngine, Engine, Driver, Radio>();
            ConfigTools::ApplyPatch(patch);
            Begin<IEngine, Engine, Driver, Radio>();
            Start();
            EXPECT_THAT(story, ElementsAre("Engine", "Radio", "Driver")) << patch;

            Begin<IEngine, Engine, Driver, Radio>();
            ConfigTools::ApplyPatch(next);
            Start();
            EXPECT_THAT(story, ElementsAre("Engine", "Radio", "Driver")) << patch << next;
            ConfigTools::DeleteLastConfigPatch();
        }
    }
    EXPECT_THAT(results, testing::Each(true));
}

/// The server sends the same patch at each start.
class PatchTrialTest : public CoreTest {
protected:
    void BeginAndStart() {
        Begin<IEngine, Engine, QuietEngine, Driver, Radio>();
        failing = {"QuietEngine"};
        Start();
    }
    static void Send(const std::string& engineType) {
        ConfigTools::ApplyPatch(R"({"servicesFacade/servicesConfig/engineType":")" + engineType + "\"}");
    }
};

TEST_F(PatchTrialTest, AStartThatFailsIsRepeatedWithoutThePatch) {
    for (auto type : {"Tests.QuietEngine", "Tests.Nobody"}) {
        for (int i = 0; i < 4; ++i) {
            Send(type);
            BeginAndStart();
            EXPECT_EQ(std::ranges::count(story, "QuietEngine"),
                      i == 0 && type == std::string("Tests.QuietEngine"));
            EXPECT_EQ(Core::GetService<IEngine>(), Core::GetService<Engine>());
        }
    }
    EXPECT_THAT(results, testing::AllOf(testing::SizeIs(8), testing::Each(true)));
}

TEST_F(PatchTrialTest, APatchWithWhichTheProcessEndedIsRefusedUntilTheProgramChanges) {
    Send("Tests.QuietEngine");
    ConfigTools::ResetConfigCache();
    ConfigTools::LoadConfig();  // the process ends here, after it has loaded the patch
    for (int i = 0; i < 3; ++i) {
        BeginAndStart();
        EXPECT_THAT(story, ElementsAre("Engine", "Radio", "Driver"));
        Send("Tests.QuietEngine");
    }
    ConfigTools::ConfigHash = "another program";
    BeginAndStart();
    Send("Tests.QuietEngine");
    EXPECT_EQ(Core::Config->GetProperty("servicesFacade/servicesConfig/engineType")->Value(),
              "Tests.QuietEngine");
    ConfigTools::DeleteLastConfigPatch();
    ConfigTools::ConfigHash = "";
}

/// A patch may break something that the game uses only some seconds after the start.
TEST_F(PatchTrialTest, APatchHasToBearSomeSecondsOfPlay) {
    struct {
        const char* name;
        std::function<void()> play;
        bool isKept;
    } cases[] = {{"crash", [&] { app.Advance(std::chrono::seconds(3)); }, false},
                 {"play", [&] { app.Advance(std::chrono::seconds(25)); }, true},
                 {"pause", [&] { app.NotifyPause(true), app.NotifyPause(false); }, true}};
    for (auto& [name, play, isKept] : cases) {
        Send("Tests.QuietEngine");
        Begin<IEngine, Engine, QuietEngine, Driver, Radio>();
        Start();
        app.Advance(std::chrono::milliseconds(20));
        play();
        Begin<IEngine, Engine, QuietEngine, Driver, Radio>();
        Start();
        EXPECT_EQ(story.front() == "QuietEngine", isKept) << name;
        ConfigTools::ConfigHash = name;  // as after an update: another program version tries the patch again
        Begin<IEngine, Engine, QuietEngine, Driver, Radio>();
        Start();
    }
    ConfigTools::DeleteLastConfigPatch();
    ConfigTools::ConfigHash = "";
}

/// Players also end the program for reasons of their own.
TEST_F(PatchTrialTest, APatchIsOnlyBlamedForCrashes) {
    using namespace std::chrono_literals;
    std::optional<TrialPause> pause;
    auto quit = [] { Device::Current().Quitting.Raise(); };
    struct {
        const char* name;
        std::string awaited;  ///< what the start waits for
        std::function<void()> run;
        bool isKept;
    } cases[] = {{"killed while the network is slow", "network", [&] { app.Advance(30s); }, true},
                 {"killed while a service starts", "service", [&] { app.Advance(1s); }, false},
                 {"closed because the start hangs", "service", [&] { app.Advance(15s), quit(); }, false},
                 {"closed before the SDK is started", "program", quit, true},
                 {"killed during a pause", "", [&] { pause.emplace(), app.Advance(30s); }, true},
                 {"killed after a pause", "",
                  [&] { pause.emplace(), app.Advance(30s), pause.reset(), app.Advance(5s); }, false}};
    for (auto& [name, awaited, run, isKept] : cases) {
        std::string facade = R"("initializeCoreAutomatically":false)";
        if (awaited == "network")
            facade += R"(,"waitForRemoteConfig":true,"remoteConfigHandlerTypeName":"Tests.RemoteHandler")";
        Send("Tests.QuietEngine");
        for (int times = 0; times < 2; ++times) {
            Begin<IEngine, Engine, QuietEngine, Driver, Radio>(facade);
            if (awaited == "service") waiting = {"QuietEngine"};
            awaited == "program" ? void(Core::IsInitialized()) : Start();
            app.Advance(20ms);
            run();
        }
        BeginAndStart();
        EXPECT_EQ(std::ranges::count(story, "QuietEngine") > 0, isKept) << name;
        pause.reset();
        ConfigTools::ConfigHash = name;  // as after an update: another program version tries the patch again
        BeginAndStart();
    }
    ConfigTools::DeleteLastConfigPatch();
    ConfigTools::ConfigHash = "";
}

/// A single closed start doesn't mean that the patch made it hang: the player may just have changed his mind.
TEST_F(PatchTrialTest, APatchIsRefusedAfterTwoClosedStartsInARow) {
    using namespace std::chrono_literals;
    enum Run { Works, Hangs, HangsInPause };
    struct {
        const char* name;
        std::vector<Run> runs;
        bool isKept;
    } cases[] = {{"one", {Hangs}, true},
                 {"two", {Hangs, Hangs}, false},
                 {"two with a good start between", {Hangs, Works, Hangs}, true},
                 {"two with a pause between", {Hangs, HangsInPause, Hangs}, true}};
    for (auto& [name, runs, isKept] : cases) {
        TestFolder folder;
        auto isUsed = false;
        auto play = [&](Run run) {
            TestApp program(folder);
            Begin<IEngine, Engine, QuietEngine, Driver, Radio>();
            if (run != Works) waiting = {"QuietEngine"};
            Start();
            isUsed = std::ranges::count(story, "QuietEngine") > 0;
            Send("Tests.QuietEngine");
            program.Advance(8s);
            std::optional<TrialPause> pause;
            if (run == HangsInPause) pause.emplace();
            program.Quit();
            program.Advance(20ms);
            Core::Reset();
        };
        play(Works);  // gets the patch
        for (auto run : runs) play(run);
        play(Works);
        EXPECT_EQ(isUsed, isKept) << name;
        play(Works);
        EXPECT_EQ(isUsed, isKept) << name << ", although it was sent again";
    }
}

/// The player may have ended the program by chance.
TEST_F(PatchTrialTest, APatchThatHasWorkedGetsAnotherChance) {
    Send("Tests.Engine");
    BeginAndStart();
    app.Advance(std::chrono::seconds(25));
    ConfigTools::ResetConfigCache();
    ConfigTools::LoadConfig();
    for (auto isExpected : {false, true, true}) {
        BeginAndStart();
        app.Advance(std::chrono::seconds(25));
        EXPECT_EQ(Core::Config->ContainsPropertyTreeKey("servicesFacade/servicesConfig"), isExpected);
        Send("Tests.Engine");
    }
    ConfigTools::DeleteLastConfigPatch();
}

TEST_F(PatchTrialTest, APatchThatComesDuringTheStartIsTriedOnce) {
    Begin<IEngine, Engine, QuietEngine, Driver, Radio>(
        R"("initializeCoreAutomatically":false,"waitForRemoteConfig":true,)"
        R"("remoteConfigHandlerTypeName":"Tests.RemoteHandler")");
    failing = {"QuietEngine"};
    Start();
    for (int i = 0; i < 2; ++i) {
        EXPECT_THAT(results, IsEmpty());
        Send("Tests.QuietEngine");
        auto ready = RemoteHandler::ready;  // kept here because the next start replaces it
        ready();
    }
    EXPECT_THAT(results, ElementsAre(true));
    EXPECT_TRUE(Core::GetService<Engine>());
}

TEST_F(CoreTest, AListenerThatThrowsKeepsNobodyFromHearing) {
    for (auto event : {&Core::WillInitialize, &Core::InitializationSucceeded, &Core::WillDeinitialize,
                       &Core::Deinitialized}) {
        event->Add([] { throw std::runtime_error("It broke."); });
    }
    TellEvents();
    Start();
    EXPECT_THAT(results, ElementsAre(true));
    auto stopped = false;
    Core::Deinitialize([&] { stopped = true; });
    EXPECT_TRUE(stopped);
    EXPECT_EQ(std::ranges::count_if(story, [](auto& word) { return word.find("nitializ") != word.npos; }), 4);
    EXPECT_EQ(log.Count(LogLevel::Error), 4u);
}

TEST_F(CoreTest, StartsByItselfOnFirstUse) {
    Begin<Horn>("");
    EXPECT_THAT(story, IsEmpty());
    EXPECT_TRUE(Core::IsInitialized());
    EXPECT_THAT(story, ElementsAre("Horn"));
    Start();
    EXPECT_THAT(results, IsEmpty());  // the SDK has already started, so no callback is called
}

TEST_F(CoreTest, ASecondStartWhileOneRunsIsRefused) {
    TellEvents();
    Core::WillInitialize.Add([this] { Start(); });
    waiting = {"Wheels"};
    Start();
    Start();
    EXPECT_TRUE(Core::IsInitializing());
    EXPECT_THAT(story, ElementsAre("WillInitialize", "Engine", "Wheels"));
    Wheels::report(true);
    EXPECT_THAT(story, ElementsAre("WillInitialize", "Engine", "Wheels", "Radio", "Driver",
                                   "InitializationSucceeded"));
    EXPECT_THAT(results, ElementsAre(true));
}

TEST_F(CoreTest, OnlyAnImportantServiceFailsTheStart) {
    failing = {"Wheels"};
    Start();
    EXPECT_THAT(results, ElementsAre(true));
    EXPECT_TRUE(Core::GetService<Wheels>());  // the service is still available

    Begin<IEngine, Engine, Horn>();
    failing = {"Engine"};
    Start();
    EXPECT_THAT(results, ElementsAre(true, false));
    EXPECT_TRUE(log.Has(LogLevel::Error,
                        "Core initialization failed. Service that failed to initialize is 'Tests.Engine'"));

    Begin<IEngine, Engine>(
        R"("initializeCoreAutomatically":false,"ignoredInitializationFailureTypes":["Tests.Engine"])");
    failing = {"Engine"};
    Start();
    EXPECT_THAT(results, ElementsAre(true, false, true));
}

TEST_F(CoreTest, AServiceThatThrowsHasOnlyFailedItself) {
    Begin<IEngine, Horn, Engine>();
    throwing = {"Horn"};
    Start();
    EXPECT_THAT(results, ElementsAre(true));
    EXPECT_TRUE(log.Has(LogLevel::Error, "Exception while initializing services:\nIt broke."));
    EXPECT_TRUE(log.Has(LogLevel::Error, "The exception was thrown by service 'Tests.Horn'."));

    std::weak_ptr<ICoreService> held;
    std::thread([&] { held = Core::ShareService<IEngine>(); }).join();
    EXPECT_FALSE(held.expired());
}

TEST_F(CoreTest, AfterAFailureWhatStillRunsStopsBeforeTheNextStart) {
    for (auto& broken : {&failing, &throwing}) {
        Begin<IEngine, Horn, Engine>();
        TellEvents();
        broken->insert("Engine");
        Start();
        EXPECT_FALSE(Core::IsInitializing());
        EXPECT_THAT(story, ElementsAre("WillInitialize", "Horn", "Engine", "InitializationFailed"));
        EXPECT_GE(log.Count(LogLevel::Error), 1u);

        story.clear();
        broken->clear();
        Start();
        EXPECT_THAT(story,
                    ElementsAre("WillInitialize", "no Horn", "Horn", "Engine", "InitializationSucceeded"));
        app.Advance(std::chrono::milliseconds(20));
        EXPECT_EQ(Engine::living, 1);
    }
    EXPECT_THAT(results, ElementsAre(false, true, false, true));
}

TEST_F(CoreTest, MissingAndRedundantRequirementsFailTheStart) {
    Begin<IEngine, Horn, Driver, Radio, OtherRadio>(
        R"("initializeCoreAutomatically":false,"servicesConfig":{"engineType":"Tests.Unknown"})");
    Start();
    EXPECT_THAT(results, ElementsAre(false));
    EXPECT_THAT(story, IsEmpty());
    EXPECT_THAT(
        log.Texts(LogLevel::Error),
        ElementsAre("Cannot Initialize Core. Services required by 'Tests.Driver' are not set up correctly."
                    "\nMissing required services: 'Tests.IEngine'."
                    "\nRedundant implementations found of required service types:"
                    "\n'Tests.IRadio': 'Tests.Radio', 'Tests.OtherRadio', "
                    "\nCheck Service Facade Config Node, install missing services or remove redundant "
                    "implementations of services.",
                    testing::HasSubstr("'Tests.Radio'")));
}

TEST_F(CoreTest, ServicesThatNeedEachOtherFailTheStart) {
    Begin<Horn, Hen, Egg>();
    TellEvents();
    Start();
    EXPECT_THAT(story, ElementsAre("WillInitialize", "InitializationFailed"));
    EXPECT_THAT(results, ElementsAre(false));
    EXPECT_THAT(log.Texts(LogLevel::Error),
                ElementsAre(testing::HasSubstr("Cyclic dependency found on item 'Tests.Hen - ")));
    EXPECT_FALSE(Core::IsInitializing());
}

TEST_F(CoreTest, ServicesCanWaitForTheRemoteConfiguration) {
    auto handler =
        R"("initializeCoreAutomatically":false,"remoteConfigHandlerTypeName":"Tests.RemoteHandler")";
    Begin<Horn>(handler);
    Start();
    EXPECT_THAT(story, ElementsAre("handler", "Horn"));
    EXPECT_TRUE(Core::RemoteConfigHandler);

    Begin<Horn>(std::string(handler) + R"(,"waitForRemoteConfig":true)");
    Start();
    EXPECT_THAT(story, ElementsAre("handler"));
    RemoteHandler::ready();
    RemoteHandler::ready();
    EXPECT_THAT(story, ElementsAre("handler", "Horn"));
    Core::Deinitialize();
    EXPECT_THAT(story, ElementsAre("handler", "Horn", "no Horn", "no handler"));
    EXPECT_FALSE(Core::RemoteConfigHandler);

    RemoteHandler::isAwaitable = false;
    Begin<Horn>(std::string(handler) + R"(,"waitForRemoteConfig":true)");
    Start();
    EXPECT_THAT(story, ElementsAre("handler", "Horn"));
    RemoteHandler::isAwaitable = true;
}

TEST_F(CoreTest, NativePluginsBringPatchesAndHearOfAForeignConfiguration) {
    Begin<Plugins::IPluginsService, PluginsDouble>(
        R"("initializeCoreAutomatically":false,"servicesConfig":{"pluginsServiceType":"Tests.PluginsDouble"})");
    PluginsDouble::remotePatch = R"({"a":"1"})";
    Start();
    EXPECT_THAT(story, ElementsAre("core_config_hash_mismatch"));
    EXPECT_EQ(Core::Config->GetProperty("a")->Value(), "1");
    PluginsDouble::remotePatch = R"({"a":"2"})";
    Core::Plugins->Config().NewConfigDownloaded.Raise();
    EXPECT_EQ(Core::Config->GetProperty("a")->Value(), "2");
    Core::Deinitialize();
    ConfigTools::DeleteLastConfigPatch();
}

TEST_F(CoreTest, ADamagedConfigurationLeavesTheSdkNotStarted) {
    Begin<Horn>("\"a\":{b}");
    EXPECT_FALSE(Core::IsInitialized());
    EXPECT_FALSE(Core::Config);
    Start();
    EXPECT_THAT(results, ElementsAre(false));
    EXPECT_THAT(story, IsEmpty());
}

TEST_F(CoreTest, StopsAndStartsAgainFromWithinTheReport) {
    Start();
    story.clear();
    Core::Deinitialize([this] { Start(); });
    EXPECT_THAT(story, ElementsAre("no Driver", "no Radio", "no Wheels", "no Engine", "Engine", "Wheels",
                                   "Radio", "Driver"));
    EXPECT_THAT(results, ElementsAre(true, true));
}

TEST_F(CoreTest, ShutDownCanLeaveServicesInTheirPlaces) {
    Start();
    Core::ShutDown(false);
    EXPECT_TRUE(engineSlot);
    EXPECT_FALSE(Core::IsShuttingDown());
    app.Advance(std::chrono::milliseconds(20));
    EXPECT_EQ(Engine::living, 1);
    Start();
    Core::ShutDown(true);
    EXPECT_FALSE(engineSlot);
}

TEST_F(CoreTest, AStopWithoutAStartIsReportedAllTheSame) {
    TellEvents();
    auto object = World::Current().Create("Effect");
    auto scene = Core::Scene();
    EXPECT_EQ(scene, Core::Scene());
    EXPECT_EQ(scene->Name(), "Core");
    Core::Deinitialize([] { story.push_back("called"); });
    EXPECT_THAT(story, ElementsAre("WillDeinitialize", "Deinitialized", "called"));
    EXPECT_TRUE(
        log.Has(LogLevel::Warning, "Cannot start deinitialization process until Core is initialized."));
    EXPECT_FALSE(Core::IsDeinitializing());
    EXPECT_TRUE(Living(object));
}

TEST_F(CoreTest, AStateServiceStartsAfterAllAndStopsBeforeAll) {
    Begin<States::IStateService, StateDouble, Horn>(
        R"("initializeCoreAutomatically":false,"servicesConfig":{"stateServiceType":"Tests.StateDouble"})");
    TellEvents();
    Start();
    Core::Deinitialize();
    EXPECT_THAT(story, ElementsAre("WillInitialize", "Horn", "states started", "InitializationSucceeded",
                                   "WillDeinitialize", "states stopped", "no Horn", "Deinitialized"));
}

TEST_F(CoreTest, TheFocusedWindowComesFirstWhenThePlayerGoesBack) {
    auto states =
        R"("initializeCoreAutomatically":false,"servicesConfig":{"stateServiceType":"Tests.StateDouble"})";
    Begin<Horn>();
    Start();
    Core::RequestBack();
    EXPECT_THAT(story, ElementsAre("Horn"));

    Begin<States::IStateService, WindowsDouble>(states);
    Start();
    story.clear();
    Core::RequestBack();
    WindowsDouble::handles = false;
    Core::RequestBack();
    EXPECT_THAT(story, ElementsAre("window goes back", "states go back"));

    Begin<WindowsDouble>();
    Start();
    Core::RequestBack();
    EXPECT_THAT(story, ElementsAre("window hides"));
}

TEST_F(CoreTest, ANewProcessForgetsAStartThatWaits) {
    waiting = {"Wheels"};
    Start();
    Begin<Horn>();
    EXPECT_EQ(Wheels::living, 0);
    Start();
    EXPECT_THAT(results, ElementsAre(true));
    EXPECT_THAT(story, ElementsAre("Horn"));
}

// The logger's configuration

class LoggerConfigurationTest : public CoreTest {
protected:
    LoggerConfigurationTest() { Device::Current().program.isDevelopmentBuild = false; }
};

TEST_F(LoggerConfigurationTest, AReleaseBuildShowsWarningsAndErrors) {
    Log::Info("info");
    Log::Warning("warning");
    EXPECT_FALSE(log.Has(LogLevel::Info, "info"));
    EXPECT_TRUE(log.Has(LogLevel::Warning, "warning"));
    Device::Current().program.isDevelopmentBuild = true;
    Begin<Horn>();
    Log::Info("info");
    EXPECT_TRUE(log.Has(LogLevel::Info, "info"));
}

TEST_F(LoggerConfigurationTest, FollowsPatchesWithoutARestartAndAfterOne) {
    constexpr auto patch = R"({"Veltrane.FilteredLoggerConfigurator.LoggerConfiguratorConfigNode, Core":{
        "releaseBuildFilterSettings":{"typeFilter":)";
    Begin<ILoggerConfiguratorService, FilteredLoggerConfigurator::LoggerConfiguratorService>(
        R"("initializeCoreAutomatically":false},
            "Veltrane.FilteredLoggerConfigurator.LoggerConfiguratorConfigNode, Core":{"customCategories":[])");
    Log::Info("before");
    ConfigTools::ApplyPatch(patch + std::string("7}}}"));
    Log::Info("after");
    EXPECT_FALSE(log.Has(LogLevel::Info, "before"));
    EXPECT_TRUE(log.Has(LogLevel::Info, "after"));

    Start();
    Core::Deinitialize();
    Start();
    ASSERT_THAT(results, ElementsAre(true, true));
    ConfigTools::ApplyPatch(patch + std::string("4}}}"));
    Log::Warning("later");
    EXPECT_FALSE(log.Has(LogLevel::Warning, "later"));
}

}  // namespace
