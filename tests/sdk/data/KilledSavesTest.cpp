#include <csignal>
#include <random>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include "tests/sdk/data/DataTest.h"

namespace Veltrane::Data {
namespace {

/// Enough text for a second chunk.
constexpr size_t LongText = 200'000;

/// The SDK over a folder that stays, as one run of the program has it.
class ProgramRun {
public:
    explicit ProgramRun(const TestFolder& folder) : app(folder) {
        Core::Reset();
        Utility::ThreadUtility::SetMainThreadId();
        RegisterCoreTypes(TypeRegistry::Instance());
        RegisterDataTypes(TypeRegistry::Instance());
        Resources::Current().Provide("Core/config", "{}");
        Core::Initialize();
    }
    ~ProgramRun() { Core::Reset(); }

    std::vector<std::shared_ptr<SmartProperty<int32_t>>> Numbers() {
        std::vector<std::shared_ptr<SmartProperty<int32_t>>> numbers;
        for (int i = 0; i < 20; ++i) {
            auto tag = i % 2 ? "odd" : "";
            numbers.push_back(Core::Data->GetProperty<int32_t>("number" + std::to_string(i), 0,
                                                               ContainerKey("Local"), tag));
        }
        return numbers;
    }
    std::shared_ptr<TextProperty> Text() { return Core::Data->GetProperty<NullableString>("text", ""); }

    /// Sets everything to the next number and saves it, for ever. Tells each save that has ended.
    void SaveForEver(int report) {
        auto numbers = Numbers();
        for (auto next = numbers[0]->Value() + 1;; ++next) {
            for (auto& number : numbers) number->SetValue(next);
            Text()->SetValue(std::string(LongText, static_cast<char>('a' + next % 26)));
            auto isSaved = false;
            auto note = [&](auto&, bool succeeded) { isSaved = succeeded; };
            next % 2 ? Core::Data->Save("Local", note) : Core::Data->SaveImmediately("Local", note);
            while (!isSaved) {
                MainThread::Current().WaitForBackground();
                app.Advance(0s);
            }
            if (write(report, &next, sizeof next) != sizeof next) _exit(1);
        }
    }

private:
    TestApp app;
};

// For many more moments: --gtest_filter=KilledSaves* --gtest_repeat=100
TEST(KilledSavesTest, AKilledProcessKeepsItsLastSaveWhole) {
#ifdef __SANITIZE_THREAD__
    GTEST_SKIP() << "ThreadSanitizer doesn't follow a process that splits.";
#endif
    static std::mt19937 random(1);
    TestFolder folder;
    LogCapture log;
    int32_t saved = 0;
    for (int round = 0; round < 10; ++round) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        auto child = fork();
        if (child == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            ProgramRun(folder).SaveForEver(ends[1]);
        }
        close(ends[1]);
        auto isTold = [&] { return read(ends[0], &saved, sizeof saved) == sizeof saved; };
        for (auto count = random() % 8; count > 0 && isTold(); --count) {
        }
        std::atomic<uint32_t> wait = random() % 3'000'000;
        while (wait > 0) --wait;
        kill(child, SIGKILL);
        int status = 0;
        waitpid(child, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status));
        while (isTold()) {
        }
        close(ends[0]);

        ProgramRun run(folder);
        auto numbers = run.Numbers();
        auto found = numbers[0]->Value();
        EXPECT_GE(found, saved);
        EXPECT_LE(found, saved + 1);
        for (auto& number : numbers) EXPECT_EQ(number->Value(), found);
        auto text = found > 0 ? std::string(LongText, static_cast<char>('a' + found % 26)) : "";
        EXPECT_TRUE(run.Text()->Value() == text);
        EXPECT_EQ(log.Texts(LogLevel::Error), std::vector<std::string>());
        saved = found;
    }
    EXPECT_GT(saved, 0);
}

}  // namespace
}  // namespace Veltrane::Data
