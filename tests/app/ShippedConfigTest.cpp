#include "platform/canvas/Button.h"
#include "platform/desktop/Loudspeaker.h"
#include "platform/device/Screen.h"
#include "sdk/audio/AudioConfigNode.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/config/Config.h"
#include "sdk/config/ConfigTools.h"
#include "sdk/host/InputService.h"
#include "sdk/localization/ILocalizationService.h"
#include "sdk/localization/Label.h"
#include "tests/app/AppFixture.h"

using namespace platform;
using namespace std::chrono_literals;

namespace {

/// The configuration, templates and sounds that ship.
class ShippedConfigTest : public AppFixture {
protected:
    ShippedConfigTest() {
        EXPECT_TRUE(app.Start("Waiting"));
        app.Advance(0s);
        EXPECT_TRUE(Core::IsInitialized());
    }

    LogCapture log;
};

TEST_F(ShippedConfigTest, TheBackKeyReturnsFromWindowToWindow) {
    Resources::Current().Provide("scenes/Windows", R"({ "objects": [
        { "name": "Windows", "components": [{ "Veltrane.UI.Internal.WindowGroup": {} }], "children": [
            { "template": "UI/Window", "components": [{ "Veltrane.UI.StandardWindow": { "key": "Home" } }] },
            { "template": "UI/Window", "components": [{ "Veltrane.UI.StandardWindow": { "key": "Garage" } }] },
            { "template": "UI/Window", "components": [{ "Veltrane.UI.FreeWindow": { "key": "Note" } }] },
            { "template": "UI/Window", "components": [{ "Veltrane.UI.FreeWindow": { "key": "Other note" } }] },
            { "template": "UI/Window", "components": [
                { "Veltrane.UI.HudWindow": { "key": "Hint", "hudLayer": "OverStandard" } }] }] }] })");
    World::Current().LoadNow("Windows");
    auto show = [&](const char* key) {
        Core::UI->ShowWindow(key);
        app.Advance(2s);
        return Visible();
    };
    auto goBack = [&] {
        Input::Current().Tap(Key::Back);
        app.Advance(2s);
        return Visible();
    };
    show("Hint");
    EXPECT_EQ(show("Home"), "Home, Hint");
    EXPECT_EQ(show("Garage"), "Garage, Hint");
    show("Note");
    EXPECT_EQ(show("Other note"), "Garage, Note, Other note, Hint");
    EXPECT_EQ(goBack(), "Garage, Note, Hint");
    EXPECT_EQ(goBack(), "Garage, Hint");
    EXPECT_EQ(goBack(), "Home, Hint");
    EXPECT_EQ(log.Texts(LogLevel::Error), std::vector<std::string>{});
}

TEST_F(ShippedConfigTest, NoPatchTakesWindowsOrTouchesAway) {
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
TEST_F(ShippedConfigTest, APatchOfOneElementLeavesTheOthers) {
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

TEST_F(ShippedConfigTest, AllConfiguredSoundsAreThere) {
    using Veltrane::Audio::Configuration::AudioConfigNode;
    auto node = Core::Config->GetConfigNode<AudioConfigNode>(AudioConfigNode::ConfigKey);
    EXPECT_FALSE(node->soundsData.empty());
    for (auto& sound : node->soundsData) {
        EXPECT_TRUE(Resources::Current().LoadClip(sound->pathToAudioFile)) << sound->key;
    }
}

TEST_F(ShippedConfigTest, MusicAndClicksAreHeard) {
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
    auto source = Core::Audio->FadeIn("music_city", 2);
    auto beginning = loudest(500ms), music = loudest(4s);
    EXPECT_GT(beginning, 0);
    EXPECT_GT(music, 2 * beginning) << "it fades in";

    using Veltrane::Audio::SoundType;
    Core::Audio->SetMute(true, SoundType::Music, 0.5f);
    loudest(600ms);
    EXPECT_LT(loudest(1s), 1e-3f);
    World::Current().Create("Button")->Add<Button>()->OnSubmit();
    EXPECT_GT(loudest(200ms), 0.01f) << "a click";
    Core::Audio->SetMute(false, SoundType::Music, 0.5f);
    EXPECT_GT(loudest(3s), music / 2);
}

/// Checks every language on the narrowest screen.
TEST_F(ShippedConfigTest, EveryWindowHasRoomForItsWords) {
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

struct FailingVendorsTest : AppFixture {
    FailingVendorsTest() : AppFixture(Veltrane::VendorBehaviour::Failing) {}
};

/// The configuration must list every vendor's service whose failure would otherwise end the start.
TEST_F(FailingVendorsTest, TheSdkStartsWithoutThem) {
    LogCapture vendorsErrors;
    EXPECT_TRUE(app.Start("Waiting"));
    app.Advance(0s);
    EXPECT_TRUE(Core::IsInitialized());
}

}  // namespace
