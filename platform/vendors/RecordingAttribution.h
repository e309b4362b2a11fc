#pragma once

#include "platform/vendors/AttributionKit.h"

namespace platform {

/// Replaces the attribution library, for example in tests. It only records the calls as text in `calls`. It
/// raises no signals by itself: a test raises those that it needs.
class RecordingAttribution : public AttributionKit {
public:
    std::vector<std::string> calls;
    std::function<Data(const std::string& json)> reader = [](auto&) { return Data(); };

    void Initialize(const std::string& accountKey, const std::string& applicationId) override {
        Record("Initialize " + accountKey + " " + applicationId);
    }
    void SubscribeToDeepLinks() override { Record("SubscribeToDeepLinks"); }
    void SetDebug(bool) override {}
    void CollectConsentStrings(bool) override {}
    void ObservePurchases(const PurchaseConnector&) override { Record("ObservePurchases"); }

    void SetCustomerUserId(const std::string& id) override { Record("SetCustomerUserId " + id); }
    void SetInviteLink(const std::string& templateId) override { Record("SetInviteLink " + templateId); }
    void Start() override { Record("Start"); }
    void SetUninstallToken(const std::string& token) override { Record("SetUninstallToken " + token); }

    void SendEvent(const std::string& name, const Parameters& parameters) override {
        Record(name + TextOf(parameters));
    }
    void LogAdRevenue(const AdRevenue& revenue, const Parameters& parameters) override {
        Record("LogAdRevenue " + revenue.network + " " + std::to_string(revenue.mediation) + " " +
               revenue.currency + TextOf(parameters));
    }
    void SetAdditionalData(const Parameters& data) override { Record("SetAdditionalData" + TextOf(data)); }
    std::string DeviceId() override { return "device"; }
    Data ReadConversionData(const std::string& json) override { return reader(json); }

private:
    static std::string TextOf(const Parameters& parameters) {
        std::string text;
        for (auto [key, value] : parameters) text += " " + key + "=" + value;
        return text;
    }
    void Record(std::string call) { calls.push_back(std::move(call)); }
};

}  // namespace platform
