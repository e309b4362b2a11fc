#include <random>

#include "tests/sdk/ads/ScriptedProvider.h"

namespace Veltrane::Advertisements {
namespace {

using namespace std::chrono_literals;

/// Providers report random states, also from within a call. The game requests advertisements at any time,
/// also from within an answer. In the end, each request must have exactly one answer.
class RandomShowsTest : public AdsTest {
protected:
    uint32_t Draw(uint32_t of) { return static_cast<uint32_t>(chance()) % of; }
    void Tell(const std::string& what) { story += what + "\n"; }

    void Ask() {
        auto request = answers.size();
        answers.push_back(0);
        Tell("request " + std::to_string(request));
        unit->Show(
            [this, request](auto& result) {
                Tell("answer to " + std::to_string(request) + ": " + result->ErrorDescription);
                ++answers[request];
                if (mayAskAgain && Draw(4) == 0) Ask();
            },
            "shop");
    }
    void AskToPrepare() {
        auto request = preparations.size();
        preparations.push_back(0);
        unit->Prepare([this, request](bool) { ++preparations[request]; }, "shop");
    }

    void Speak(ScriptedProvider& provider) {
        constexpr AdState Words[] = {AdState::Preparing, AdState::Ready,      AdState::PrepareFailed,
                                     AdState::Showing,   AdState::ShowFailed, AdState::Finished};
        auto state = Words[Draw(6)];
        Tell(RuntimeTypeOf(provider).Name() + " says " + std::string(NameOf(state)));
        provider.Tell(state);
    }

    void Follow(ScriptedProvider& provider) {
        auto react = [this, &provider] {
            auto reaction = Draw(6);
            if (reaction == 0) throw std::runtime_error("broken");
            if (reaction < 4) Speak(provider);
        };
        provider.preparing = provider.showing = react;
    }

    /// From now on all providers behave correctly.
    void CalmDown() {
        Tell("calm");
        mayAskAgain = false;
        for (auto& provider : providers) {
            auto& told = *provider;  // a reference: the handler must not own its provider
            told.preparing = [&told] { told.Tell(AdState::Ready); };
            told.showing = [&told] {
                told.Tell(AdState::Showing);
                told.Tell(AdState::Finished);
            };
            provider->Tell(AdState::Finished);
        }
        app.Advance(400s);  // the longest wait for a retry is 128 seconds
    }

    std::shared_ptr<IAdUnitController<ITestAdResult>> unit;
    std::vector<std::shared_ptr<ScriptedProvider>> providers;
    std::vector<int> answers, preparations;
    bool mayAskAgain = true;
    std::mt19937 chance;
    std::string story;
};

TEST_F(RandomShowsTest, EachRequestHasOneAnswer) {
    for (uint32_t seed = 0; seed < 40 && !HasFailure(); ++seed) {
        chance.seed(seed);
        story.clear();
        answers.clear();
        preparations.clear();
        providers.clear();
        mayAskAgain = true;
        Start("{}");
        unit = ads->GetAdUnitController<ITestAdResult>();
        for (auto& provider : unit->Providers()) {
            providers.push_back(std::dynamic_pointer_cast<ScriptedProvider>(provider));
            Follow(*providers.back());
        }
        ScopedConnection finished = unit->Finished.Add([this](auto&) {
            if (mayAskAgain && Draw(6) == 0) Ask();
        });
        for (int deed = 0; deed < 30; ++deed) {
            auto choice = Draw(6);
            if (choice == 0) Ask();
            if (choice == 1) AskToPrepare();
            if (choice > 3) Speak(*providers.at(Draw(2)));
            app.Advance(std::chrono::milliseconds(Draw(3) ? 20 : Draw(12000)));
        }
        CalmDown();
        SCOPED_TRACE("seed " + std::to_string(seed) + "\n" + story);
        EXPECT_THAT(answers, testing::Each(1));
        EXPECT_THAT(preparations, testing::Each(1));
        EXPECT_FALSE(unit->IsShowing());
    }
}

}  // namespace
}  // namespace Veltrane::Advertisements
