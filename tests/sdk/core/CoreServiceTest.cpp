#include <gtest/gtest.h>

#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/core/CoreService.h"

using namespace Veltrane;

namespace {

using Texts = std::vector<std::string>;

class SynchronousService : public CoreService {
public:
    Texts calls;

private:
    void Initialize() override {
        calls.push_back("Initialize");
        if (calls.size() == 1) throw std::runtime_error("not today");
    }
    void Deinitialize() override { calls.push_back("Deinitialize"); }
};

class LateService : public AsyncCoreService {
public:
    LateService() {
        WillInitialize.Add([this] { events.push_back("WillInitialize"); });
        InitializationSucceeded.Add([this] { events.push_back("InitializationSucceeded"); });
        InitializationFailed.Add([this] { events.push_back("InitializationFailed"); });
        WillDeinitialize.Add([this] { events.push_back("WillDeinitialize"); });
        Deinitialized.Add([this] { events.push_back("Deinitialized"); });
    }
    std::function<void(bool)> started;
    Texts events;

private:
    void Initialize(std::function<void(bool)> callback) override { started = std::move(callback); }
    void Deinitialize(std::function<void()> callback) override { callback(); }
};

class CoreServiceTest : public testing::Test {
protected:
    CoreServiceTest() {
        TypeRegistry::Instance().Add<SynchronousService>("Tests.SynchronousService");
        TypeRegistry::Instance().Add<LateService>("Tests.LateService");
    }
    LogCapture log;
};

TEST_F(CoreServiceTest, StartsAndStopsOnce) {
    SynchronousService service;
    EXPECT_THROW(service.InitializeService(), std::runtime_error);
    EXPECT_FALSE(service.IsInitialized());
    service.InitializeService();
    service.InitializeService();
    EXPECT_TRUE(service.IsInitialized());
    service.DeinitializeService();
    service.DeinitializeService();
    EXPECT_EQ(service.calls, (Texts{"Initialize", "Initialize", "Deinitialize"}));
    EXPECT_EQ(
        log.Texts(LogLevel::Warning),
        (Texts{"Cannot initialize service of type 'Tests.SynchronousService'. It's already initialized.",
               "Cannot deinitialize service of type 'Tests.SynchronousService'. It is not initialized."}));
}

TEST_F(CoreServiceTest, AnAsynchronousOneReportsItsEnds) {
    LateService service;
    service.InitializeService();
    EXPECT_EQ(service.events, Texts{"WillInitialize"});
    service.started(false);
    EXPECT_FALSE(service.IsInitialized());
    service.InitializeService();
    service.started(true);
    EXPECT_TRUE(service.IsInitialized());
    service.DeinitializeService();
    EXPECT_EQ(service.events, (Texts{"WillInitialize", "InitializationFailed", "WillInitialize",
                                     "InitializationSucceeded", "WillDeinitialize", "Deinitialized"}));
}

TEST_F(CoreServiceTest, AListenerThatThrowsKeepsNobodyFromHearing) {
    LateService service;
    Texts heard;
    for (auto event : {&service.WillInitialize, &service.InitializationSucceeded, &service.WillDeinitialize,
                       &service.Deinitialized}) {
        event->Add([] { throw std::runtime_error("listener"); });
        event->Add([&heard] { heard.push_back("heard"); });
    }
    service.InitializeService();
    service.started(true);
    service.DeinitializeService();
    EXPECT_EQ(heard.size(), 4u);
}

TEST_F(CoreServiceTest, LateAnswersAreDropped) {
    auto service = std::make_unique<LateService>();
    service->InitializeService();
    auto answer = service->started;
    service->DeinitializeService();
    answer(true);
    EXPECT_FALSE(service->IsInitialized());
    service->InitializeService();
    answer(false);  // to the first question
    service->started(true);
    EXPECT_TRUE(service->IsInitialized());

    service->DeinitializeService();
    service->InitializeService();
    answer = service->started;
    service = nullptr;
    answer(true);  // the sanitizer reports if this uses the destroyed service
}

TEST_F(CoreServiceTest, WhoWaitsForAStopThatHadNothingToStopIsReleased) {
    LateService service;
    service.DeinitializeService();
    EXPECT_EQ(service.events, Texts{"Deinitialized"});
    EXPECT_TRUE(log.Has(LogLevel::Warning,
                        "Cannot deinitialize service of type 'Tests.LateService'. It is not initialized."));
}

}  // namespace
