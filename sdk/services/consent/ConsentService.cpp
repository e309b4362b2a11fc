#include "sdk/services/consent/ConsentService.h"

#include <algorithm>
#include <array>

#include "platform/core/TypeRegistry.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/json/ReflectionUtility.h"
#include "sdk/log/Log.h"
#include "sdk/services/IAdvertisingIdService.h"

namespace Veltrane::Privacy {

using Configuration::ConsentConfigNode;
using Configuration::ConsentTypeViewConfiguration;

namespace {

/// The order in which the user is asked.
constexpr std::array ConsentPriority = {ConsentType::Legal, ConsentType::AdvertisingIdentifier};

size_t PriorityOf(ConsentType types) {
    auto first = std::ranges::find_if(ConsentPriority, [&](auto type) { return Contains(types, type); });
    return static_cast<size_t>(first - ConsentPriority.begin());
}

std::string AnswersIn(const ConsentViewResult& result) {
    if (!result.Error.empty()) return "an error: '" + result.Error + "'.";
    std::string text;
    for (auto& consent : result.Consents) {
        text +=
            "\n" + ToText(consent.Type) + " : " + consent.ServiceIdentifier + " : " + ToText(consent.Status);
    }
    return text;
}

}  // namespace

std::shared_ptr<IConsentView> ConsentService::ConsentViewInfo::CreateInstance() const {
    return ReflectionUtility::CreateAs<IConsentView>(*consentViewType);
}

void ConsentService::Initialize() {
    configNode = Core::Config->GetConfigNode<ConsentConfigNode>();
    if (!Core::Config->ContainsPropertyTreeKey(ConsentConfigNode::ConfigKey)) {
        Log::ErrorFormat("'{0}' is not set up. This is required for {1} to work.", "ConsentConfigNode",
                         "ConsentService");
        return;
    }
    CreateViewsInfos();
    AskForConsentAutomatically().Detach();
}

void ConsentService::Deinitialize() {
    consentViewInfos.clear();
    supportedConsentTypes = didAskForConsent = ConsentType::None;
}

void ConsentService::CreateViewsInfos() {
    for (auto& entry : configNode->consentTypeViewConfigurations) {
        auto& name = entry.consentViewTypeName;
        if (name.empty()) continue;
        auto type = ReflectionUtility::GetTypeIncludingFormerNames(name);
        if (!type || !type->IsAssignableTo(TypeOf<IConsentView>())) {
            Log::ErrorFormat("{0} consent view type '{1}' not found. Check '{2}'.", "ConsentService", name,
                             "ConsentConfigNode");
            continue;
        }
        auto known = std::ranges::find(consentViewInfos, type, &ConsentViewInfo::consentViewType);
        if (known == consentViewInfos.end())
            known = consentViewInfos.insert(known, {type, ConsentType::None});
        known->consentType = known->consentType | entry.consentType;
        supportedConsentTypes = supportedConsentTypes | entry.consentType;
    }
    std::ranges::stable_sort(consentViewInfos, {}, [](auto& info) { return PriorityOf(info.consentType); });
}

Task<> ConsentService::AskForConsentAutomatically() {
    Log::InfoFormat("{0} {1}", "ConsentService", "AskForConsentAutomatically");
    auto types = ConsentType::None;
    for (auto& entry : configNode->consentTypeViewConfigurations) {
        if (entry.askForConsentAutomatically && !entry.consentViewTypeName.empty())
            types = types | entry.consentType;
    }
    if (types == ConsentType::None) co_return;
    auto self = shared_from_this();
    try {
        co_await AskForConsentAsync(types);
    } catch (const TaskCancelled&) {
        // The application quits, so nobody needs the answer.
    } catch (const std::exception& error) {
        // Services may wait for the answer: Refuse() raises AskForConsentFailed for them.
        Log::ErrorFormat("{0} {1} {2}", "ConsentService", "AskForConsentAutomatically", error.what());
        Refuse(error.what());
    }
}

// Asking the user

Task<ConsentViewResult> ConsentService::AskForConsentAsync(ConsentType requested) {
    auto self = shared_from_this();  // keeps the service alive if the SDK stops before the answer
    if (auto missing = requested & ~supportedConsentTypes; missing != ConsentType::None) {
        Log::ErrorFormat(
            "{0} {1} unable to ask for consent of type '{2}'. Supported consent types are '{3}'. Configure "
            "consent views for missing types in '{4}'.",
            "ConsentService", "AskForConsentAsync", ToText(missing), ToText(supportedConsentTypes),
            "ConsentConfigNode");
        co_return Refuse("Unable to ask for consent. Unsupported consent type.");
    }
    ConsentViewResult all;
    auto infos = consentViewInfos;
    for (auto& info : infos) {
        if (!Contains(info.consentType, requested)) continue;
        auto viewName = info.consentViewType->Name();
        Log::InfoFormat("{0} {1} for type {2} using view {3}.", "ConsentService", "AskForConsentAsync",
                        ToText(info.consentType), viewName);
        auto view = info.CreateInstance();
        if (auto unknown = info.consentType & ~view->SupportedConsentTypes(); unknown != ConsentType::None) {
            Log::ErrorFormat(
                "{0} {1} '{2}' does not support consent types '{3}'. Asking for consent type '{4}' failed. "
                "Fix configuration in '{5}'.",
                "ConsentService", "AskForConsentAsync", viewName, ToText(unknown), ToText(requested),
                "ConsentConfigNode");
            co_return Refuse("Configuration error. Invalid consent type for view.");
        }
        ConsentViewResult result;
        try {
            result = co_await view->Show();
        } catch (const TaskCancelled&) {
            throw;
        } catch (const std::exception& error) {  // go on: answers on other screens stay valid
            result.Error = error.what();
        }
        Log::Info([&] {
            return "ConsentService AskForConsentAsync for type " + ToText(info.consentType) + " using view " +
                   viewName + ". Result is " + AnswersIn(result);
        });
        if (result.Error.empty()) {
            all.Consents.insert(all.Consents.end(), result.Consents.begin(), result.Consents.end());
            continue;
        }
        didAskForConsent = didAskForConsent | info.consentType;
        AskForConsentFailed.RaiseLogged("Error after a failed question for consent: ", result.Error);
        all.ConsentErrors[info.consentType] = result.Error;
    }
    ApplyConsentChange(all.Consents);
    if (!all.ConsentErrors.empty()) all.Error = "Error while showing consents in at least one consent view.";
    co_return all;
}

ConsentViewResult ConsentService::Refuse(const std::string& error) {
    AskForConsentFailed.RaiseLogged("Error after a failed question for consent: ", error);
    return {{}, error, {}};
}

void ConsentService::ApplyConsentChange(const std::vector<Consent>& changed) {
    constexpr std::string_view ListenerError = "Error after a change of consent: ";
    std::vector<ConsentType> types;
    for (auto& consent : changed) {
        if (std::ranges::count(types, consent.Type) == 0) types.push_back(consent.Type);
        didAskForConsent = didAskForConsent | consent.Type;
        if (!consent.ServiceIdentifier.empty()) {
            std::lock_guard hold(mutex);
            consents[consent.ServiceIdentifier] = consent;
        }
        ConsentStatusChanged.RaiseLogged(ListenerError, consent.Type, consent.ServiceIdentifier,
                                         consent.Status);
    }
    for (auto type : types) ConsentChanged.RaiseLogged(ListenerError, type);
}

Task<ConsentViewResult> ConsentService::OpenConsentManagementAsync() {
    auto self = shared_from_this();
    auto legal = std::ranges::find(consentViewInfos, ConsentType::Legal, &ConsentViewInfo::consentType);
    if (legal == consentViewInfos.end()) {
        co_return ConsentViewResult{
            {}, "Unable to open consent management: legal consent view is not configured.", {}};
    }
    auto view = legal->CreateInstance();
    auto result = co_await view->ShowLegalConsentManagement();
    if (result.Error.empty()) ApplyConsentChange(result.Consents);
    co_return result;
}

// Reading the user's decisions

std::vector<Consent> ConsentService::GetConsents(ConsentType consentType) const {
    if (std::ranges::count(ConsentPriority, consentType) == 0) {
        Log::WarningFormat(
            "{0} {1} invalid '{2}'. {1} method does not support '{2}' parameter in form of bitmask.",
            "ConsentService", "GetConsents", "consentType");
        return {};
    }
    if (consentType == ConsentType::AdvertisingIdentifier) {
        auto isUnavailable = [&](const ConsentTypeViewConfiguration& entry) {
            return entry.consentType == consentType && entry.consentViewTypeName.empty();
        };
        if (configNode && std::ranges::any_of(configNode->consentTypeViewConfigurations, isUnavailable))
            return {{consentType, "", ConsentStatus::Unavailable}};
        auto identifier = Core::ShareService<AdvertisingId::IAdvertisingIdService>();
        return {
            {consentType, "", identifier ? identifier->GetCachedConsentStatus() : ConsentStatus::Unknown}};
    }
    std::vector<Consent> found;
    std::lock_guard hold(mutex);
    for (auto [id, consent] : consents) {
        if (consent.Type == consentType) found.push_back(consent);
    }
    return found;
}

ConsentStatus ConsentService::GetConsentStatus(const std::string& serviceId) const {
    std::lock_guard hold(mutex);
    auto found = consents.Find(serviceId);
    return found ? found->Status : ConsentStatus::Unknown;
}

bool ConsentService::DidAskForConsent(ConsentType consentType) const {
    return consentType != ConsentType::None && (didAskForConsent & consentType) == consentType;
}

// Registration of the types

void ConsentTypeViewConfiguration::Describe(TypeBuilder<ConsentTypeViewConfiguration>& type) {
    type.Field<&ConsentTypeViewConfiguration::consentType>()
        .Field<&ConsentTypeViewConfiguration::consentViewTypeName>()
        .Field<&ConsentTypeViewConfiguration::askForConsentAutomatically>();
}

void ConsentConfigNode::Describe(TypeBuilder<ConsentConfigNode>& type) {
    type.Field<&ConsentConfigNode::consentTypeViewConfigurations>();
}

void ConsentService::Describe(TypeBuilder<ConsentService>& type) { type.With(RequiredServicesAttribute{}); }

void RegisterConsentService(TypeRegistry& types) {
    types.AddInterface<IConsentView>("Veltrane.Privacy.IConsentView");
    types.Add<ConsentTypeViewConfiguration>("Veltrane.Privacy.Configuration.ConsentTypeViewConfiguration");
    types.Add<ConsentConfigNode>("Veltrane.Privacy.Configuration.ConsentConfigNode");
    types.Add<ConsentService, CoreService, IConsentService>("Veltrane.Privacy.ConsentService");
}

}  // namespace Veltrane::Privacy
