#include "sdk/services/consent/UsercentricsConsentView.h"

#include "platform/android/Android.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/json/Json.h"
#include "sdk/log/Log.h"
#include "sdk/util/ThreadUtility.h"

namespace Veltrane::Privacy {

using Configuration::UsercentricsConfigNode;

namespace {

constexpr std::string_view ViewName = "UsercentricsConsentView";

/// The plug-in's answer.
struct UsercentricsConsentResult {
    struct ServiceConsent {
        std::string templateId;
        bool status = false;

        static void Describe(TypeBuilder<ServiceConsent>& type) {
            type.Field<&ServiceConsent::templateId>().Field<&ServiceConsent::status>();
        }
    };
    std::vector<ServiceConsent> consents;
    bool shouldCollectConsent = false;

    static void Describe(TypeBuilder<UsercentricsConsentResult>& type) {
        type.Field<&UsercentricsConsentResult::consents>()
            .Field<&UsercentricsConsentResult::shouldCollectConsent>();
    }
};

/// Converts the plug-in's answer. If it can't be read, returns an error: an exception would leave the caller
/// of Show() waiting forever.
ConsentViewResult ReadAnswer(const std::string& json) {
    Log::InfoFormat("{0}::{1}", ViewName, "OnResponseReceived");
    Log::Info(json);
    ConsentViewResult result;
    try {
        auto answer = Serialization::Json::DeserializeFromString<UsercentricsConsentResult>(json);
        Log::InfoFormat("shouldCollectConsent: {0} count: {1}", answer.shouldCollectConsent,
                        answer.consents.size());
        for (auto& consent : answer.consents) {
            result.Consents.push_back({ConsentType::Legal, consent.templateId,
                                       consent.status ? ConsentStatus::Granted : ConsentStatus::Denied});
        }
    } catch (const std::exception& error) {
        Log::ErrorFormat("{0}::{1} Error message: {2}", ViewName, "OnResponseReceived", error.what());
        result.Error = error.what();
    }
    return result;
}

/// Creates the listener that the plug-in calls on its own thread when the user has answered. The first call
/// completes `answer`, later calls are ignored.
JavaRef ListenerFor(TaskSource<ConsentViewResult> answer) {
    using Utility::ThreadUtility;
    auto received = [answer](const JavaArguments& arguments) -> JavaValue {
        ThreadUtility::ExecuteOnMainThread(
            [answer, json = TextOf(arguments.at(0))] { answer.Succeed(ReadAnswer(json)); });
        return {};
    };
    auto failed = [answer](const JavaArguments& arguments) -> JavaValue {
        ThreadUtility::ExecuteOnMainThread([answer, message = TextOf(arguments.at(0))] {
            Log::ErrorFormat("{0}::{1} Error message: {2}", ViewName, "OnResponseFailed", message);
            answer.Succeed({{}, message.empty() ? "Unknown error" : message, {}});
        });
        return {};
    };
    return std::make_shared<JavaProxy>(
        UsercentricsConsentView::JavaListenerInterfaceName,
        JavaProxy::Methods{{"ResponseReceived", received}, {"ResponseFailed", failed}});
}

std::shared_ptr<UsercentricsConfigNode> Settings() {
    return Core::Config->GetConfigNode<UsercentricsConfigNode>();
}

JavaRef Plugin() {
    return Android::Current().Class(UsercentricsConsentView::JavaProxyClassName)->Get<JavaRef>("getInstance");
}

}  // namespace

Task<ConsentViewResult> UsercentricsConsentView::Show() {
    Log::InfoFormat("{0}::Show", ViewName);
    auto settings = Settings();
    return Ask("consent view", "showFirstLayerIfNeeded",
               {settings->shouldPauseHost, static_cast<int32_t>(settings->popupLayout),
                settings->forcePopupDisplay});
}

Task<ConsentViewResult> UsercentricsConsentView::ShowLegalConsentManagement() {
    Log::InfoFormat("{0}::ShowConsentManagement", ViewName);
    return Ask("consent management view", "showSecondLayer", {Settings()->shouldPauseHost});
}

void UsercentricsConsentView::ReinitializeConsent() {
    Log::InfoFormat("{0}::ReinitializeConsent", ViewName);
    Plugin()->Call("reinitialize", {Settings()->alternativeRuleSetId});
}

Task<ConsentViewResult> UsercentricsConsentView::Ask(std::string_view screen, std::string_view method,
                                                     const JavaArguments& arguments) {
    TaskSource<ConsentViewResult> answer;
    if (showing && !showing->IsDone()) {
        Log::ErrorFormat("{0} is unable to show {1}, this instance is already busy showing another view.",
                         ViewName, screen);
        answer.Succeed();
        return answer.Task();
    }
    showing = answer.Task();
    JavaArguments all = {ListenerFor(answer)};
    all.insert(all.end(), arguments.begin(), arguments.end());
    Plugin()->Call(method, all);
    return answer.Task();
}

namespace Configuration {

void DescribeType(TypeBuilder<UsercentricsPopupLayout>& type) {
    type.Row("Default", UsercentricsPopupLayout::Default)
        .Row("Sheet", UsercentricsPopupLayout::Sheet)
        .Row("BottomPopup", UsercentricsPopupLayout::BottomPopup)
        .Row("CenterPopup", UsercentricsPopupLayout::CenterPopup)
        .Row("Fullscreen", UsercentricsPopupLayout::Fullscreen);
}

void DescribeType(TypeBuilder<UsercentricsLoggerLevel>& type) {
    type.Row("None", UsercentricsLoggerLevel::None)
        .Row("Error", UsercentricsLoggerLevel::Error)
        .Row("Warning", UsercentricsLoggerLevel::Warning)
        .Row("Debug", UsercentricsLoggerLevel::Debug);
}

void UsercentricsConfigNode::Describe(TypeBuilder<UsercentricsConfigNode>& type) {
    using Node = UsercentricsConfigNode;
    type.Field<&Node::settingsId>()
        .Field<&Node::ruleSetId>()
        .Field<&Node::alternativeRuleSetId>()
        .Field<&Node::popupLayout>()
        .Field<&Node::shouldPauseHost>()
        .Field<&Node::loggerLevel>()
        .Field<&Node::forcePopupDisplay>();
}

}  // namespace Configuration

void RegisterUsercentricsConsentView(TypeRegistry& types) {
    types.Add<Configuration::UsercentricsPopupLayout>(
        "Veltrane.Privacy.Configuration.UsercentricsPopupLayout");
    types.Add<Configuration::UsercentricsLoggerLevel>(
        "Veltrane.Privacy.Configuration.UsercentricsLoggerLevel");
    types.Add<UsercentricsConfigNode>("Veltrane.Privacy.Configuration.UsercentricsConfigNode");
    types.Add<UsercentricsConsentView, IConsentView>("Veltrane.Privacy.UsercentricsConsentView");
}

}  // namespace Veltrane::Privacy
