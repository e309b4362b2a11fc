/*
 * Plays the part of an advertisement library with timers and three stocks: interstitials, videos
 * and banners. Loads are ignored until Initialize() has finished. Load() then moves a stock from
 * Empty through Loading to Loaded, or back to Empty when offline, and tells its caller from the
 * timer. Showing a full-screen advertisement empties its stock through TakeToShow() and gives
 * SimulatedAdvertisement callbacks that turn clicks, rewards and closing into signals. A banner
 * stays in stock while it is shown or hidden, and DestroyBanner() clears it. VendorBehaviour
 * decides which steps are slow, fail or raise no signal.
 */
#include "sdk/vendors/SimulatedMediation.h"

#include "platform/canvas/Button.h"
#include "platform/canvas/Image.h"
#include "platform/core/MainThread.h"
#include "platform/device/Device.h"
#include "sdk/ui/Overlay.h"
#include "sdk/vendors/SimulatedAdvertisement.h"

namespace Veltrane {

using UI::Overlay;

namespace {

constexpr float SecondsToStart = 1, SecondsToLoad = 2, SecondsToLoadSlowly = 30, SecondsToFail = 0.5f;

MediationKit::Ad MakeAd(const char* format, const std::string& placement, double revenue) {
    return {"Simulated", format, std::string("Simulated ") + format, placement, revenue};
}
MediationKit::Ad Interstitial(const std::string& placement) {
    return MakeAd("interstitial", placement, 0.008);
}
MediationKit::Ad Video(const std::string& placement) { return MakeAd("rewarded_video", placement, 0.02); }
MediationKit::Ad Banner(const std::string& placement) { return MakeAd("banner", placement, 0.0004); }

const MediationKit::Reward Coins{"Reward", 1};
const MediationKit::Error NoFill{509, "There is none"};

}  // namespace

void SimulatedMediation::After(float seconds, std::function<void()> call) {
    // The token is tested when the timer ends, not when it is set. Callers capture `this` or a
    // reference to a member, which would dangle if the object were gone by then.
    MainThread::Current().PostAfter(seconds, [call = std::move(call), alive = std::weak_ptr(lifetime)] {
        if (!alive.expired()) call();
    });
}

void SimulatedMediation::Initialize(const std::string&) {
    // Set at once, while isInitialized follows a second later, so another call in between doesn't
    // start a second timer.
    if (std::exchange(isStarted, true)) return;
    After(SecondsToStart, [this] {
        isInitialized = true;
        Initialized.Raise();
        // Read after the delay, so LoadRewardedByHand() still has an effect between Initialize()
        // and the end of the timer.
        if (loadsRewardedItself) LoadRewarded();
    });
}

void SimulatedMediation::Load(Stock& stock, std::function<void(bool isLoaded)> told) {
    stock = Stock::Loading;
    After(behaviour == VendorBehaviour::Slow ? SecondsToLoadSlowly : SecondsToLoad,
          [&stock, told = std::move(told)] {
              // The network is checked at the end of the delay. The stock is updated before `told`
              // runs, because `told` may start the next load, which needs an Empty stock.
              auto isOnline = Device::Current().facts.reachability != Reachability::None;
              stock = isOnline ? Stock::Loaded : Stock::Empty;
              told(isOnline);
          });
}

bool SimulatedMediation::TakeToShow(Stock& stock, const std::function<void(const Error&)>& fail) {
    // The stock is emptied whatever happens next, so an advertisement that fails to show must be
    // loaded again. With Failing, a Loaded stock becomes Empty, this returns false, and `fail`
    // gets error 510 after 0.5 seconds.
    if (std::exchange(stock, Stock::Empty) != Stock::Loaded) {
        After(0, [fail] { fail(NoFill); });
        return false;
    }
    if (behaviour == VendorBehaviour::Failing)
        After(SecondsToFail, [fail] { fail({510, "The video is broken"}); });
    return behaviour != VendorBehaviour::Failing && behaviour != VendorBehaviour::Silent;
}

/// Raises the signal on another thread, like the real library.
void SimulatedMediation::ReportImpression(const Ad& ad) {
    MainThread::Current().RunInBackground([this, ad] { Impression.Raise(ad); });
}

void SimulatedMediation::LoadInterstitial() {
    if (!isInitialized || interstitials != Stock::Empty) return;
    Load(interstitials, [this](bool isLoaded) {
        isLoaded ? interstitial.Ready.Raise(Interstitial("")) : interstitial.LoadFailed.Raise(NoFill);
    });
}

void SimulatedMediation::ShowInterstitial(const std::string& placement) {
    auto ad = Interstitial(placement);
    auto fail = [this, ad](const Error& error) { interstitial.ShowFailed.Raise(error, ad); };
    if (!TakeToShow(interstitials, fail)) return;
    auto isShown =
        SimulatedAdvertisement::Open(false, {.clicked = [this, ad] { interstitial.Clicked.Raise(ad); },
                                             .earned = {},
                                             .closed =
                                                 [this, ad] {
                                                     if (behaviour != VendorBehaviour::Forgetful)
                                                         interstitial.Closed.Raise(ad);
                                                 }});
    // TakeToShow() has returned true, so it has emptied the stock but scheduled no failure. Report
    // it here.
    if (!isShown) return fail({510, "The page is missing"});
    interstitial.Opened.Raise(ad);
    interstitial.ShowSucceeded.Raise(ad);
    ReportImpression(ad);
}

void SimulatedMediation::LoadRewarded() {
    if (!isInitialized || videos != Stock::Empty) return;
    Load(videos, [this](bool isLoaded) {
        if (isLoaded) return rewarded.Available.Raise(Video(""));
        // The stock is Empty again, so this call passes the check above. Offline, the load repeats
        // every 2 seconds, or every 30 with Slow, until the network returns, and raises no signal
        // meanwhile.
        if (loadsRewardedItself) LoadRewarded();
    });
}

void SimulatedMediation::ShowRewarded(const std::string& placement) {
    auto ad = Video(placement);
    auto fail = [this, ad](const Error& error) {
        rewarded.ShowFailed.Raise(error, ad);
        if (loadsRewardedItself) LoadRewarded();
    };
    if (!TakeToShow(videos, fail)) return;
    auto isShown =
        SimulatedAdvertisement::Open(true, {.clicked = [this, ad] { rewarded.Clicked.Raise(Coins, ad); },
                                            .earned = [this, ad] { rewarded.Rewarded.Raise(Coins, ad); },
                                            .closed =
                                                [this, ad] {
                                                    if (behaviour != VendorBehaviour::Forgetful)
                                                        rewarded.Closed.Raise(ad);
                                                    // Runs with Forgetful too: the next video is loaded
                                                    // although Closed wasn't raised.
                                                    if (loadsRewardedItself) LoadRewarded();
                                                }});
    if (!isShown) return fail({510, "The page is missing"});
    rewarded.Opened.Raise(ad);
    ReportImpression(ad);
}

void SimulatedMediation::LoadBanner(const std::string& placement) {
    if (!isInitialized || banners == Stock::Loading) return;
    Load(banners, [this, placement](bool isLoaded) {
        if (behaviour == VendorBehaviour::Silent) return;
        if (isLoaded && behaviour != VendorBehaviour::Failing) return banner.Loaded.Raise(Banner(placement));
        // With Failing, Load() has marked the banner as Loaded. Undo that, or DisplayBanner()
        // would show a banner that was reported as failed.
        banners = Stock::Empty;
        banner.LoadFailed.Raise(NoFill);
    });
}

void SimulatedMediation::HideBanner() {
    if (shownBanner) shownBanner->Destroy();
    // `banners` keeps its value, so DisplayBanner() can show the banner again without another
    // load.
    shownBanner = nullptr;
}

void SimulatedMediation::DisplayBanner() {
    if (banners != Stock::Loaded || shownBanner) return;
    Overlay overlay("Banner", "UI/Ads/Banner", Overlay::BannerOrder);
    if (!overlay.root) return;
    overlay.content->FindChild("View/Picture")
        ->Find<Image>()
        ->SetPicture(AdvertisedGame::Next().LoadPicture("banner"));
    overlay.content->Find<Button>()->Clicked.Add([this] { banner.Clicked.Raise(Banner("")); });
    overlay.root->SetActive(true);
    shownBanner = overlay.root;
    ReportImpression(Banner(""));
}

void SimulatedMediation::DestroyBanner() {
    HideBanner();
    banners = Stock::Empty;
}

}  // namespace Veltrane
