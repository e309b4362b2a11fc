#include <random>

#include "tests/sdk/data/ForgetfulProvider.h"

namespace Veltrane::Data {
namespace {

/// Players take turns at any moment, also while data is being saved or loaded, and listeners save again in
/// the middle of a save. Each player's values are multiples of his own number, and come back as they were
/// when he left.
class RandomProfilesTest : public DataTest {
protected:
    static constexpr int Ann = 3, Bob = 1000;

    std::mt19937 random;
    std::string trace;
    int asked = 0, answered = 0, depth = 0;
    bool isLeaving = false;  ///< changes by the present player are ignored until the restart
    /// By profile and property: the values when the player left.
    std::map<std::string, std::map<std::string, int>> left;
    std::vector<ScopedConnection> listeners;

    int Pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
    void Note(const std::string& what) { trace += what + "; "; }
    static int NumberOf(const std::string& profile) { return profile == "Ann" ? Ann : Bob; }

    auto Answer() {
        ++asked;
        return [this, answers = std::make_shared<int>(0)](auto&&...) {
            EXPECT_EQ(++*answers, 1) << trace;
            ++answered;
        };
    }

    /// Makes a random call, also while the service isn't ready: it must refuse then.
    void Act() {
        auto service = Core::Data.Get();
        if (!service || depth > 2) return;
        ++depth;
        std::string container = Pick(2) ? "Local" : "Cloud", key = container + std::to_string(Pick(3));
        switch (Pick(9)) {
            case 0:
            case 1:
            case 2:
                SetValue(key, container);
                break;
            case 3:
                Note("save " + container), service->Save(container, Answer());
                break;
            case 4:
                Note("save now " + container), service->SaveImmediately(container, Answer());
                break;
            case 5:
                Note("save all"), service->SaveAll(Answer());
                break;
            case 6:
                Note("save " + key), service->SaveProperty(key, Answer());
                break;
            case 7:
                Note("pause"), app.NotifyPause(true), app.NotifyPause(false);
                break;
            case 8:
                if (Pick(3) == 0) Switch(Pick(2) ? "Ann" : "Bob");
        }
        --depth;
    }
    void SetValue(const std::string& key, const std::string& container) {
        if (!Core::IsInitialized() || isLeaving) return;
        auto profile = *Core::Data->CurrentProfileKey();
        auto value = (1 + Pick(300)) * NumberOf(profile);
        Note(key + "=" + std::to_string(value));
        Core::Data->GetProperty<int32_t>(key, 0, ContainerKey(container))->SetValue(value);
    }
    void Switch(const std::string& profile) {
        Note("switch to " + profile);
        if (Core::IsInitialized() && !isLeaving && Core::Data->CurrentProfileKey() != profile) {
            isLeaving = true;
            auto& values = left[*Core::Data->CurrentProfileKey()];
            for (auto container : {"Local", "Cloud"}) {
                for (auto [key, property] : Core::Data->GetProperties(container)) {
                    values[key] = property->UntypedValue().As<int32_t>();
                }
            }
        }
        Core::Data->SwitchProfile(profile);
    }

    void Listen() {
        data = Core::Data;
        auto profile = *data->CurrentProfileKey();
        Note("started as " + profile);
        for (auto& [key, value] : left[profile]) {
            auto container = key.substr(0, key.size() - 1);
            auto found = data->GetProperty<int32_t>(key, 0, ContainerKey(container))->Value();
            EXPECT_EQ(found, value) << key << " of " << profile << "\n" << trace;
        }
        isLeaving = false;
        listeners.clear();
        auto meddle = [this](auto&&...) {
            if (Pick(4) == 0) Act();
        };
        auto& events = data->SaveEvents();
        listeners.emplace_back(events.WillSaveContainer.Add(meddle));
        listeners.emplace_back(events.SavingContainerFinished.Add(meddle));
        listeners.emplace_back(events.SavingContainerSucceeded.Add(meddle));
        listeners.emplace_back(events.WillSaveProperty.Add(meddle));
        listeners.emplace_back(events.SavingPropertyFinished.Add(meddle));
    }

    void Settle() {
        ForgetfulProvider::isSlow = false;
        listeners.clear();
        for (int i = 0; i < 20; ++i) {
            while (!ForgetfulProvider::late.empty()) ForgetfulProvider::AnswerOne(random());
            FinishThreads();
            app.Advance(60ms);
        }
        EXPECT_EQ(answered, asked) << trace;
        EXPECT_TRUE(Core::IsInitialized()) << trace;
    }

    void Run(unsigned round) {
        random.seed(round);
        trace = "round " + std::to_string(round) + ": ";
        asked = answered = 0;
        left.clear();
        ForgetfulProvider::texts = ForgetfulProvider::disk = {};
        for (auto& container : node.dataContainers) container->enableSaveBatching = round % 3 == 1;
        Start();
        Listen();
        Core::InitializationSucceeded.Add([this] { Listen(); });
        ForgetfulProvider::whenRead = [this] {
            if (!Core::IsInitialized() && Pick(20) == 0) Act();
        };
        for (int step = 0; step < 60 && !HasFailure(); ++step) {
            Act();
            MainThread::Current().WaitForBackground();  // so that a run can be repeated
            if (Pick(3) == 0) app.Advance(20ms);
            if (Pick(4) == 0) ForgetfulProvider::AnswerOne(random());
            if (Pick(8) == 0) ForgetfulProvider::isSlow = Pick(2) == 0;
        }
        if (!HasFailure()) Settle();
        ForgetfulProvider::whenRead = nullptr;
        for (auto profile : {"Ann", "Bob", "Ann"}) {
            if (HasFailure()) break;
            listeners.clear();
            Switch(profile);
            Settle();
            EXPECT_EQ(Core::Data->CurrentProfileKey(), profile) << trace;
        }
    }
};

// For many more rounds: --gtest_filter=RandomProfiles* --gtest_repeat=100
TEST_F(RandomProfilesTest, EachPlayerFindsWhatHeLeft) {
    TypeRegistry::Instance().InAssembly("Test");
    TypeRegistry::Instance().Add<ForgetfulProvider, IDataProvider>("ForgetfulProvider");
    node.profiles = {{"Ann", ""}, {"Bob", "b"}};
    AddContainer();
    for (auto& container : node.dataContainers) {
        container->dataContainerDefinitionHistory[0].providerTypeName = "ForgetfulProvider";
    }
    static unsigned round = 0;
    for (auto end = round + 30; round < end && !HasFailure(); ++round) Run(round);
}

}  // namespace
}  // namespace Veltrane::Data
