#pragma once

#include <fstream>
#include <gmock/gmock.h>

#include "platform/android/Android.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "platform/core/TypeSource.h"
#include "sdk/assets/AssetsService.h"
#include "sdk/assets/RegisterTypes.h"
#include "sdk/core/Core.h"
#include "sdk/crosspromo/AdUnitControllerBase.h"
#include "sdk/crosspromo/CrossPromoService.h"
#include "sdk/crosspromo/NetworkHandler.h"
#include "sdk/crosspromo/RegisterTypes.h"
#include "sdk/host/BehaviourHostService.h"
#include "sdk/host/RegisterTypes.h"
#include "sdk/util/ThreadUtility.h"
#include "tests/support/HttpServer.h"
#include "tests/support/TestApp.h"

namespace Veltrane::CrossPromo {

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

TypeSource RegisterCrossPromoContracts;

/// An advertisement that only tells of what it was made.
class PlainAd : public IAd {
public:
    explicit PlainAd(CrossPromo::DisplayedAdInfo info) : info(std::move(info)) {}
    std::shared_ptr<CrossPromo::DisplayedAdInfo> DisplayedAdInfo() const override {
        return std::make_shared<CrossPromo::DisplayedAdInfo>(info);
    }
    void Show() override { Shown.Raise(); }
    void Click() override {}
    void Hide() override {}
    void Destroy() override {}
    void Impress() override {}
    void AddTrackingParam(const std::string&, const std::string&) override {}

private:
    CrossPromo::DisplayedAdInfo info;
};

class PlainController : public AdUnitControllerBase {
public:
    static void Describe(TypeBuilder<PlainController>& type) {
        type.With(ServesAdUnit{AdUnit::Interstitial});
    }
    std::shared_ptr<IAd> GetAdForPlacement(const std::string& placement) override {
        auto queue = IsAvailable() ? FindQueue(placement) : nullptr;
        auto ad = queue ? queue->GetNextReadyQueueElement(true, false) : nullptr;
        return ad ? std::make_shared<PlainAd>(DisplayedAdInfo::FromAdData(ad, placement)) : nullptr;
    }

protected:
    AdUnit SupportedAdUnit() const override { return AdUnit::Interstitial; }
};

/// The SDK beside a campaign server with the sample campaigns. Files stay over a restart.
class CrossPromoTest : public testing::Test {
protected:
    CrossPromoTest() {
        auto& types = TypeRegistry::Instance();
        RegisterCoreTypes(types);
        Assets::RegisterAssetsTypes(types);
        RegisterCrossPromoContracts(types);
        types.Add<PlainController, IAdUnitController>("PlainController");  // the first for a unit serves it
        RegisterCrossPromoTypes(types);
    }
    ~CrossPromoTest() override { Stop(); }

    void Start(const std::string& serverUrl) {
        Stop();
        // Other tests of this program register services that want kits.
        Core::Reset({&TypeOf<Host::IBehaviourHostService>(), &TypeOf<Host::BehaviourHostService>(),
                     &TypeOf<Assets::IAssetsService>(), &TypeOf<Assets::AssetsService>(),
                     &TypeOf<CrossPromoService>()});
        app.emplace(folder);
        NetworkHandler::OfflineUntil = 0;
        Utility::ThreadUtility::SetMainThreadId();
        Resources::Current().Provide(
            "Core/config", R"({"servicesFacade":{"initializeCoreAutomatically":false},
            "CrossPromoWaterfallSourceConfigNode":{"useProductionServer":false,"customServerUrl":")" +
                               serverUrl + R"(","bannerHtmlContainer":")" + server.Url("/page") + "\"}}");
        Core::Initialize();
        ASSERT_TRUE(Core::IsInitialized()) << testing::PrintToString(log.Texts(LogLevel::Error));
        service = Core::GetService<CrossPromoService>();
        ASSERT_TRUE(service);
        Settle();
    }
    void Stop() {
        service = nullptr;
        Core::Reset();
        Utility::ThreadUtility::Reset();
        app.reset();
    }
    /// Waits until all downloads and background jobs have ended.
    void Settle(int rounds = 40) {
        for (int i = 0; i < rounds; ++i) {
            MainThread::Current().WaitForBackground();
            app->Advance(0s);
        }
    }

    static std::string ReadFile(const std::string& path) {
        std::ifstream in(path);
        return {std::istreambuf_iterator<char>(in), {}};
    }
    /// Answers as the real campaign server does.
    HttpReply Answer(const HttpCall& call) {
        std::lock_guard hold(mutex);
        if (std::ranges::count(refused, call.target)) return {404};
        if ((isBroken || call.target == brokenFile) && call.method == "GET")
            return {.body = "a file", .sending = HttpReply::Sending::Broken};
        if (call.target.ends_with("square.webm"))
            return {.body = ReadFile("assets/Promo/tumblecab/square.webm")};
        if (call.target != "/api/runtime/queue") return {.body = "a file"};
        if (!queue.empty()) return {.body = queue};
        auto isOffline = call.body.find("\"queueName\":\"offline\"") != std::string::npos;
        auto file = isOffline ? "server/campaigns/queue-offline.json" : "server/campaigns/queue-default.json";
        auto text = ReadFile(file);
        constexpr std::string_view Place = "{server}";
        for (size_t at; (at = text.find(Place)) != std::string::npos;) {
            text.replace(at, Place.size(), server.Url(""));
        }
        return {.body = text};
    }
    /// Sets a field that the server's threads read.
    template <class Value>
    void Set(Value& field, std::type_identity_t<Value> value) {
        std::lock_guard hold(mutex);
        field = std::move(value);
    }
    size_t CallsOf(const std::string& target) const {
        return std::ranges::count(server.Calls(), target, &HttpCall::target);
    }

    std::mutex mutex;
    std::vector<std::string> refused;  ///< addresses that are not found
    bool isBroken = false;             ///< connections break in the middle of files
    std::string brokenFile;            ///< connections break in the middle of this file only
    std::string queue;                 ///< answered instead of the samples
    AndroidStandIn android;
    TestFolder folder;
    LogCapture log;
    HttpServer server{[this](const HttpCall& call) { return Answer(call); }};
    std::optional<TestApp> app;
    CrossPromoService* service = nullptr;
};

}  // namespace Veltrane::CrossPromo
