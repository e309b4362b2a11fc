#include "platform/canvas/TextBox.h"
#include "platform/desktop/Loudspeaker.h"
#include "platform/device/Screen.h"
#include "platform/models/ModelView.h"
#include "sdk/audio/AudioConfigNode.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/config/Config.h"
#include "sdk/config/ConfigTools.h"
#include "sdk/host/InputService.h"
#include "sdk/localization/ILocalizationService.h"
#include "sdk/localization/Label.h"
#include "tests/app/AppFixture.h"
#include "tests/support/Ear.h"

using namespace platform;
using namespace std::chrono_literals;

namespace {

/// The real scene, configuration and templates, played by touch and key.
class StartSceneTest : public AppFixture {
protected:
    StartSceneTest() {
        isLoaded = app.Start("Start");
        app.Advance(0s);
    }

    void Touch(const char* name, std::chrono::duration<double> duration = 2s) {
        AppFixture::Touch(*World::Current().FindByName(name), duration);
    }
    void GoBack() {
        Input::Current().Tap(Key::Back);
        app.Advance(2s);
    }

    LogCapture log;
    bool isLoaded;
};

TEST_F(StartSceneTest, TheLoadingWindowCoversTheStart) {
    ASSERT_TRUE(isLoaded && Core::IsInitialized());
    EXPECT_EQ(Visible(), "Loading");
    app.Advance(2s);
    EXPECT_EQ(Visible(), "Home, Hint");
    EXPECT_EQ(log.Texts(LogLevel::Error), std::vector<std::string>{});
}

TEST_F(StartSceneTest, WindowsStackAndTheBackKeyReturns) {
    app.Advance(2s);
    Touch("Open garage");
    EXPECT_EQ(Visible(), "Garage, Hint");
    Touch("Pin notes");
    EXPECT_EQ(Visible(), "Garage, First note, Second note, Hint");
    GoBack();
    EXPECT_EQ(Visible(), "Garage, First note, Hint");
    GoBack();
    GoBack();
    EXPECT_EQ(Visible(), "Home, Hint");
    GoBack();
    EXPECT_EQ(Visible(), "Home, Hint, MessageDialog1");
    GoBack();
    EXPECT_EQ(Visible(), "Home, Hint");
    Touch("Ask to leave");
    Touch("Second");  // the dialog's second button
    EXPECT_TRUE(app.IsQuitting());
}

TEST_F(StartSceneTest, WindowsTakeTouchesAsSoonAsTheyAreSeen) {
    app.Advance(2s);
    constexpr auto Moment = 60ms;  // a quarter of the time in which the window fades
    Touch("Ask to leave", Moment);
    app.Advance(Moment);
    Touch("Second", Moment);
    EXPECT_TRUE(app.IsQuitting());
}

TEST_F(StartSceneTest, NoPatchTakesWindowsOrTouchesAway) {
    for (auto service : {"uiModuleType", "inputServiceType", "audioServiceType"}) {
        Veltrane::ConfigTools::ApplyPatch(R"({"servicesFacade/servicesConfig/)" + std::string(service) +
                                          R"(":"Nowhere.Nothing"})");
        Core::Reset();
        Core::Initialize();
        EXPECT_TRUE(Core::IsInitialized());
        EXPECT_TRUE(Core::UI && Core::Input && Core::Audio) << service;
    }
}

/// The patch must also hold after a restart.
TEST_F(StartSceneTest, APatchOfOneElementLeavesTheOthers) {
    Veltrane::ConfigTools::ApplyPatch(
        R"({"audio":{"defaultSoundsTypesVolumes":{"1":{"volume":0.5}}},"UI":{"predefinedWindowsConfiguration":{
            "preloadedWindowsTemplatesPaths":{"0":"UI/PredefinedWindows/ActivityWindow"}}}})");
    Core::Reset();
    Core::Initialize();
    ASSERT_TRUE(Core::Audio && Core::UI);
    EXPECT_EQ(Core::Audio->GetVolume(Veltrane::Audio::SoundType::Music), 0.5f);
    EXPECT_EQ(Core::Audio->GetVolume(Veltrane::Audio::SoundType::Sfx), 1);
    EXPECT_TRUE(Core::UI->GetWindow("MessageDialog"));
}

TEST_F(StartSceneTest, ItsButtonPaintsTheTurningCar) {
    app.Advance(2s);
    auto car = World::Current().FindByName("Car");
    auto paint = car->Find<ModelView>()->colors["paint"];
    auto rotation = car->LocalRotation();
    Touch("Change colour");
    EXPECT_NE(car->Find<ModelView>()->colors["paint"], paint);
    EXPECT_NE(car->LocalRotation(), rotation);
}

TEST_F(StartSceneTest, TheMenuSpeaksAllItsLanguages) {
    app.Advance(2s);
    auto garage = World::Current().FindByName("Open garage")->FindBelow<TextBox>();
    std::vector<std::string> shown;
    for (int i = 0; i < 4; ++i) {
        shown.push_back(garage->Text());
        Touch("Language");
    }
    // Arabic letters in their joined forms; Arabic and Hebrew from right to left
    EXPECT_EQ(shown, (std::vector<std::string>{"Garage", "Werkstatt", "\uFE8F\uFE81\uFEAE\uFEE4\uFEDF\uFE8D",
                                               "ךסומ"}));
    EXPECT_EQ(garage->Text(), "Garage");
    EXPECT_EQ(log.Texts(LogLevel::Error), std::vector<std::string>{});
}

TEST_F(StartSceneTest, AllConfiguredSoundsAreThere) {
    using Veltrane::Audio::Configuration::AudioConfigNode;
    auto node = Core::Config->GetConfigNode<AudioConfigNode>(AudioConfigNode::ConfigKey);
    EXPECT_FALSE(node->soundsData.empty());
    for (auto& sound : node->soundsData) {
        EXPECT_TRUE(Resources::Current().LoadClip(sound->pathToAudioFile)) << sound->key;
    }
}

TEST_F(StartSceneTest, TheMenuIsHeard) {
    constexpr int Rate = 22050;
    auto output = std::make_unique<Recorder>(Rate);
    auto& recorder = *output;
    Audio::Current().SetOutput(std::move(output));
    auto loudest = [&](std::chrono::milliseconds time) {
        float most = 0;
        for (; time > 0ms; time -= 20ms) {
            app.Advance(20ms);
            for (auto sample : recorder.Record(Rate / 50)) most = std::max(most, std::abs(sample));
        }
        return most;
    };
    auto beginning = loudest(500ms), music = loudest(4s);
    EXPECT_GT(beginning, 0);
    EXPECT_GT(music, 2 * beginning) << "it fades in";

    Touch("Music");
    loudest(100ms);
    EXPECT_LT(loudest(1s), 1e-3f);
    auto middle = MiddleOf(*World::Current().FindByName("Change colour"));
    Input::Current().PointerDown(middle);
    Input::Current().PointerUp(middle);
    EXPECT_GT(loudest(200ms), 0.01f) << "a click";
    Touch("Music");
    EXPECT_GT(loudest(3s), music / 2);
}

TEST_F(StartSceneTest, EachKeyClicksOnce) {
    app.Advance(2s);
    Ear ear;
    Touch("Change colour");
    EXPECT_EQ(ear.Count("sounds/click"), 1);
    Touch("Ask to leave");
    Touch("First");  // the dialog's first button
    EXPECT_EQ(ear.Count("sounds/click"), 3);
}

TEST_F(StartSceneTest, LeadsIntoTheCityAndBack) {
    app.Advance(4s);
    Touch("Go out");
    EXPECT_TRUE(World::Current().FindByName("City"));
    GoBack();
    app.Advance(4s);
    EXPECT_FALSE(World::Current().FindByName("City"));
    EXPECT_EQ(Visible(), "Home, Hint");
    EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
}

/// Checks every language on the narrowest screen.
TEST_F(StartSceneTest, EveryWindowHasRoomForItsWords) {
    constexpr int SmallestReadable = 24;
    Screen::Current().Resize(1440, 1080);
    for (auto& entry : std::filesystem::directory_iterator("assets/scenes/Look")) {
        SCOPED_TRACE(entry.path().stem());
        ASSERT_TRUE(World::Current().LoadNow("Look/" + entry.path().stem().string()));
        app.Advance(1s);
        for (auto language : Core::Localization->GetAllLanguages()) {
            Core::Localization->SetActiveLanguage(language);
            app.Advance(0s);
            for (auto label : World::Current().FindAll<Veltrane::UI::Label>()) {
                EXPECT_GE(label->FontSize(), SmallestReadable) << language->Name() << ": " << label->Text();
                EXPECT_FALSE(label->LocalizedStringKey() == label->Text() && !label->Text().empty())
                    << language->Name() << " has no " << label->Text();
            }
        }
    }
    EXPECT_EQ(log.Texts(LogLevel::Error), std::vector<std::string>{});
}

}  // namespace
