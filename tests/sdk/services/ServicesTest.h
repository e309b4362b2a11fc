#pragma once

#include <gmock/gmock.h>
#include <string>
#include <vector>

#include "platform/android/Android.h"
#include "platform/core/TypeRegistry.h"
#include "platform/vendors/RecordingAttribution.h"
#include "platform/vendors/RecordingSocialNetwork.h"
#include "sdk/core/Core.h"
#include "sdk/host/ApplicationMetadataService.h"
#include "sdk/host/BehaviourHostService.h"
#include "sdk/host/RegisterTypes.h"
#include "sdk/services/RegisterTypes.h"
#include "sdk/services/analytics/FirebaseService.h"
#include "sdk/services/attribution/AppsFlyerService.h"
#include "sdk/services/consent/AdvertisingIdService.h"
#include "sdk/services/consent/ConsentService.h"
#include "sdk/services/consent/UsercentricsConsentView.h"
#include "sdk/services/messages/AndroidFirebaseCrashlyticsService.h"
#include "sdk/services/messages/AndroidFirebaseInAppMessagingService.h"
#include "sdk/services/messages/AndroidFirebaseMessagingService.h"
#include "sdk/services/permissions/AndroidNativePermissionsService.h"
#include "sdk/services/remote/FirebaseRemoteConfigHandler.h"
#include "sdk/services/remote/FirebaseRemoteConfigService.h"
#include "sdk/services/social/FacebookService.h"
#include "sdk/util/ThreadUtility.h"
#include "tests/support/TestApp.h"

namespace Veltrane {

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

/// All services over vendors that the test speaks for. Each plug-in keeps its listener, and answers only what
/// the test says.
class ServicesTest : public testing::Test {
protected:
    /// `more` are types to register beside the services of this module.
    explicit ServicesTest(const std::vector<const Type*>& more = {}) {
        auto& types = TypeRegistry::Instance();
        RegisterCoreTypes(types);
        RegisterServicesTypes(types);
        std::vector<const Type*> all = {&TypeOf<Host::IBehaviourHostService>(),
                                        &TypeOf<Host::BehaviourHostService>(),
                                        &TypeOf<Metadata::ApplicationMetadataService>(),
                                        &TypeOf<Privacy::ConsentService>(),
                                        &TypeOf<AdvertisingId::AndroidAdvertisingIdService>(),
                                        &TypeOf<Firebase::FirebaseService>(),
                                        &TypeOf<Firebase::FirebaseRemoteConfigService>(),
                                        &TypeOf<Firebase::AndroidFirebaseMessagingService>(),
                                        &TypeOf<Firebase::AndroidFirebaseCrashlyticsService>(),
                                        &TypeOf<Firebase::AndroidFirebaseInAppMessagingService>(),
                                        &TypeOf<Attribution::AppsFlyer::AppsFlyerService>(),
                                        &TypeOf<Facebook::FacebookService>(),
                                        &TypeOf<Native::Permissions::AndroidNativePermissionsService>()};
        all.insert(all.end(), more.begin(), more.end());
        Core::Reset(all);
        Utility::ThreadUtility::SetMainThreadId();
        android.Called = [this](const std::string& call) { calls.push_back(call); };
        AddPlugin(Privacy::UsercentricsConsentView::JavaProxyClassName, "showFirstLayerIfNeeded", consent);
        AddPlugin(AdvertisingId::AndroidAdvertisingIdService::NativeClassName, "fetchAdvertisingIdInfo",
                  identifier);
        AddPlugin(Firebase::AndroidFirebase::FirebaseAnalyticsJavaClass, "setHostProxyListener", analytics);
        AddPlugin(Firebase::AndroidFirebaseRemoteConfig::FirebaseRemoteConfigJavaClass,
                  "setHostProxyListener", remote);
        android.AddClass("android.os.Bundle");
        android.AddClass(Firebase::AndroidFirebaseMessagingService::JavaClassName, {},
                         {{"receiverObjectName", "Push"}});
        android.AddClass(Firebase::AndroidFirebaseInAppMessagingService::JavaClassName);
        android.AddClass(Firebase::AndroidFirebaseCrashlyticsService::FirebaseCrashlyticsJavaClass);
        android.AddClass(Native::Permissions::AndroidNativePermissionsService::RequesterClass);
    }
    ~ServicesTest() override {
        Core::Reset();
        Utility::ThreadUtility::Reset();
    }

    void AddPlugin(const char* name, const char* method, JavaRef& listener) {
        android.AddClass(name, {{method, [&listener](const JavaArguments& arguments) {
                                     listener = std::get<JavaRef>(arguments.at(0));
                                     return JavaValue();
                                 }}});
    }
    void Start(const std::string& nodes = Asking) {
        auto facade = R"("servicesFacade":{"initializeCoreAutomatically":false,)"
                      R"("remoteConfigHandlerTypeName":"Veltrane.Firebase.FirebaseRemoteConfigHandler",)"
                      R"("ignoredInitializationFailureTypes":)"
                      R"(["Veltrane.Firebase.FirebaseRemoteConfigService"]})";
        Resources::Current().Provide("Core/config", "{" + std::string(facade) + "," + nodes + "}");
        Core::Initialize();
        app.Advance(0s);
        ASSERT_TRUE(Core::IsInitialized());
    }
    /// As plug-ins do it: on another thread. Then a frame passes.
    void Answer(const JavaRef& listener, const char* method, JavaArguments arguments = {}) {
        std::thread([&] { listener->Call(method, arguments); }).join();
        app.Advance(0s);
    }
    void AnswerConsent(const std::string& consents) {
        Answer(consent, "ResponseReceived", {"{\"consents\":[" + consents + "]}"});
    }
    static std::string Decision(const char* templateId, bool isGranted) {
        return std::string("{\"templateId\":\"") + templateId +
               "\",\"status\":" + (isGranted ? "true}" : "false}");
    }
    void AnswerIdentifier(bool isLimited) {
        Answer(identifier, "AdvertisingIdInfoReceived", {isLimited, "id", {}});
    }

    /// What a fetch or an update of remote values delivers.
    using Entries = std::vector<std::pair<std::string, std::string>>;
    static JavaRef Delivery(bool isFetched, const Entries& changed, std::vector<JavaValue> removed = {}) {
        std::vector<JavaValue> entries;
        for (auto& [key, value] : changed) {
            entries.push_back(std::make_shared<JavaProxy>("Entry", JavaProxy::Methods(),
                                                          JavaProxy::Fields{{"key", key}, {"value", value}}));
        }
        auto give = [](std::vector<JavaValue> items) -> JavaProxy::Method {
            return [list = JavaProxy::ListOf(std::move(items))](auto&) -> JavaValue { return list; };
        };
        return std::make_shared<JavaProxy>(
            "Data",
            JavaProxy::Methods{{"getChangedEntries", give(entries)}, {"getRemovedEntries", give(removed)}},
            JavaProxy::Fields{{"fetched", isFetched}});
    }

    static constexpr const char* Asking =
        R"("consent":{"consentTypeViewConfigurations":[
            {"consentType":2,"consentViewTypeName":"Veltrane.Privacy.AdvertisingIdentifierConsentView",
             "askForConsentAutomatically":true},
            {"consentType":1,"consentViewTypeName":"Veltrane.Privacy.UsercentricsConsentView",
             "askForConsentAutomatically":true}]})";

    AndroidStandIn android;
    RecordingAttribution attribution;
    RecordingSocialNetwork network;
    TestApp app;
    LogCapture log;
    std::vector<std::string> calls;
    JavaRef consent, identifier, analytics, remote;  ///< the plug-ins' listeners
};

}  // namespace Veltrane
