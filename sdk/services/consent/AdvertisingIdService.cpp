#include "sdk/services/consent/AdvertisingIdService.h"

#include <random>

#include "platform/android/Android.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/core/Core.h"
#include "sdk/log/Log.h"

namespace Veltrane::AdvertisingId {

using Privacy::ConsentStatus;

namespace {
constexpr std::string_view ServiceName = "AndroidAdvertisingIdService";
}

Task<AdvertisingIdInfo> AndroidAdvertisingIdService::GetAdvertisingIdInfoAsync() {
    Log::InfoFormat("{0}::GetAdvertisingIdInfo", ServiceName);
    TaskSource<AdvertisingIdInfo> answer;
    {
        std::lock_guard hold(mutex);
        if (pending) return pending->Task();
        pending = answer;
    }
    try {
        FetchAdvertisingIdInfo();
    } catch (...) {
        TakePending();
        answer.Fail(std::current_exception());
    }
    return answer.Task();
}

void AndroidAdvertisingIdService::FetchAdvertisingIdInfo() {
    Log::InfoFormat("{0}::FetchAdvertisingIdInfo", ServiceName);
    auto received = [service = weak_from_this()](const JavaArguments& arguments) -> JavaValue {
        auto isLimited = std::get<bool>(arguments.at(0));
        AdvertisingIdInfo info{
            true, TextOf(arguments.at(1)), isLimited ? ConsentStatus::Denied : ConsentStatus::Granted, {}};
        if (auto message = std::get_if<std::string>(&arguments.at(2))) info.ErrorMessage = *message;
        Log::InfoFormat(
            "{0}::AdvertisingIdInfoReceived isLimitAdTrackingEnabled: {1} id: {2} errorMessage: {3}",
            ServiceName, isLimited, info.Id, info.ErrorMessage.value_or(""));
        if (auto living = service.lock()) living->OnAdvertisingIdInfoReceived(info);
        return {};
    };
    auto listener = std::make_shared<JavaProxy>(NativeListenerInterfaceName,
                                                JavaProxy::Methods{{"AdvertisingIdInfoReceived", received}});
    Android::Current().Class(NativeClassName)->Call("fetchAdvertisingIdInfo", {listener});
}

/// Called on the plug-in's thread.
void AndroidAdvertisingIdService::OnAdvertisingIdInfoReceived(const AdvertisingIdInfo& info) {
    Log::InfoFormat(
        "{0}::OnAdvertisingIdInfoReceived AdvertisingIdInfo.ConsentStatus: {1} AdvertisingIdInfo.Id: {2}",
        ServiceName, ToText(info.ConsentStatus), info.Id);
    bool isNew;
    {
        std::lock_guard hold(mutex);
        isNew = cachedStatus != info.ConsentStatus;
        cachedStatus = info.ConsentStatus;
    }
    if (isNew) {
        ConsentStatusChanged.RaiseLogged("Error after a change of the advertising identifier: ",
                                         info.ConsentStatus);
    }
    if (auto answer = TakePending()) answer->Succeed(info);
}

AndroidAdvertisingIdService::Pending AndroidAdvertisingIdService::TakePending() {
    std::lock_guard hold(mutex);
    return std::exchange(pending, std::nullopt);
}

ConsentStatus AndroidAdvertisingIdService::GetCachedConsentStatus() const {
    std::lock_guard hold(mutex);
    return cachedStatus.value_or(ConsentStatus::Unknown);
}

std::string Configuration::AdvertisingIdConfigNode::MakeUpId() {
    std::random_device chance;
    uint32_t a = chance(), b = chance(), c = chance(), d = chance();
    return Format("{0:x8}-{1:x4}-4{2:x3}-{3:x4}-{4:x4}{5:x8}", a, b >> 16, b & 0xfff,
                  0x8000 | (c >> 16 & 0x3fff), c & 0xffff, d);
}

void Configuration::AdvertisingIdConfigNode::Describe(TypeBuilder<AdvertisingIdConfigNode>& type) {
    using Node = AdvertisingIdConfigNode;
    type.Field<&Node::maskAdvertisingIdConsentValueWhenNotRequired>()
        .Field<&Node::editorAdvertisingIdConsentStatus>()
        .Field<&Node::editorAdvertisingId>();
}

}  // namespace Veltrane::AdvertisingId

namespace Veltrane::Privacy {

Task<ConsentViewResult> AdvertisingIdentifierConsentView::Show() {
    auto service = Core::GetService<AdvertisingId::IAdvertisingIdService>();
    if (!service) throw NotSupportedError("There is no service for the advertising identifier.");
    auto info = co_await service->GetAdvertisingIdInfoAsync();
    co_return ConsentViewResult{{{ConsentType::AdvertisingIdentifier, "", info.ConsentStatus}}, "", {}};
}

Task<ConsentViewResult> AdvertisingIdentifierConsentView::ShowLegalConsentManagement() {
    throw NotSupportedError("The advertising identifier is managed in the device's settings.");
}

void RegisterAdvertisingIdService(TypeRegistry& types) {
    types.Add<AdvertisingId::Configuration::AdvertisingIdConfigNode>(
        "Veltrane.AdvertisingId.Configuration.AdvertisingIdConfigNode");
    types.Add<AdvertisingId::AndroidAdvertisingIdService, CoreService, AdvertisingId::IAdvertisingIdService>(
        "Veltrane.AdvertisingId.AndroidAdvertisingIdService");
    types.Add<AdvertisingIdentifierConsentView, IConsentView>(
        "Veltrane.Privacy.AdvertisingIdentifierConsentView");
}

}  // namespace Veltrane::Privacy
