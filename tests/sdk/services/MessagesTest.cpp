#include "tests/sdk/services/ServicesTest.h"

namespace Veltrane::Firebase {
namespace {

using Data = IFirebaseMessagingService::Data;

/// A Java set, whose items only its iterator gives.
JavaRef SetOf(const std::vector<JavaValue>& items) {
    auto iterate = [items](auto&) -> JavaValue {
        auto left = std::make_shared<std::vector<JavaValue>>(items);
        auto takeNext = [left](auto&) {
            auto next = left->back();
            left->pop_back();
            return next;
        };
        return std::make_shared<JavaProxy>(
            "Iterator", JavaProxy::Methods{{"hasNext", [left](auto&) -> JavaValue { return !left->empty(); }},
                                           {"next", takeNext}});
    };
    return std::make_shared<JavaProxy>("Set", JavaProxy::Methods{{"iterator", iterate}});
}

class MessagesTest : public ServicesTest {
protected:
    void Listen() {
        Core::GetService<IFirebaseMessagingService>()->MessageReceived.Add(
            [this](const Data* data) { received.push_back(data ? *data : Data{{"unreadable", ""}}); });
    }
    void Push(const char* json) {
        auto component = World::Current().FindByName("Push")->Find<AndroidFirebaseMessagingComponent>();
        component->CallByName("OnMessageReceived", json);
    }
    std::vector<Data> received;
};

TEST_F(MessagesTest, KeepsOnlyWhatIsForUs) {
    Start();
    Listen();
    Push(R"({"data":{"quillfen.gift":5,"quillfen.from":"null","other":"x"}})");
    for (auto unreadable : {"{}", "[", R"({"data":{"a":null}})", R"({"data":["a"]})"}) Push(unreadable);
    Data none{{"unreadable", ""}};
    EXPECT_THAT(received,
                ElementsAre(Data{{"quillfen.gift", "5"}, {"quillfen.from", "null"}}, none, none, none, none));
}

TEST_F(MessagesTest, TellsOnceOfTheNotificationThatOpenedTheProgram) {
    OrderedMap<std::string, JavaValue> extras = {
        {"google.message_id", "7"}, {"quillfen.gift", 5}, {"quillfen.no", {}}};
    std::vector<JavaValue> keys;
    for (auto [key, value] : extras) keys.push_back(key);
    JavaRef bundle = std::make_shared<JavaProxy>(
        "Bundle", JavaProxy::Methods{{"keySet", [keys](auto&) -> JavaValue { return SetOf(keys); }},
                                     {"get", [&](const JavaArguments& arguments) {
                                          return *extras.Find(std::get<std::string>(arguments.at(0)));
                                      }}});
    Start();
    Listen();
    android.AddClass(AndroidStandIn::ActivityClass,
                     {{"getIntentExtras", [&](auto&) -> JavaValue { return bundle; }}});
    auto& service = *Core::GetService<IFirebaseMessagingService>();
    for (int times = 0; times < 2; ++times) {
        service.FetchMessages();
        EXPECT_EQ(service.LastMessageData(), (Data{{"quillfen.gift", "5"}, {"quillfen.no", ""}}));
    }
    EXPECT_EQ(received.size(), 1u);
    Core::ShutDown(true);
    Start();
    EXPECT_EQ(Core::GetService<IFirebaseMessagingService>()->LastMessageData().size(), 2u)
        << "the start reads it without FetchMessages()";
}

TEST_F(MessagesTest, AnUnreadableNotificationDoesNotKeepTheSdkFromStarting) {
    android.AddClass(AndroidStandIn::ActivityClass,
                     {{"getIntentExtras", [](auto&) -> JavaValue { throw JavaError("unreadable"); }}});
    Start();
}

/// The first token tells how the start went. Later ones only replace it.
TEST_F(MessagesTest, ATokenThatComesBeforeTheServiceIsUpTellsHowItsStartWent) {
    std::string told;
    auto speak = [&](const char* answer) {
        World::Current().FindByName("Push")->Find<AndroidFirebaseMessagingComponent>()->CallByName(answer,
                                                                                                   "t");
    };
    const char* answer = "OnTokenFetchFailed";
    android.AddClass(AndroidFirebaseMessagingService::JavaClassName,
                     {{"fetchToken",
                       [&](auto&) {
                           auto& service = dynamic_cast<AndroidFirebaseMessagingService&>(
                               *Core::GetService<IFirebaseMessagingService>());
                           service.InitializationSucceeded.Add([&] { told += "+"; });
                           service.InitializationFailed.Add([&] { told += "-"; });
                           speak(answer);
                           return JavaValue();
                       }}},
                     {{"receiverObjectName", "Push"}});
    for (auto next : {"OnTokenFetchFailed", "OnTokenFetchSucceeded"}) {
        answer = next;
        Start();
        speak(next);
        Core::ShutDown(true);
        app.Advance(20ms);
    }
    EXPECT_EQ(told, "-+");
}

TEST_F(MessagesTest, AMessageInTheGameCarriesAllItsData) {
    Start();
    std::vector<std::string> results;
    Core::GetService<IFirebaseInAppMessagingService>()->MessageReceived.Add(
        [&](const Data* data, const NullableString& error) {
            results.push_back(data ? *data->Find("count") : error ? "error" : "");
        });
    auto receiver = World::Current().FindByName("FirebaseInAppMessaging");
    for (auto json : {R"({"count":2,"name":"x"})", "[1]"})
        receiver->Find<AndroidFirebaseInAppMessagingComponent>()->CallByName("OnMessageReceived", json);
    EXPECT_THAT(results, ElementsAre("2", "error"));
}

TEST_F(MessagesTest, EachPermissionGetsItsAnswer) {
    using namespace Native::Permissions;
    Start();
    auto& service = *Core::GetService<INativePermissionsService>();
    std::vector<NativePermission> answers;
    service.PermissionRequestCompleted.Add(
        [&](const NativePermission& answer) { answers.push_back(answer); });
    android.Permits = [](const std::string& name) { return name == "camera"; };
    for (auto name : {"camera", "contacts"}) service.RequestRuntimePermission(name);
    EXPECT_THAT(answers, ElementsAre(NativePermission{"camera", PermissionStatus::Granted},
                                     NativePermission{"contacts", PermissionStatus::Denied}));
    EXPECT_THAT(calls, Contains("PermissionRequester.requestAllPermissions(, PermissionProxy)"));
}

}  // namespace
}  // namespace Veltrane::Firebase
