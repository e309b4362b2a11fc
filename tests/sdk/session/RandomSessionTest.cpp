#include <random>

#include "sdk/audio/AudioProperties.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/audio/RegisterTypes.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/localization/ILocalizationService.h"
#include "sdk/localization/RegisterTypes.h"
#include "tests/sdk/data/ForgetfulProvider.h"
#include "tests/support/Wave.h"

namespace Veltrane::Data {
namespace {

/// The last service of a start, but for those that nothing orders. It may take its time, and fail.
struct LastService : AsyncCoreService {
    static inline std::function<void(std::function<void(bool)>)> start;
    static inline std::function<void(std::function<void()>)> stop;
    static void Describe(TypeBuilder<LastService>& type) {
        type.With(RequiredServicesAttribute::Of<IDataService, Localization::ILocalizationService,
                                                Audio::IAudioService>())
            .With(ServiceInitializationConfigurationAttribute{true});
    }
    void Initialize(std::function<void(bool)> callback) override {
        start ? start(std::move(callback)) : callback(true);
    }
    void Deinitialize(std::function<void()> callback) override {
        stop ? stop(std::move(callback)) : callback();
    }
};

/// Everything that can happen to the SDK at any moment: it starts and stops, players take turns, the language
/// and the focus change, and listeners meddle or throw. Beside it stands a plain list of the values that each
/// player has had; what was saved comes back, or something newer.
class RandomSessionTest : public DataTest {
protected:
    ~RandomSessionTest() override {
        LastService::start = nullptr;
        LastService::stop = nullptr;
    }

    struct History {
        std::vector<std::string> values;
        size_t safe = 0;  ///< index of the oldest value that may come back after a restart
    };
    using Values = std::map<std::string, History>;

    std::mt19937 random;
    std::string trace;
    std::map<std::string, Values> model;    ///< by player
    std::string playing, chosen;            ///< if `chosen` is empty, any player may be next
    IAsyncCoreService* observed = nullptr;  ///< the save data, from the end of its start to its stop
    int loads = 0, asked = 0, answered = 0, depth = 0;
    bool isCalm = false;                      ///< listeners do nothing, and starts succeed
    bool isClearing = false;                  ///< after a restart, any value may come back
    std::vector<std::function<void()>> late;  ///< what services have yet to report
    std::vector<ScopedConnection> listeners;

    int Pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
    void Note(const std::string& what) { trace += what + "; "; }

    /// Every question gets one answer.
    template <class Then>
    auto Answer(std::string question, Then then) {
        Note(question);
        ++asked;
        return [=, this, answers = std::make_shared<int>(0)](auto&&... results) {
            EXPECT_EQ(++*answers, 1) << question << "\n" << trace;
            ++answered;
            Note("[" + question + "]");
            then(results...);
        };
    }
    auto Answer(std::string question) {
        return Answer(std::move(question), [](auto&&...) {});
    }

    // The model

    std::string Now(const std::string& key) {
        auto& data = *Core::Data;
        if (!data.ContainsPropertyKey(key))
            return key == "localeLang" ? "English" : key == "musicVolume" ? "1" : "0";
        for (auto container : {"Local", "Cloud"}) {
            for (auto [other, property] : data.GetProperties(container)) {
                if (other == key) return property->ToString();
            }
        }
        return "lost";
    }
    void Observe() {
        for (auto key : {"Local0", "Local1", "Cloud0", "localeLang", "musicVolume"}) {
            auto& values = model[playing][key].values;
            auto now = Now(key);
            if (values.empty() || values.back() != now) values.push_back(now);
        }
    }
    /// Returns a callback for a save. If the save succeeds, a restart brings back the present values or newer
    /// ones.
    std::function<void(bool)> Safe() {
        Observe();
        std::map<std::string, size_t> now;
        for (auto& [key, history] : model[playing]) now[key] = history.values.size() - 1;
        return [=, this, load = loads, player = playing](bool succeeded) {
            if (!succeeded || load != loads || isClearing) return;
            for (auto& [key, index] : now) {
                auto& history = model[player][key];
                history.safe = std::max(history.safe, index);
            }
        };
    }

    void Loaded() {
        auto& data = *Core::Data;
        playing = *data.CurrentProfileKey();
        Note("loaded " + playing);
        EXPECT_TRUE(chosen.empty() || playing == chosen) << playing << ", not " << chosen << "\n" << trace;
        chosen = playing;
        ++loads;
        if (std::exchange(isClearing, false)) model.clear();
        for (auto& [key, history] : model[playing]) {
            auto found = Now(key);
            auto from = history.values.begin() + static_cast<std::ptrdiff_t>(history.safe);
            EXPECT_TRUE(std::find(from, history.values.end(), found) != history.values.end())
                << key << " of " << playing << " is " << found << ", not " << *from << " or later\n"
                << trace;
            history = {{found}};
        }
        observed = &data;
        Observe();
        listeners.clear();
        listeners.emplace_back(data.WillDeinitialize.Add([this] {
            Observe();
            observed = nullptr;
        }));
        auto meddle = [this](auto&&...) { Meddle(); };
        auto& events = data.SaveEvents();
        listeners.emplace_back(events.WillSaveContainer.Add(meddle));
        listeners.emplace_back(events.SavingContainerFinished.Add(meddle));
        listeners.emplace_back(events.WillSaveProperty.Add(meddle));
        listeners.emplace_back(Core::Localization->LanguageChanged().Add(meddle));
        listeners.emplace_back(Core::Audio->MutedAllAudio.Add(meddle));
    }

    // What happens

    void Meddle() {
        if (isCalm || depth > 2) return;
        if (Pick(4) == 0) Act();
        if (Pick(4) == 0) throw std::runtime_error("from a listener");
    }

    void Act() {
        ++depth;
        auto load = loads;
        auto data = Core::Data.Get();
        Pick(3) ? Play() : Manage();
        // The action may have stopped the service.
        if (data && data == Core::Data.Get() && load == loads) Observe();
        --depth;
    }

    void Play() {
        if (!observed) return;
        auto container = Pick(2) ? "Local" : "Cloud";
        switch (Pick(8)) {
            case 0:
            case 1: {
                auto key = container + std::to_string(container[0] == 'L' ? Pick(2) : 0);
                auto value = Pick(1000);
                Note(key + "=" + std::to_string(value));
                return Core::Data->GetProperty<int32_t>(key, 0, ContainerKey(container))->SetValue(value);
            }
            case 2: {
                auto language = Pick(2) ? "English" : "German";
                return Note(language), Core::Localization->SetActiveLanguage(language);
            }
            case 3:
                return Note("volume"), Core::Audio->SetVolume(float(Pick(10)) / 10, Audio::SoundType::Music);
            case 4:
                return Note("mute"), Core::Audio->SetMute(Pick(2), Pick(2) ? 0.1f : 0);
            case 5:
                Core::Audio->Play("effect", [this] { Meddle(); });
                return;
            case 6: {
                auto safe = Safe();
                return Core::Data->SaveAll(Answer("save", [=](bool succeeded) { safe(succeeded); }));
            }
            default: {
                auto safe = Safe();
                return Core::Data->SaveAllImmediately(
                    Answer("save now", [=](bool succeeded) { safe(succeeded); }));
            }
        }
    }

    void Manage() {
        switch (Pick(8)) {
            case 0:
                return Begin();
            case 1:
                return Core::Deinitialize(Answer("stop"));
            case 2:
                return Core::Deinitialize(Answer("restart", [this] { Begin(); }));
            case 3:
            case 4:
                return Switch(Pick(2) ? "Ann" : "Bob");
            case 5: {
                if (!observed || Pick(3)) return;
                chosen = "";
                isClearing = true;
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
                return Core::Data->ClearAllAndReinitialize(Answer("clear"));
#pragma GCC diagnostic pop
            }
            case 6:
                return Note("pause"), app.NotifyPause(Pick(2));
            default:
                return Note("focus"), app.NotifyFocus(Pick(2));
        }
    }
    void Begin() {
        if (Core::IsInitialized() || Core::IsInitializing()) return Core::Initialize();
        Core::Initialize(Answer("start"));
    }
    void Switch(const std::string& player) {
        if (!observed || !observed->IsInitialized()) return;
        if (Core::Data->CurrentProfileKey() != player) {
            Safe()(true);
            if (!chosen.empty()) chosen = player;
        }
        Note("switch to " + player);
        Core::Data->SwitchProfile(player);
    }

    void Report() {
        if (late.empty()) return;
        auto next = std::move(late.front());
        late.erase(late.begin());
        next();
    }
    void Pass() {
        MainThread::Current().WaitForBackground();  // so that a run can be repeated
        if (Pick(3) == 0) app.Advance(20ms);
        if (Pick(3) == 0) ForgetfulProvider::AnswerOne(random());
        if (Pick(3) == 0) Report();
        if (Pick(8) == 0) ForgetfulProvider::isSlow = Pick(2) == 0;
    }

    void Settle() {
        ForgetfulProvider::isSlow = false;
        for (int i = 0; i < 30; ++i) {
            while (!ForgetfulProvider::late.empty()) ForgetfulProvider::AnswerOne(random());
            while (!late.empty()) Report();
            FinishThreads();
            app.Advance(60ms);
        }
        EXPECT_EQ(answered, asked) << trace;
        EXPECT_FALSE(Core::IsInitializing() || Core::IsDeinitializing()) << trace;
    }

    void Provide() {
        std::string texts = R"({ "english": { "play": "Play" }, "german": { "play": "Spielen" } })";
        std::string config = R"({ "servicesFacade": { "initializeCoreAutomatically": false },
            "localization": { "defaultLanguage": "English", "forceDefaultLanguage": true,
                "languages": [{ "name": "English" }, { "name": "German" }],
                "languageTranslationsCollection": )";
        config += texts + R"( }, "audio": { "soundsData": [{ "key": "effect", "pathToAudioFile": "a" }] },
            "data": )";
        config += Veltrane::Serialization::Json::SerializeToString(node) + "}";
        Resources::Current().Provide("Core/config", config);
    }

    void Run(unsigned round) {
        Core::Reset();
        Audio::AudioProperties::Reset();
        random.seed(round);
        trace = "round " + std::to_string(round) + ": ";
        model.clear();
        late.clear();
        ForgetfulProvider::texts = ForgetfulProvider::disk = {};
        observed = nullptr;
        asked = answered = 0;
        chosen = "Ann";
        isCalm = isClearing = false;
        node.saveAllDataOnDeinitialization = round % 2 == 0;
        for (auto& container : node.dataContainers) {
            container->enableSaveBatching = round % 3 == 1;
            container->savingMode = round % 4 == 3 ? SavingMode::Aggresive : SavingMode::Minimal;
        }
        Provide();
        for (auto event : {&Core::WillInitialize, &Core::InitializationSucceeded, &Core::InitializationFailed,
                           &Core::WillDeinitialize, &Core::Deinitialized}) {
            event->Add([this] { Meddle(); });
        }
        for (int step = 0; step < 100 && !HasFailure(); ++step) Act(), Pass();
        isCalm = true;
        if (!HasFailure()) Settle();
        app.NotifyPause(false);
        app.NotifyFocus(true);
        if (!HasFailure()) Begin(), Settle();
        if (!HasFailure()) IsWell();
        log.Clear();
    }
    void IsWell() {
        ASSERT_TRUE(Core::IsInitialized()) << trace;
        for (auto [language, text] : {std::pair("German", "Spielen"), {"English", "Play"}}) {
            Core::Localization->SetActiveLanguage(language);
            EXPECT_EQ(Core::Localization->GetString("play"), text) << trace;
        }
        auto hasEnded = false;
        Core::Audio->SetMute(false);
        Core::Audio->Play("effect", [&] { hasEnded = true; });
        app.Advance(1200ms);
        EXPECT_TRUE(hasEnded) << trace;
        for (auto player : {"Ann", "Bob", "Ann"}) {
            Switch(player);
            Settle();
            EXPECT_EQ(playing, player) << trace;
        }
    }
};

// For many more rounds: --gtest_filter=RandomSession* --gtest_repeat=100
TEST_F(RandomSessionTest, WhatWasSavedComesBackAndTheSdkToo) {
    auto& types = TypeRegistry::Instance();
    Localization::RegisterLocalizationTypes(types);
    Audio::RegisterAudioTypes(types);
    types.InAssembly("Test");
    types.Add<ForgetfulProvider, IDataProvider>("ForgetfulProvider");
    types.Add<LastService, AsyncCoreService>("LastService");
    Resources::Current().Provide("a", MakeWave(std::vector<int16_t>(8000, 1000), 1, 16000));
    node.profiles = {{"Ann", ""}, {"Bob", "b"}};
    AddContainer();
    for (auto& container : node.dataContainers) {
        container->dataContainerDefinitionHistory[0].providerTypeName = "ForgetfulProvider";
    }
    LastService::start = [this](std::function<void(bool)> report) {
        Loaded();
        if (!isCalm && Pick(2)) Act();
        auto succeeds = isCalm || Pick(5) > 0;
        if (isCalm || Pick(2)) return report(succeeds);
        late.push_back([=] { report(succeeds); });
    };
    LastService::stop = [this](std::function<void()> report) {
        if (isCalm || Pick(2)) return report();
        late.push_back(report);
    };
    static unsigned round = 0;
    for (auto end = round + 30; round < end && !HasFailure(); ++round) Run(round);
}

}  // namespace
}  // namespace Veltrane::Data
