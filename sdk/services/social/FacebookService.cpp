/*
 * Connects the game to the social network's library and holds its start back until the user has
 * decided about the advertising identifier. Initialize() and each change of that consent lead to
 * StartWhenAllowed(), which may call InitializeSdk(); the library then answers through
 * OnInitComplete(). Events sent before that wait in a queue, while other requests are refused with
 * a warning. Answers to requests are converted by Answer() and passed to the caller's callback.
 * The queue and the mark of a pending start are kept apart from the service's other members.
 */
#include "sdk/services/social/FacebookService.h"

#include <array>

#include "platform/core/TypeRegistry.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/core/TesterContract.h"
#include "sdk/log/Log.h"
#include "sdk/services/IAdvertisingIdService.h"
#include "sdk/services/consent/VendorConsent.h"

namespace Veltrane::Facebook {

using Configuration::FacebookConfigNode;
using Privacy::ConsentStatus;
using Privacy::ConsentType;
using Privacy::IConsentService;

// Static, so it belongs to no single service object.
Lasting<FacebookService::KeptState> FacebookService::lasting;

namespace {

constexpr std::string_view ServiceName = "FacebookService";

/// The service that runs now, or null. The library's callbacks use it, because they may come after the
/// service that set them was stopped.
FacebookService* Running() { return dynamic_cast<FacebookService*>(Core::GetService<IFacebookService>()); }

// Only the first entry counts. A missing consent service or an empty list gives Unknown, which
// holds back the automatic start.
ConsentStatus AdvertisingIdStatus() {
    auto consent = Core::GetService<IConsentService>();
    if (!consent) return ConsentStatus::Unknown;
    auto consents = consent->GetConsents(ConsentType::AdvertisingIdentifier);
    return consents.empty() ? ConsentStatus::Unknown : consents.front().Status;
}

/// Creates a callback for the library. It converts the library's answer to a ResultType and passes it to
/// `callback`. `fill` sets the members that ResultType has in addition to Result.
template <class ResultType, class Fill>
SocialNetworkKit::Answered Answer(std::function<void(const ResultType&)> callback, Fill fill) {
    // Owns the callback, because the answer comes after the request has returned. The common
    // members are set first, then `fill` adds those of ResultType, so it can already read the
    // common ones.
    return [callback = std::move(callback), fill](const SocialNetworkKit::Answer& answer) {
        if (!callback) return;
        ResultType result;
        result.Error = answer.error;
        result.Cancelled = answer.isCancelled;
        result.ResultDictionary = answer.values;
        result.RawResult = answer.raw;
        fill(result, answer);
        callback(result);
    };
}

}  // namespace

// Initialization of the service and the library

void FacebookService::Initialize() {
    configNode = Core::Config->GetConfigNode<FacebookConfigNode>();
    kit = &SocialNetworkKit::Current();
    auto consent = Core::GetService<IConsentService>();
    if (consent) {
        // A failed question is only logged. The status is read anew when it is needed, so there is
        // nothing to reset.
        consentFailed = consent->AskForConsentFailed.Add([](const std::string& error) {
            Log::InfoFormat("{0} :: {1} :: {2}", ServiceName, "ConsentFailed", error);
        });
        consentChanged = consent->ConsentChanged.Add(this, &FacebookService::OnConsentChanged);
    }
    try {
        // If the library was initialized while this service was stopped, OnInitComplete() wasn't called yet.
        if (kept->initStarted && kit->IsInitialized()) OnInitComplete();
        // Does nothing if the library is already initialized, so it can follow OnInitComplete()
        // without starting twice.
        StartWhenAllowed();
    } catch (...) {
        // Drops the connections made above, so that a service that failed to start no longer
        // reacts to changes of consent.
        Deinitialize();
        throw;
    }
}

void FacebookService::Deinitialize() {
    consentChanged.Disconnect();
    consentFailed.Disconnect();
    // From now on IsSdkInitialized() is false, even if the library itself goes on. Events are then
    // queued again, and other requests are refused.
    kit = nullptr;
}

void FacebookService::StartWhenAllowed() {
    // The consent is checked last, because that check may log a warning, which would be pointless
    // if the start is switched off or already done.
    if (!IsSdkInitialized() && configNode->initializeAutomatically && HasAdvertisingIdConsents())
        InitializeSdk();
}

bool FacebookService::HasAdvertisingIdConsents() const {
    auto status = AdvertisingIdStatus();
    if (status == ConsentStatus::Unavailable) {
        Log::WarningFormat(
            "{0} :: {1} :: Advertising ID Consent Status Unavailable. Check Consent Service configuration, "
            "Facebook required Advertising Id consent for proper working.",
            ServiceName, "HasAdvertisingIdConsents");
    }
    // The question is whether there is a decision, not what it is. Denied lets the library start
    // as well, and SetAdvertisingIdConsent() passes the refusal on. Unavailable also passes,
    // because waiting longer for an answer may be in vain.
    return status != ConsentStatus::Unknown;
}

void FacebookService::InitializeSdk() {
    // Between the request and the library's answer, IsInitialized() is still false. initStarted
    // covers this gap and keeps a second call from starting the library again. The consent isn't
    // checked here but in StartWhenAllowed(), so a direct call starts the library without it.
    if (!kit || kit->IsInitialized() || kept->initStarted) return;
    kept->initStarted = true;
    SocialNetworkKit::Settings settings{.applicationId = configNode->appId,
                                        .clientToken = configNode->clientToken,
                                        .cookie = configNode->cookie,
                                        .logging = Log::CanDisplayLog(Severity::Info),
                                        .status = configNode->status,
                                        .xfbml = configNode->xfbml,
                                        .frictionlessRequests = true,
                                        .locale = "en_US"};
    auto ready = [] {
        if (auto service = Running()) service->OnInitComplete();
    };
    auto viewChanged = [](bool isGameShown) {
        if (auto service = Running()) service->OnViewChanged(isGameShown);
    };
    try {
        kit->Initialize(settings, ready, viewChanged);
    } catch (...) {
        // Otherwise the mark would stay set and each later attempt would return at once.
        kept->initStarted = false;
        throw;
    }
}

void FacebookService::OnInitComplete() {
    // The kit is null after Deinitialize(), and the steps below use it without a check.
    if (!kit) return;
    Log::InfoFormat("{0} :: {1}", ServiceName, "OnInitComplete");
    kept->initStarted = false;
    // The order matters: the library learns both consents before the app is activated and before
    // the waiting events are sent. Listeners hear last that it is ready, when the queue is already
    // empty.
    SetLegalConsent();
    SetAdvertisingIdConsent();
    kit->ActivateApp();
    // Sends the events in the order of their arrival. LogToKit() logs a failure, so one bad event
    // is dropped and the rest still go out.
    for (auto& queue = kept->eventsQueue; !queue.empty(); queue.pop_front()) {
        LogToKit(queue.front());
    }
    SdkInitialized.RaiseLogged("Error as the social network was ready: ");
}

void FacebookService::OnViewChanged(bool isGameShown) {
    // The log tells whether the game is hidden, the reverse of the parameter. If the game is shown
    // again, it says false and ViewClosed is raised; if it is covered, it says true and
    // ViewWillShow is raised.
    Log::InfoFormat("{0} :: {1} :: {2}", ServiceName, "OnHideGame", !isGameShown);
    (isGameShown ? ViewClosed : ViewWillShow).RaiseLogged("Error around a view of the social network: ");
}

// Passing the user's consent to the library

void FacebookService::OnConsentChanged(ConsentType consentType) {
    // Before the library runs, only the advertising identifier matters, because it can allow the
    // start. The legal consent needs no step then: OnInitComplete() reads it.
    if (IsSdkInitialized()) {
        if (consentType == ConsentType::Legal) SetLegalConsent();
    } else if (consentType == ConsentType::AdvertisingIdentifier) {
        StartWhenAllowed();
    }
}

void FacebookService::SetLegalConsent() {
    auto status = Privacy::StatusOf(Privacy::Templates::SocialNetwork);
    Log::InfoFormat("{0} :: {1} :: {2}", ServiceName, "SetLegalConsent", ToText(status));
    // The empty options are set only with a granted consent. Automatic events are switched on or
    // off each time, and any status but Granted, even Unknown, switches them off.
    if (status == ConsentStatus::Granted) kit->SetDataProcessingOptions({});
    kit->SetAutomaticEvents(status == ConsentStatus::Granted);
}

void FacebookService::SetAdvertisingIdConsent() {
    auto status = AdvertisingIdStatus();
    Log::InfoFormat("{0} :: {1} :: {2}", ServiceName, "SetAdvertisingIdConsent", ToText(status));
    // Without a decision by the user, the library keeps the setting it has.
    if (status == ConsentStatus::Granted || status == ConsentStatus::Denied)
        kit->SetAdvertiserTracking(status == ConsentStatus::Granted);
}

// Events, login and other requests to the library

bool FacebookService::IsSdkInitialized() const { return kit && kit->IsInitialized(); }
bool FacebookService::IsLoggedIn() const { return kit && kit->IsLoggedIn(); }

// Guards the requests that need a running library. After false the caller must not touch `kit`,
// which may be null.
bool FacebookService::IsReadyFor(std::string_view operation) const {
    if (IsSdkInitialized()) return true;
    Log::WarningFormat("{0} :: {1} :: {2}", ServiceName, operation,
                       "Facebook is not Initialized, check if method is not invoked too fast and if "
                       "configuration is correct.");
    return false;
}

void FacebookService::LogToKit(const FbEvent& fbEvent) {
    // A failure of the kit is logged and doesn't reach the game, since an event isn't worth
    // interrupting the caller.
    RunLogged([&] { kit->LogEvent(fbEvent.eventName, fbEvent.eventValue, fbEvent.parameters); },
              "The social network's kit has failed: ");
}

// Sends an event now or keeps it for OnInitComplete(). If 1000 events wait already, the new one is
// dropped and the older ones stay.
void FacebookService::Send(std::string_view operation, FbEvent fbEvent) {
    constexpr size_t MostWaiting = 1000;  // limits the memory if the library never starts
    if (IsReadyFor(operation)) {
        LogToKit(fbEvent);
    } else if (kept->eventsQueue.size() < MostWaiting) {
        kept->eventsQueue.push_back(std::move(fbEvent));
    }
}

void FacebookService::LogEvent(const std::string& logEventName) {
    // Both the value and the parameters are absent here, which differs from the other overload: it
    // passes its parameters on even if they are empty.
    Send("LogEvent", {logEventName, std::nullopt, std::nullopt});
}

void FacebookService::LogEvent(const std::string& logEventName, float valueToSum,
                               const Parameters& parameters) {
    Send("LogEvent", {logEventName, valueToSum, parameters});
}

void FacebookService::LogLevelEvent(int32_t level) {
    // Level 7 is sent as the parameter fb_level = 7. There is no value to sum, because adding up
    // levels would mean nothing.
    Send("LogLevelEvent", {"fb_mobile_level_achieved", std::nullopt, Parameters{{"fb_level", level}}});
}

void FacebookService::LogCompletedTutorial(const std::string& contentId, bool success) {
    // The success is sent as a number: 1 for true, 0 for false.
    Send("LogCompletedTutorial",
         {"fb_mobile_tutorial_completion", std::nullopt,
          Parameters{{"fb_content_id", contentId}, {"fb_success", int32_t(success)}}});
}

void FacebookService::LogSpentCreditsEvent(const std::string& contentId, const std::string& contentType,
                                           float totalValue) {
    Send("LogSpentCreditsEvent",
         {"fb_mobile_spent_credits", totalValue,
          Parameters{{"fb_content_id", contentId}, {"fb_content_type", contentType}}});
}

void FacebookService::LogPurchase(float purchaseValue, const std::string& currency,
                                  const Parameters& parameters) {
    // A purchase isn't queued like the events. If the library isn't ready, it is dropped and only
    // the warning remains.
    if (!IsReadyFor("LogPurchase")) return;
    // Empty parameters are passed as absent.
    kit->LogPurchase(purchaseValue, currency, parameters.empty() ? std::nullopt : std::optional(parameters));
}

void FacebookService::FacebookLogin(const std::vector<std::string>& permissions, bool readPermission,
                                    Callback<LoginResult> callback) {
    // If the library isn't ready, the callback isn't called, so the caller must not wait for it
    // without checking IsSdkInitialized().
    if (!IsReadyFor("FacebookLogin")) return;
    // Copies the pointer to the kit, because Deinitialize() may set the member to null while the
    // login is still open.
    auto fill = [kit = kit](LoginResult& result, const SocialNetworkKit::Answer& answer) {
        result.IsLoggedIn = kit->IsLoggedIn();
        result.AuthenticationTokenString = answer.authenticationToken;
        // Without an access token, for example after a cancelled login, the members below keep
        // their defaults. IsLoggedIn comes from the kit and not from this answer, so it can be
        // true even then.
        if (!answer.accessToken) return;
        result.UserId = answer.accessToken->userId;
        result.AccessTokenString = answer.accessToken->text;
        result.ExpirationTime = answer.accessToken->expires;
        result.Permissions = answer.accessToken->permissions;
    };
    kit->LogIn(readPermission, permissions, Answer(std::move(callback), fill));
}

void FacebookService::FacebookLogout() {
    if (IsReadyFor("FacebookLogout")) kit->LogOut();
}

// One body for both kinds of form. The two GraphApiCall() overloads below differ only in the type
// they pass on as `form`.
template <class Form>
void FacebookService::RequestGraph(const std::string& query, HttpMethod httpMethod, const Form& form,
                                   Callback<GraphApiResult> callback) {
    // Indexed by the numeric value of HttpMethod, so the order must match it. at() throws on a
    // value beyond the three names instead of reading past the array.
    constexpr std::array Names = {"GET", "POST", "DELETE"};
    if (!IsReadyFor("GraphApiCall")) return;
    auto fill = [](GraphApiResult& result, const SocialNetworkKit::Answer& answer) {
        result.ResultList = answer.list;
        result.Texture = answer.picture;
    };
    kit->RequestGraph(query, Names.at(static_cast<size_t>(httpMethod)), form,
                      Answer(std::move(callback), fill));
}

void FacebookService::GraphApiCall(const std::string& query, HttpMethod httpMethod, const WebForm& wwwForm,
                                   Callback<GraphApiResult> callback) {
    RequestGraph(query, httpMethod, wwwForm, std::move(callback));
}

void FacebookService::GraphApiCall(const std::string& query, HttpMethod httpMethod, const FormData& formData,
                                   Callback<GraphApiResult> callback) {
    RequestGraph(query, httpMethod, formData, std::move(callback));
}

void FacebookService::ShareLink(const std::string& link, Callback<ShareResult> callback) {
    if (!IsReadyFor("ShareLink")) return;
    // The answer's post identifier is the only member to add; Answer() sets the error, the
    // cancellation and the raw text.
    kit->ShareLink(link, Answer(std::move(callback),
                                [](ShareResult& result, auto& answer) { result.PostId = answer.postId; }));
}

void FacebookService::Invite(const std::string& message, Callback<InviteResult> callback) {
    if (!IsReadyFor("Invite")) return;
    kit->Invite(message, Answer(std::move(callback), [](InviteResult& result, auto& answer) {
                    result.RequestId = answer.requestId;
                    result.Recipients = answer.recipients;
                }));
}

// Configuration and registration of the types

bool FacebookConfigNode::ImportConfigurationFromQfsdk(const IQfsdkConfigurationImporter& importer) {
    constexpr std::string_view Section = "FacebookConfigNode";
    // Stops at the first setting that can't be imported: without a display name, the application's
    // identifier isn't tried. True means that both were imported.
    return ImportSetting(importer, Section, "Facebook_displayName", displayName) &&
           ImportSetting(importer, Section, "Facebook_appId", appId);
}

void FacebookConfigNode::Describe(TypeBuilder<FacebookConfigNode>& type) {
    using Node = FacebookConfigNode;
    type.Field<&Node::appId>()
        .Field<&Node::displayName>()
        .Field<&Node::clientToken>()
        .Field<&Node::initializeAutomatically>()
        .Field<&Node::cookie>()
        .Field<&Node::status>()
        .Field<&Node::xfbml>()
        .Field<&Node::enableContentProvider>();
}

void FacebookService::Describe(TypeBuilder<FacebookService>& type) {
    // Concerns the order of the start: the consent service should be there when Initialize()
    // connects to its signals. Initialize() also copes with its absence, but the status then stays
    // Unknown and the library doesn't start by itself.
    type.With(InitializeAfterServicesAttribute::Of<IConsentService, AdvertisingId::IAdvertisingIdService>());
}

/// Section of the tester overlay for the login and for test events.
class FacebookFoldout : public TesterGUI::ITesterGUIFoldout {
public:
    std::string Name() const override { return "Facebook"; }
    void FillContent(TesterGUI::IElementFactory& factory) override {
        using Rows = TesterGUI::ElementFactoryExtensions;
        // Without the service the section stays empty.
        if (!Core::GetService<IFacebookService>()) return;
        using ShowText = TesterGUI::IElementFactory::OnText;
        // Adds a button whose action gets the service and a way to show text. `press` is a plain
        // function pointer, so the lambdas below can't capture anything. The service is looked up
        // at each press, because it may have been stopped since the section was built.
        auto button = [](auto& section, const char* label,
                         void (*press)(IFacebookService&, const ShowText&)) {
            Rows::AddButton(*section, label, [press, tell = Rows::Teller(*section)] {
                if (auto service = Core::GetService<IFacebookService>()) press(*service, tell);
            });
        };
        auto start = Rows::AddSubFactory(factory, "Initialize");
        // Calls InitializeSdk() directly, so neither initializeAutomatically nor the consent is
        // checked.
        button(start, "Initialize", [](auto& service, auto&) { service.InitializeSdk(); });
        auto login = Rows::AddSubFactory(factory, "Login");
        button(login, "Is Login In", [](auto& service, auto& tell) {
            tell(Format("FACEBOOK LOGGED IN? :: {0}", service.IsLoggedIn()));
        });
        button(login, "Login", [](auto& service, auto& tell) {
            // Asks for no particular permissions. `tell` is copied into the callback, because the
            // answer comes after the press has been handled.
            service.FacebookLogin({}, [tell](const LoginResult& result) {
                tell(Format("FACEBOOK LOGGED IN? :: {0} whole result {1}", result.IsLoggedIn,
                            result.ToString()));
            });
        });
        button(login, "Logout", [](auto& service, auto&) { service.FacebookLogout(); });
        auto events = Rows::AddSubFactory(factory, "Events");
        // If the library isn't ready yet, the event joins the queue and goes out after the start.
        button(events, "Send test event", [](auto& service, auto&) { service.LogEvent("Test event"); });
    }
};

void RegisterFacebookService(TypeRegistry& types) {
    types.Add<FacebookConfigNode>("Veltrane.Facebook.Configuration.FacebookConfigNode");
    // Registered under IFacebookService, the interface by which both the tester section and
    // Running() look the service up.
    types.Add<FacebookService, CoreService, IFacebookService>("Veltrane.Facebook.FacebookService");
    types.Add<FacebookFoldout, TesterGUI::ITesterGUIFoldout>("Veltrane.Facebook.FacebookFoldout");
}

}  // namespace Veltrane::Facebook
