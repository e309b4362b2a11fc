#include "tests/sdk/services/ServicesTest.h"

namespace Veltrane::Privacy {
namespace {

class ConsentServiceTest : public ServicesTest {
protected:
    IConsentService& Service() { return *Core::GetService<IConsentService>(); }
};

TEST_F(ConsentServiceTest, AsksForTheVendorsServicesAndThenTheDevice) {
    Start();
    std::vector<std::string> events;
    Service().ConsentChanged.Add([&](ConsentType type) { events.push_back(ToText(type)); });
    Service().ConsentStatusChanged.Add([&](ConsentType, const std::string& id, ConsentStatus status) {
        events.push_back(id + " " + ToText(status));
    });
    EXPECT_EQ(identifier, nullptr);
    AnswerConsent(Decision("a", true) + "," + Decision("b", false));
    EXPECT_FALSE(Service().DidAskForConsent(ConsentType::Legal));
    AnswerIdentifier(true);
    app.Advance(0s);

    EXPECT_TRUE(Service().DidAskForConsent(ConsentType::All));
    EXPECT_EQ(Service().GetConsentStatus("a"), ConsentStatus::Granted);
    EXPECT_EQ(Service().GetConsentStatus("b"), ConsentStatus::Denied);
    EXPECT_EQ(Service().GetConsentStatus("c"), ConsentStatus::Unknown);
    EXPECT_EQ(Service().GetConsents(ConsentType::Legal).size(), 2u);
    EXPECT_THAT(Service().GetConsents(ConsentType::AdvertisingIdentifier),
                ElementsAre(Consent{ConsentType::AdvertisingIdentifier, "", ConsentStatus::Denied}));
    EXPECT_THAT(Service().GetConsents(ConsentType::All), IsEmpty());
    EXPECT_THAT(events, ElementsAre("a Granted", "b Denied", " Denied", "Legal", "AdvertisingIdentifier"));
}

TEST_F(ConsentServiceTest, ThePluginLearnsHowToAsk) {
    Start(std::string(Asking) + R"(,"usercentrics":{"popupLayout":"CenterPopup","shouldPauseHost":false})");
    EXPECT_THAT(calls, testing::Contains(
                           "CoreUsercentrics.showFirstLayerIfNeeded(HostProxyListener, false, 3, false)"));
}

TEST_F(ConsentServiceTest, WhatThePluginSaysWrongIsAnErrorAndEndsTheQuestion) {
    Start();
    std::vector<std::string> errors;
    Service().AskForConsentFailed.Add([&](const std::string& error) { errors.push_back(error); });
    Answer(consent, "ResponseFailed", {"no network"});
    EXPECT_TRUE(Service().DidAskForConsent(ConsentType::Legal));
    EXPECT_NE(identifier, nullptr);  // the identifier is requested all the same

    auto again = Service().AskForConsentAsync(ConsentType::Legal);
    Answer(consent, "ResponseReceived", {"?"});
    EXPECT_TRUE(again.IsDone());
    EXPECT_EQ(errors.size(), 2u);
    EXPECT_EQ(errors.front(), "no network");
    again = Service().AskForConsentAsync(ConsentType::Legal);
    Answer(consent, "ResponseReceived", {JavaValue()});
    EXPECT_TRUE(again.IsDone());
}

TEST_F(ConsentServiceTest, KeepsAnAnswerWhenTheNextQuestionCantBeAsked) {
    android.AddClass(AdvertisingId::AndroidAdvertisingIdService::NativeClassName,
                     {{"fetchAdvertisingIdInfo",
                       [](auto&) -> JavaValue { throw JavaError("The device has no such identifier."); }}});
    Start();
    AnswerConsent(Decision("a", true));
    EXPECT_EQ(Service().GetConsentStatus("a"), ConsentStatus::Granted);
    EXPECT_TRUE(Service().DidAskForConsent(ConsentType::All));
}

TEST_F(ConsentServiceTest, NobodyCanAskForWhatHasNoScreen) {
    Start(R"("consent":{"consentTypeViewConfigurations":[
        {"consentType":1,"consentViewTypeName":"Veltrane.Privacy.UsercentricsConsentView"},
        {"consentType":2,"consentViewTypeName":""}]})");
    auto all = Service().AskForConsentAsync(ConsentType::All);
    EXPECT_EQ(all.Result().Error, "Unable to ask for consent. Unsupported consent type.");
    EXPECT_EQ(consent, nullptr);
    EXPECT_EQ(Service().GetConsents(ConsentType::AdvertisingIdentifier).front().Status,
              ConsentStatus::Unavailable);

    auto legal = Service().AskForConsentAsync(ConsentType::Legal);
    AnswerConsent("");
    EXPECT_TRUE(legal.Result().Error.empty());
    EXPECT_FALSE(Service().DidAskForConsent(ConsentType::Legal));
}

TEST_F(ConsentServiceTest, AnAnswerMayComeAfterTheEndOfTheSdk) {
    Start();
    auto listener = consent;
    Core::ShutDown(true);
    app.Advance(20ms);
    Answer(listener, "ResponseReceived", {"{}"});
    EXPECT_FALSE(Core::IsInitialized());
}

TEST_F(ConsentServiceTest, TheDeviceIsAskedOnceForAllWhoWait) {
    Start(R"("consent":{})");
    auto& service = *Core::GetService<AdvertisingId::IAdvertisingIdService>();
    std::vector<ConsentStatus> changes;
    service.ConsentStatusChanged.Add([&](ConsentStatus status) { changes.push_back(status); });
    auto first = service.GetAdvertisingIdInfoAsync(), second = service.GetAdvertisingIdInfoAsync();
    EXPECT_EQ(std::ranges::count(calls, "GoogleAdvertisingId.fetchAdvertisingIdInfo(HostProxyListener)"), 1);
    AnswerIdentifier(false);
    EXPECT_EQ(first.Result().Id + second.Result().Id, "idid");
    for (auto isLimited : {false, true}) {
        auto next = service.GetAdvertisingIdInfoAsync();
        AnswerIdentifier(isLimited);
    }
    EXPECT_THAT(changes, ElementsAre(ConsentStatus::Granted, ConsentStatus::Denied));
    EXPECT_EQ(service.GetCachedConsentStatus(), ConsentStatus::Denied);
}

TEST_F(ConsentServiceTest, TheLogTellsWhyThereIsNoIdentifier) {
    Start(R"("consent":{})");
    Core::GetService<AdvertisingId::IAdvertisingIdService>()->GetAdvertisingIdInfoAsync().Detach();
    Answer(identifier, "AdvertisingIdInfoReceived", {true, "", "no Play services"});
    EXPECT_THAT(log.Texts(LogLevel::Info), Contains(testing::HasSubstr("no Play services")));
}

}  // namespace
}  // namespace Veltrane::Privacy
