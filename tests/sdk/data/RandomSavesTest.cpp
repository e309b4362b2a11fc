#include <random>

#include "tests/sdk/data/ForgetfulProvider.h"

namespace Veltrane::Data {
namespace {

using Number32 = std::shared_ptr<SmartProperty<int32_t>>;

/// Calls the service in random order beside a plain list of what each property has been. A save that has
/// answered counts: after a restart a property has the value that it had when that save began, or a later
/// one.
class RandomSavesTest : public DataTest {
protected:
    static constexpr int Gone = 0;  ///< properties start with it, so one that is missing has it too

    struct History {
        std::vector<int> values{Gone};  ///< oldest first
        size_t safe = 0;                ///< index of the oldest value that may come back after a restart
        int deletions = 0;              ///< number of deletions without an answer yet
    };
    std::map<std::string, History> model;
    std::mt19937 random;
    std::string trace;
    int last = 0, asked = 0, answered = 0;
    int run = 0;  ///< number of the program's run; answers to earlier runs are ignored

    int Pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
    std::string PickKey() { return "p" + std::to_string(Pick(5)); }
    std::string PickContainer() { return Pick(2) ? "Local" : "Cloud"; }
    void Note(const std::string& what) { trace += what + "; "; }

    Number32 Get(const std::string& key) { return data->GetProperty<int32_t>(key, Gone, ContainerKey()); }
    /// Returns a callback for a save. If the save succeeds, the values that are in memory now are safe.
    std::function<void(bool)> Covering(std::vector<std::string> keys, bool isDeletion = false) {
        std::map<std::string, size_t> now;
        for (auto& key : keys) {
            if (isDeletion) {
                model[key].values.push_back(Gone);
                ++model[key].deletions;
            } else if (model[key].deletions > 0) {
                continue;  // left out of the save
            }
            now[key] = model[key].values.size() - 1;
        }
        ++asked;
        auto answers = std::make_shared<int>(0);
        return [=, this, from = run](bool succeeded) {
            EXPECT_EQ(++*answers, 1) << trace;
            if (from != run) return;
            ++answered;
            Note(succeeded ? "ok" : "failed");
            for (auto& [key, index] : now) {
                auto& history = model[key];
                if (succeeded) history.safe = std::max(history.safe, index);
                if (!isDeletion) continue;
                --history.deletions;  // and what it was meanwhile doesn't count
                auto isThere = data->ContainsPropertyKey(key);
                history.values.push_back(isThere ? Get(key)->Value() : Gone);
                if (succeeded && !isThere) history.safe = history.values.size() - 1;
            }
        };
    }
    std::vector<std::string> KeysIn(const std::string& container) {
        std::vector<std::string> keys;
        for (auto [key, property] : data->GetProperties(container)) {
            if (model.contains(key)) keys.push_back(key);
        }
        return keys;
    }
    std::vector<std::string> AllKeys() {
        auto keys = KeysIn("Local");
        for (auto& key : KeysIn("Cloud")) keys.push_back(key);
        return keys;
    }

    void Restart() {
        Note("restart");
        ++run;
        Core::Reset();
        for (int i = 0; i < 5; ++i) {  // nothing of the old run may write into the new one
            FinishThreads();
            app.Advance(60ms);
            ForgetfulProvider::late.clear();
        }
        ForgetfulProvider::texts = ForgetfulProvider::disk;
        ForgetfulProvider::isFull = ForgetfulProvider::isSlow = false;
        Start();
        asked = answered = 0;
        for (auto& [key, history] : model) {
            auto found = data->ContainsPropertyKey(key) ? Get(key)->Value() : Gone;
            auto from = history.values.begin() + static_cast<std::ptrdiff_t>(history.safe);
            EXPECT_TRUE(std::find(from, history.values.end(), found) != history.values.end())
                << key << " is " << found << ", not " << *from << " or later\n"
                << trace;
            history = {{found}};
        }
        for (auto& [key, history] : model) Note(key + "=" + std::to_string(history.values[0]));
    }

    void Step() {
        auto key = PickKey(), container = PickContainer();
        MainThread::Current().WaitForBackground();  // so that a run can be repeated
        auto keyed = [](auto note) { return [=](auto&, bool succeeded) { note(succeeded); }; };
        switch (Pick(20)) {
            case 0:
            case 1:
            case 2:
            case 3: {
                if (!data->ContainsPropertyKey(key)) {
                    Note("create " + key + " in " + container);
                    data->GetProperty<int32_t>(key, Gone, ContainerKey(container));
                }
                Get(key)->SetValue(++last);
                model[key].values.push_back(last);
                return Note(key + "=" + std::to_string(last));
            }
            case 4:
                return Note("save " + container), data->Save(container, keyed(Covering(KeysIn(container))));
            case 5:
                Note("save now " + container);
                return data->SaveImmediately(container, keyed(Covering(KeysIn(container))));
            case 6:
                return Note("save all"), data->SaveAll(Covering(AllKeys()));
            case 7:
                return Note("save all now"), data->SaveAllImmediately(Covering(AllKeys()));
            case 8:
                if (!data->ContainsPropertyKey(key)) return;
                return Note("save " + key), data->SaveProperty(key, keyed(Covering({key})));
            case 9:
                if (!data->ContainsPropertyKey(key)) return;
                return Note("save now " + key), data->SavePropertyImmediately(key, keyed(Covering({key})));
            case 10:
                if (!data->ContainsPropertyKey(key)) return;
                return Note("delete " + key), data->DeletePropertyAndSave(key, Covering({key}, true));
            case 11:
                if (!data->ContainsPropertyKey(key)) return;
                Note("delete now " + key);
                return data->DeletePropertyAndSaveImmediately(key, Covering({key}, true));
            case 12: {
                auto target = container == "Local" ? "Cloud" : "Local";
                Note("move to " + std::string(target));
                return data->MoveProperties(container, target, Covering({}));
            }
            case 13:
                if (Pick(4) || ForgetfulProvider::isSlow || !ForgetfulProvider::late.empty()) return;
                Note("clear " + container);
                return data->Clear(container, keyed(Covering(KeysIn(container), true)));
            case 14:
                return Note("pause"), app.NotifyPause(true), app.NotifyPause(false);
            case 15:
                ForgetfulProvider::isFull = Pick(3) == 0;
                ForgetfulProvider::isSlow = Pick(3) == 0;
                return Note(std::string(ForgetfulProvider::isFull ? "full" : "space") +
                            (ForgetfulProvider::isSlow ? " slow" : ""));
            case 16:
                Note("wait");
                return app.Advance(60ms);
            case 17:
                if (Pick(4)) return;
                return Restart();
            case 18:
                return Note("answer"), ForgetfulProvider::AnswerOne(random());
            default:
                return Note("threads"), FinishThreads();
        }
    }
    void Settle() {
        ForgetfulProvider::isSlow = false;
        for (int i = 0; i < 6 || (answered < asked && i < 50); ++i) {
            while (!ForgetfulProvider::late.empty()) ForgetfulProvider::AnswerOne(random());
            FinishThreads();
            app.Advance(60ms);
        }
        EXPECT_EQ(answered, asked) << trace;
    }
};

// For many more rounds: --gtest_filter=RandomSaves* --gtest_repeat=100
TEST_F(RandomSavesTest, WhatWasSavedComesBack) {
    LeavesKilledRuns leaves;
    TypeRegistry::Instance().InAssembly("Test");
    TypeRegistry::Instance().Add<ForgetfulProvider, IDataProvider>("ForgetfulProvider");
    AddContainer();
    static unsigned round = 0;
    for (auto end = round + 40; round < end && !HasFailure(); ++round) {
        random.seed(round);
        for (auto& container : node.dataContainers) {
            container->dataContainerDefinitionHistory[0].providerTypeName = "ForgetfulProvider";
            container->enableSaveBatching = round % 3 == 1;
            container->savingMode = round % 4 == 3 ? SavingMode::Aggresive : SavingMode::Minimal;
        }
        Core::Reset();
        for (int i = 0; i < 5; ++i) {  // nothing of the old run may write into the new one
            FinishThreads();
            app.Advance(60ms);
            ForgetfulProvider::late.clear();
        }
        ForgetfulProvider::texts = ForgetfulProvider::disk = {};
        ForgetfulProvider::isFull = ForgetfulProvider::isSlow = false;
        model.clear();
        ++run;
        Start();
        asked = answered = 0;
        trace = "round " + std::to_string(round) + ": ";
        for (int step = 0; step < 60 && !HasFailure(); ++step) Step();
        if (HasFailure()) break;
        Settle();
        Restart();
    }
}

}  // namespace
}  // namespace Veltrane::Data
