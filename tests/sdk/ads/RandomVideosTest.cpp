#include <random>

#include "sdk/ads/mediation/MediationUtils.h"
#include "sdk/core/BackKeyHold.h"
#include "tests/sdk/ads/FilledMediation.h"
#include "tests/sdk/ads/ScriptedProvider.h"

namespace Veltrane::Advertisements::Mediation {
namespace {

using namespace std::chrono_literals;
using testing::HasSubstr;
using testing::Not;

/// A mediation SDK that shows videos at random times, and reports their ends late, twice or never.
class CarelessPartner : public FilledMediation {
public:
    explicit CarelessPartner(std::mt19937& chance) : chance(chance) {}
    uint32_t Draw(uint32_t of) { return static_cast<uint32_t>(chance()) % of; }

    void ShowRewarded(const std::string& placement) override {
        Tell("is asked for " + placement);
        if (!std::exchange(isRewardedAvailable, false)) return After(0, [this] { Fail("has none"); });
        After(3, [this] { Load(); });
        switch (Draw(12)) {
            case 0:
                throw std::runtime_error("broken");
            case 1:
                return After(Draw(3), [this] { Fail("has a broken one"); });
            case 2:
                return Tell("never shows it");
            default:
                After(Draw(4) ? Draw(2) : 5 + Draw(15), [this] { Open(); });
        }
    }

    int watched = 0;  ///< videos watched to the end
    bool isCalm = false;
    std::string story;
    Ref<SceneObject> page;

private:
    void Tell(const std::string& what) { story += "partner " + what + "\n"; }
    void After(uint32_t seconds, std::function<void()> deed) {
        MainThread::Current().PostAfter(static_cast<float>(seconds) + 0.02f * static_cast<float>(Draw(10)),
                                        std::move(deed));
    }
    void Say(Signal<const Ad&>& event, const char* what, uint32_t times) {
        for (; times > 0; --times) {
            Tell("says " + std::string(what));
            event.Raise(ad);
        }
    }
    void Load() {
        isRewardedAvailable = true;
        rewarded.Available.Raise(ad);
    }
    void Fail(const char* why) {
        Tell(why);
        rewarded.ShowFailed.Raise(Error{1, why}, ad);
    }
    void Open() {
        if (page || owesReward) return After(5, [this] { Open(); });
        Tell("opens his page");
        page = World::Current().CreateInactive("Page");
        page->Add<EventSystem>()->takesOver = true;
        page->SetActive(true);
        Say(rewarded.Opened, "opened", 1 + Draw(2));
        auto isWatched = Draw(3) > 0;
        After(1 + Draw(40), [this, isWatched] { Close(isWatched); });
    }
    void Close(bool isWatched) {
        Tell(isWatched ? "closes his page at the end" : "closes his page early");
        auto reward = [this, isWatched] {
            owesReward = false;
            if (!isWatched) return;
            ++watched;
            Tell("says rewarded");
            rewarded.Rewarded.Raise(Reward{"coins", 1}, ad);
        };
        owesReward = !isCalm && Draw(4) == 0;
        if (!owesReward) reward();
        std::exchange(page, nullptr)->DestroyNow();
        auto times = isCalm ? 1 : std::min(Draw(8), 2u);
        After(isCalm || Draw(3) ? 0 : Draw(8), [this, times] { Say(rewarded.Closed, "closed", times); });
        if (owesReward) After(Draw(2), reward);
    }

    std::mt19937& chance;
    bool owesReward = false;
};

class RandomVideosTest : public AdsTest {
protected:
    ~RandomVideosTest() override { MediationUtils::Reset(); }

    void Ask() {
        partner.story += "request " + std::to_string(answers.size()) + "\n";
        answers.push_back(0);
        videos->Show(
            [this, request = answers.size() - 1](auto& result) {
                partner.story += "answer to " + std::to_string(request) + ": " + result->ToString() + "\n";
                if (UI::IsGameCovered()) {
                    EXPECT_THAT(result->ErrorDescription, Not(HasSubstr("did not answer")));
                }
                ++answers[request];
                paid += result->WasRewarded;
            },
            "shop");
    }

    std::mt19937 chance;
    CarelessPartner partner{chance};
    std::shared_ptr<IRewardedController> videos;
    std::vector<int> answers;
    int paid = 0;
};

/// Like the game, the player asks for one at a time, and only while none covers the screen.
TEST_F(RandomVideosTest, EachRequestHasOneAnswerAndEachWatchedVideoOneReward) {
    for (uint32_t seed = 0; seed < 30 && !HasFailure(); ++seed) {
        chance.seed(seed);
        answers.clear();
        paid = partner.watched = 0;
        partner.isCalm = false;
        partner.story.clear();
        MediationUtils::Reset();
        Start(R"({ "MedleyConfigNode": { "appKey": "key" } })");
        partner.Fill();
        videos = AdvertisementsServiceExtensions::GetRewardedController(ads);
        ScopedConnection late = videos->RewardedLate.Add([this](auto&) {
            partner.story += "a late reward\n";
            ++paid;
        });
        for (int deed = 0; deed < 60; ++deed) {
            auto isIdle = answers.empty() || answers.back() > 0;
            if (isIdle && !UI::IsGameCovered() && partner.Draw(2) == 0) Ask();
            app.Advance(std::chrono::milliseconds(partner.Draw(3) ? 20 : partner.Draw(9000)));
        }
        partner.isCalm = true;
        for (int second = 0; second < 180; ++second) {
            if (second == 90) Ask();  // the next request at the latest pays all missing rewards
            app.Advance(1s);
        }
        SCOPED_TRACE("seed " + std::to_string(seed) + "\n" + partner.story);
        EXPECT_THAT(answers, testing::Each(1));
        EXPECT_EQ(paid, partner.watched);
        EXPECT_FALSE(videos->IsShowing());
    }
}

}  // namespace
}  // namespace Veltrane::Advertisements::Mediation
