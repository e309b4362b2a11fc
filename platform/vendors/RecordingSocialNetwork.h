#pragma once

#include "platform/vendors/SocialNetworkKit.h"

namespace platform {

/// Replaces the library of the social network, for example in tests. It records the calls as text in `calls`
/// and answers all requests as if the player had cancelled them. Call `ready` after Initialize() to
/// finish the initialization.
class RecordingSocialNetwork : public SocialNetworkKit {
public:
    std::vector<std::string> calls;
    bool isInitialized = false;
    std::function<void()> ready = [] {};

    bool IsInitialized() override { return isInitialized; }
    bool IsLoggedIn() override { return false; }
    void Initialize(const Settings& settings, std::function<void()> whenReady,
                    std::function<void(bool)>) override {
        Record("Initialize " + settings.applicationId);
        ready = [this, whenReady = std::move(whenReady)] {
            isInitialized = true;
            whenReady();
        };
    }
    void ActivateApp() override { Record("ActivateApp"); }
    void SetDataProcessingOptions(const std::vector<std::string>&) override {
        Record("SetDataProcessingOptions");
    }
    void SetAutomaticEvents(bool isOn) override { Record("SetAutomaticEvents " + TextOf(isOn)); }
    void SetAdvertiserTracking(bool isOn) override { Record("SetAdvertiserTracking " + TextOf(isOn)); }

    void LogEvent(const std::string& name, std::optional<float>, const std::optional<Parameters>&) override {
        Record(name);
    }
    void LogPurchase(float, const std::string& currency, const std::optional<Parameters>&) override {
        Record("LogPurchase " + currency);
    }
    void LogIn(bool, const std::vector<std::string>&, Answered answered) override { Refuse(answered); }
    void LogOut() override { Record("LogOut"); }
    void RequestGraph(const std::string&, const std::string&, const OrderedMap<std::string, std::string>&,
                      Answered answered) override {
        Refuse(answered);
    }
    void RequestGraph(const std::string& query, const std::string& method, const WebForm& form,
                      Answered answered) override {
        auto call = method + " " + query;
        for (auto& file : form.files) call += " " + file.name;
        Record(call);
        Refuse(answered);
    }
    void ShareLink(const std::string&, Answered answered) override { Refuse(answered); }
    void Invite(const std::string&, Answered answered) override { Refuse(answered); }

private:
    static void Refuse(const Answered& answered) {
        Answer answer;
        answer.isCancelled = true;
        answered(answer);
    }
    static std::string TextOf(bool isOn) { return isOn ? "on" : "off"; }
    void Record(std::string call) { calls.push_back(std::move(call)); }
};

}  // namespace platform
