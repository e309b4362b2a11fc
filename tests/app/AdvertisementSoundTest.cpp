#include "game/base/FindWindow.h"
#include "game/monetisation/ZQPluginsBinding.h"
#include "game/shell/windows/SettingsWindow.h"
#include "platform/canvas/Button.h"
#include "platform/core/Text.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/ui/CoverPage.h"
#include "tests/app/AppFixture.h"

using namespace platform;
using namespace std::chrono_literals;
using Game::SettingsWindow;
using Game::ZQPluginsBinding;
using Veltrane::UI::CoverPage;

namespace {

/// The game with simulated partners, whose advertisements cover it.
class AdvertisementSoundTest : public AppFixture {
protected:
    AdvertisementSoundTest() : AppFixture(Veltrane::VendorBehaviour::Usual) {
        app.Start("Workbench/Menus");
        Wait(5);
        if (Page())
            Page()->At<Button>("Dialog/Refuse").Clicked.Raise();  // the question about the player's data
        Wait(5);
    }

    /// Waits also for the partners' answers, which come from threads of their own.
    void Wait(int seconds) {
        for (; seconds > 0; --seconds) {
            app.Advance(1s);
            MainThread::Current().WaitForBackground();
        }
    }
    static CoverPage* Page() { return World::Current().FindAny<CoverPage>(); }
    static bool IsSilent() { return Audio::Current().silence.Any(); }
};

TEST_F(AdvertisementSoundTest, AfterAnAdvertisementTheSoundIsAsTheSettingSays) {
    // What happens while the advertisement is open: s switches the sound off or on, m and i load another
    // scene.
    for (std::string events : {"s", "ss", "m", "sm", "ms", "i", "si"}) {
        for (int kind = 0; kind < 4; ++kind) {
            auto isVideo = kind % 2 == 0, isOnBefore = kind < 2;
            SCOPED_TRACE(Format("{0} during {1}, the sound was {2}", events,
                                isVideo ? "a video" : "an interstitial", isOnBefore ? "on" : "off"));
            SettingsWindow::AudioEnabled = isOnBefore;
            World::Current().LoadNow("Workbench/Menus");
            Wait(3);
            auto& binding = *World::Current().FindAny<ZQPluginsBinding>();
            isVideo ? binding.ShowVideoWithoutTicket(ZQPluginsBinding::BonusType::video_atm_reward)
                    : void(binding.ShowInterstitialAd(false));
            Wait(2);
            ASSERT_TRUE(Page()) << "it comes too late";
            for (auto event : events) {
                if (event == 's') {
                    Game::FindWindow<SettingsWindow>()->ButtonChangeAudio();
                } else {
                    World::Current().LoadNow(event == 'm' ? "Workbench/Menus" : "Island");
                }
                Wait(1);
                EXPECT_TRUE(IsSilent());
            }
            for (int i = 0; i < 60 && Page(); ++i) {
                Page()->BackPressed.Raise();  // works only after some seconds
                Wait(1);
            }
            EXPECT_EQ(IsSilent(), !SettingsWindow::AudioEnabled);
            EXPECT_EQ(Core::Audio->IsMuted(), !SettingsWindow::AudioEnabled);
        }
    }
}

}  // namespace
