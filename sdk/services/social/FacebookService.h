/*
 * Declares the settings for the social network's library and the service that wraps its login,
 * event logging, graph requests, sharing and invitations. The state falls into two lifetimes: the
 * kit pointer, the settings and the consent connections belong to one service object, while the
 * start flag and the event queue sit in a static holder that each new service object takes its
 * share from.
 */
#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>

#include "platform/vendors/SocialNetworkKit.h"
#include "sdk/config/ConfigNode.h"
#include "sdk/config/QfsdkConfigurationImport.h"
#include "sdk/core/Lasting.h"
#include "sdk/services/IConsentService.h"
#include "sdk/services/IFacebookService.h"

namespace Veltrane::Facebook {

namespace Configuration {

class FacebookConfigNode : public ConfigNode, public IQfsdkConfigurationImportingConfigNode {
public:
    // Static and constexpr, so the key can be read without creating a node; Key() returns the same
    // constant through the virtual interface.
    static constexpr std::string_view ConfigKey = "facebook";
    std::string_view Key() const override { return ConfigKey; }

    bool ImportConfigurationFromQfsdk(const IQfsdkConfigurationImporter& importer) override;

    std::string appId;
    std::string displayName;
    std::string clientToken;
    bool initializeAutomatically = true;
    bool cookie = true;
    bool status = true;
    bool xfbml = false;
    bool enableContentProvider = true;

    static void Describe(TypeBuilder<FacebookConfigNode>& type);
};

}  // namespace Configuration

/// Service for the social network's library. Initializes the library once the user has decided whether the
/// advertising identifier may be used.
class FacebookService : public CoreService, public IFacebookService {
public:
    bool IsSdkInitialized() const override;
    bool IsLoggedIn() const override;
    void InitializeSdk() override;
    using IFacebookService::FacebookLogin;
    // An override hides the base class's other overloads of the same name. The using declaration
    // above brings them back, so shorter calls still compile on this class.
    void FacebookLogin(const std::vector<std::string>& permissions, bool readPermission,
                       Callback<LoginResult> callback) override;
    void FacebookLogout() override;
    void LogEvent(const std::string& logEventName) override;
    void LogEvent(const std::string& logEventName, float valueToSum, const Parameters& parameters) override;
    using IFacebookService::LogPurchase;
    void LogPurchase(float purchaseValue, const std::string& currency, const Parameters& parameters) override;
    void LogLevelEvent(int32_t level) override;
    void LogCompletedTutorial(const std::string& contentId, bool success) override;
    void LogSpentCreditsEvent(const std::string& contentId, const std::string& contentType,
                              float totalValue) override;
    using IFacebookService::GraphApiCall;
    void GraphApiCall(const std::string& query, HttpMethod httpMethod, const WebForm& wwwForm,
                      Callback<GraphApiResult> callback) override;
    void GraphApiCall(const std::string& query, HttpMethod httpMethod, const FormData& formData,
                      Callback<GraphApiResult> callback) override;
    void ShareLink(const std::string& link, Callback<ShareResult> callback) override;
    void Invite(const std::string& message, Callback<InviteResult> callback) override;

    static void Describe(TypeBuilder<FacebookService>& type);

protected:
    void Initialize() override;
    void Deinitialize() override;

private:
    struct FbEvent {
        std::string eventName;
        // Optional, so that an event without a value stays distinct from one whose value is 0.
        std::optional<float> eventValue;
        std::optional<Parameters> parameters;
    };
    /// State that outlives a restart of the SDK, because the social network's library can't be stopped.
    struct KeptState {
        // Kept outside the service object so that a service created after a restart can tell that
        // the start was already begun.
        bool initStarted = false;
        std::deque<FbEvent> eventsQueue;
    };
    static Lasting<KeptState> lasting;

    bool IsReadyFor(std::string_view operation) const;
    // One template serves both public GraphApiCall overloads, with Form as WebForm or FormData.
    template <class Form>
    void RequestGraph(const std::string& query, HttpMethod httpMethod, const Form& form,
                      Callback<GraphApiResult> callback);
    // Takes the event by value, so a temporary can be moved in without copying its strings and
    // parameters.
    void Send(std::string_view operation, FbEvent fbEvent);
    void LogToKit(const FbEvent& fbEvent);
    bool HasAdvertisingIdConsents() const;
    void StartWhenAllowed();
    void OnInitComplete();
    void OnViewChanged(bool isGameShown);
    void SetLegalConsent();
    void SetAdvertisingIdConsent();
    void OnConsentChanged(Privacy::ConsentType consentType);

    std::shared_ptr<Configuration::FacebookConfigNode> configNode;
    // Fetched when the object is constructed. The shared pointer gives this service its own hold
    // on the state.
    std::shared_ptr<KeptState> kept = lasting.Get();
    SocialNetworkKit* kit = nullptr;  ///< null while the service isn't initialized
    ScopedConnection consentChanged, consentFailed;
};

}  // namespace Veltrane::Facebook
