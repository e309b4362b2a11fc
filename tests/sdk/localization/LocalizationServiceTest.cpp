#include "sdk/config/Config.h"
#include "sdk/data/DataCommands.h"
#include "sdk/data/IDataService.h"
#include "sdk/events/Event.h"
#include "sdk/json/Json.h"
#include "sdk/localization/LocalizationCommands.h"
#include "sdk/localization/SystemLanguage.h"
#include "tests/sdk/localization/LocalizationTest.h"

namespace Veltrane::Localization {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Observer : ILanguageChangeObserver {
    void OnRegisteredToLanguageChanges() override { ++registered; }
    void OnUnregisteredFromLanguageChanges() override { --registered; }
    void OnLanguageChanged(const ILanguage& language) override {
        heard.push_back(language.Name());
        if (then) then();
    }
    int registered = 0;
    std::vector<std::string> heard;
    std::function<void()> then;
};

TEST_F(LocalizationTest, ChoosesTheFirstLanguage) {
    struct Case {
        const char *device, *settings, *expected;
    } cases[] = {
        {"de", R"("languages": [{ "name": "English" }, { "name": "German" }])", "German"},
        {"de", R"("forceDefaultLanguage": true, "languages": [{ "name": "English" }, { "name": "German" }])",
         "English"},
        {"tlh", R"("defaultLanguage": "german", "languages": [{ "name": "English" }, { "name": "German" }])",
         "German"},
        {"fr", R"("defaultLanguage": "?", "languages": [{ "name": "German" }, { "name": "US ENGLISH" }])",
         "US ENGLISH"},
        {"fr",
         R"("defaultLanguage": "?", "languages": [{ "name": "A", "isSupported": false }, { "name": "B" }])",
         "B"},
        {"fr", R"("languages": [])", ""},
    };
    for (auto& [device, settings, expected] : cases) {
        Core::Reset();
        Device::Current().facts.language = device;
        Start(settings);
        EXPECT_EQ(Active(), expected) << settings;
    }
}

TEST_F(LocalizationTest, RemembersTheChoice) {
    auto restart = [this](const std::string& settings) {
        Core::Data->SaveAllImmediately();  // as at a pause
        Core::Reset();
        Start(settings);
    };
    Start();
    service->SetActiveLanguage("Hebrew");
    restart(std::string(R"("forceDefaultLanguage": true, )") + Texts);
    EXPECT_EQ(Active(), "Hebrew");
    restart(R"("defaultLanguage": "German", "languages": [{ "name": "German" }, { "name": "English" }])");
    EXPECT_EQ(Active(), "German") << "what is gone is replaced";
    restart(Texts);
    EXPECT_EQ(Active(), "German");
    Core::Data->ClearAll();
    service->SetActiveLanguage("Hebrew");
    restart(Texts);
    EXPECT_EQ(Active(), "Hebrew");
}

TEST_F(LocalizationTest, EventsSetPropertiesAndTheLanguage) {
    Start();
    auto object = World::Current().Create("Parameters");
    auto flag = object->Add<Data::SetBoolPropertyParam>();
    flag->propertyKey = "seen", flag->propertyValue = true;
    auto text = object->Add<Data::SetStringPropertyParam>();
    text->propertyKey = "name", text->propertyValue = "Ada";
    auto language = object->Add<LanguageParam>();
    language->language = "german";

    Events::Event<> event;
    auto add = [&](const char* type, const char* method, Events::EventParameterComponent* parameter) {
        auto& action = event.actions.emplace_back();
        action.classType = type, action.classMethod = method;
        action.parameterType = Events::ParameterType::Component;
        action.parameters.parametersComponent = parameter;
    };
    add("Veltrane.Data.DataCommands", "SetBoolProperty", flag);
    add("Veltrane.Data.DataCommands", "SetStringProperty", text);
    add("Veltrane.Localization.LocalizationCommands", "SetActiveLanguage", language);
    event.Initialize();
    event.Execute();
    EXPECT_TRUE(Core::Data->GetProperty<bool>("seen")->Value());
    EXPECT_EQ(Core::Data->GetProperty<NullableString>("name")->Value(), "Ada");
    EXPECT_EQ(Active(), "German");

    Data::DataCommands::SetBoolProperty({});  // a scene may pass null
    Data::DataCommands::SetStringProperty({});
    LocalizationCommands::SetActiveLanguage({});
    EXPECT_EQ(Active(), "German");
}

TEST_F(LocalizationTest, NamesTheDevicesLanguage) {
    EXPECT_EQ(SystemLanguage("zh", "CN").Name(), "ChineseSimplified");
    EXPECT_EQ(SystemLanguage("zh", "TW").Name(), "ChineseTraditional");
    EXPECT_EQ(SystemLanguage("he").Name(), "Hebrew");
    EXPECT_FALSE(SystemLanguage("xx").IsKnown());
}

TEST_F(LocalizationTest, FindsTexts) {
    Start();
    EXPECT_EQ(service->GetString("play"), "Play");
    EXPECT_EQ(service->GetString("menu/quit"), "Quit");
    EXPECT_EQ(service->GetString("play", "GERMAN"), "Spielen");
    std::string text;
    EXPECT_FALSE(service->TryGetString("menu/quit", "German", text)) << "no other language steps in";
    EXPECT_EQ(text, "menu/quit");
    EXPECT_TRUE(log.Has(LogLevel::Warning, "Key 'menu/quit' not found in localization data for 'German'"));
    EXPECT_EQ(service->GetString(""), "");
    EXPECT_EQ(service->GetString("play", static_cast<const ILanguage*>(nullptr)), "play");
    EXPECT_THAT(service->GetAllStrings(service->GetLanguage("German")),
                ElementsAre("Spielen", "Platz {0} von {1}"));

    Core::Config->Update(*Serialization::Json::GetPropertyTreeFromJson(
        R"({"localization": {"languageTranslationsCollection": {"german": {"play": null, "won": "null"}}}})"));
    EXPECT_EQ(service->GetString("play", "German"), "play") << "a patch has taken it away";
    EXPECT_THAT(service->GetAllStrings(service->GetLanguage("German")), ElementsAre("null"));
}

TEST_F(LocalizationTest, PutsValuesIntoTexts) {
    Start();
    std::vector<std::string> one{"1"}, two{"1", "{8}"};
    EXPECT_EQ(service->GetStringFormat("won", two), "Place 1 of {8}");
    EXPECT_EQ(service->GetStringFormat("won", one), "Place {0} of {1}");
    EXPECT_EQ(service->GetStringFormat("broken", one), "{0} } {");
    EXPECT_EQ(log.Count(LogLevel::Warning), 2u);
}

TEST_F(LocalizationTest, SaysWhyATextIsMissing) {
    Start(std::string(R"("returnDebugInfoInLocalizedStrings": true, )") + Texts);
    EXPECT_EQ(service->GetString(""), "key is empty");
    EXPECT_EQ(service->GetString("x"), "key not found in lang English / x");
    EXPECT_EQ(service->GetString("x", "Klingon"), "language is null / x");
    EXPECT_TRUE(log.Has(LogLevel::Warning, "Language `Klingon` is in config, but is unsupported."));
}

TEST_F(LocalizationTest, TellsOfAnotherLanguage) {
    Start();
    std::vector<std::string> events;
    service->LanguageChanged().Add([&](const ILanguage& language) { events.push_back(language.Name()); });
    Observer first, second;
    for (auto [observer, other] : {std::pair(&first, &second), std::pair(&second, &first)}) {
        service->RegisterILanguageChangeObserver(*observer);
        observer->then = [this, other] { service->UnregisterILanguageChangeObserver(*other); };
    }
    service->SetActiveLanguage("english");  // already active: observers are not told
    service->SetActiveLanguage("german");
    EXPECT_EQ(first.heard.size() + second.heard.size(), 1u) << "the first to hear it removed the other one";
    EXPECT_THAT(events, ElementsAre("German"));
    EXPECT_THROW(service->SetActiveLanguage("Klingon"), ArgumentError);
    EXPECT_EQ(Active(), "German");
    for (auto observer : {&first, &second}) service->UnregisterILanguageChangeObserver(*observer);
}

TEST_F(LocalizationTest, TellsTheOthersWhenAnObserverFails) {
    Start();
    Observer observers[3];
    for (auto& observer : observers) {
        observer.then = [] { throw std::runtime_error("no"); };
        service->RegisterILanguageChangeObserver(observer);
    }
    service->SetActiveLanguage("german");
    for (auto& observer : observers) {
        EXPECT_THAT(observer.heard, ElementsAre("German"));
        service->UnregisterILanguageChangeObserver(observer);
    }
}

TEST_F(LocalizationTest, LetsObserversGoAtItsEnd) {
    Observer observer;
    Start();
    service->RegisterILanguageChangeObserver(observer);
    Core::Deinitialize();
    EXPECT_EQ(observer.registered, 0);
}

TEST_F(LocalizationTest, KnowsWhetherAFontHasALanguagesLetters) {
    Start(R"("languages": [{ "name": "Good" }, { "name": "Bad" }, { "name": "Far" }, { "name": "Excluded" }],
             "fontsConfiguration": [{ "fontName": "Test", "unsupportedLanguages": ["Excluded"] }],
             "languageTranslationsCollection": {
                 "good": { "a": "{{A}} {0:\uE000}" }, "bad": { "a": "A", "below": { "b": "B\uE000" } },
                 "far": { "a": "\uD83D\uDE00" }, "excluded": {} })");
    auto font = Font::MakeTestFont();
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(service->FontSupportsLanguage(font, service->GetLanguage("Good")));
        EXPECT_FALSE(service->FontSupportsLanguage(font, service->GetLanguage("Bad")));
        EXPECT_FALSE(service->FontSupportsLanguage(font, service->GetLanguage("Far")));
        EXPECT_FALSE(service->FontSupportsLanguage(font, service->GetLanguage("Excluded")));
    }
    EXPECT_EQ(log.Count(LogLevel::Warning), 2u) << "each is looked through once";
}

}  // namespace
}  // namespace Veltrane::Localization
