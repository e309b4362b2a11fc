/*
 * Stands in for two vendor libraries, so that the game can run without the real ones. Calls that
 * only pass information to a vendor have empty bodies, and most calls that need an answer get a
 * fixed one. In the social network, logins, graph requests, shares and invitations all go through
 * Refuse(), so IsLoggedIn() can stay false. Each object gets a VendorBehaviour when it is created
 * and owns a lifetime token for delayed work.
 */
#pragma once

#include "platform/vendors/AttributionKit.h"
#include "platform/vendors/SocialNetworkKit.h"
#include "sdk/log/Namespaces.h"
#include "sdk/vendors/VendorBehaviour.h"

namespace Veltrane {

/// Simulates the attribution library: reports that the player didn't install the game through an
/// advertisement.
class SimulatedAttribution : public AttributionKit {
public:
    explicit SimulatedAttribution(VendorBehaviour behaviour) : behaviour(behaviour) {}

    void Initialize(const std::string& accountKey, const std::string& applicationId) override;
    void SubscribeToDeepLinks() override {}
    void SetDebug(bool) override {}
    void CollectConsentStrings(bool) override {}
    // The connector isn't kept, so this object learns nothing about purchases.
    void ObservePurchases(const PurchaseConnector&) override {}
    void SetCustomerUserId(const std::string&) override {}
    void SetInviteLink(const std::string&) override {}
    void Start() override;
    void SetUninstallToken(const std::string&) override {}
    void SendEvent(const std::string&, const Parameters&) override {}
    void LogAdRevenue(const AdRevenue&, const Parameters&) override {}
    void SetAdditionalData(const Parameters&) override {}
    // A constant, so it is the same on each device and can be read before Initialize() or Start().
    std::string DeviceId() override { return "simulated"; }
    Data ReadConversionData(const std::string& json) override;

private:
    VendorBehaviour behaviour;
    /// Timers hold a weak_ptr to it, and do nothing once this object is destroyed.
    std::shared_ptr<int> lifetime = std::make_shared<int>();
};

/// Simulates the social network's library. Logins and requests end as if the player had cancelled them.
class SimulatedSocialNetwork : public SocialNetworkKit {
public:
    explicit SimulatedSocialNetwork(VendorBehaviour behaviour) : behaviour(behaviour) {}

    bool IsInitialized() override { return isInitialized; }
    bool IsLoggedIn() override { return false; }
    void Initialize(const Settings& settings, std::function<void()> ready,
                    std::function<void(bool isGameShown)> viewChanged) override;
    void ActivateApp() override {}
    void SetDataProcessingOptions(const std::vector<std::string>&) override {}
    void SetAutomaticEvents(bool) override {}
    void SetAdvertiserTracking(bool) override {}
    void LogEvent(const std::string&, std::optional<float>, const std::optional<Parameters>&) override {}
    void LogPurchase(float, const std::string&, const std::optional<Parameters>&) override {}
    // Doesn't look at isInitialized, so a login before Initialize() ends in the same way as one
    // after it.
    void LogIn(bool, const std::vector<std::string>&, Answered answered) override { Refuse(answered); }
    void LogOut() override {}
    void RequestGraph(const std::string&, const std::string&, const OrderedMap<std::string, std::string>&,
                      Answered answered) override {
        Refuse(answered);
    }
    void RequestGraph(const std::string&, const std::string&, const WebForm&, Answered answered) override {
        Refuse(answered);
    }
    void ShareLink(const std::string&, Answered answered) override { Refuse(answered); }
    void Invite(const std::string&, Answered answered) override { Refuse(answered); }

private:
    // Static, so it has no access to `behaviour`: callers are refused in the same way, whichever
    // behaviour the object was created with.
    static void Refuse(const Answered& answered);

    VendorBehaviour behaviour;
    bool isInitialized = false;
    // A weak_ptr to it expires with this object, so a delayed call can test it before it uses
    // `this`.
    std::shared_ptr<int> lifetime = std::make_shared<int>();
};

}  // namespace Veltrane
