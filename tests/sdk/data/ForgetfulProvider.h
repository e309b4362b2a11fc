#pragma once

#include <map>

#include "tests/sdk/data/DataTest.h"

extern "C" void __lsan_disable() __attribute__((weak));
extern "C" void __lsan_enable() __attribute__((weak));

namespace Veltrane::Data {

/// Turns leak detection off. A killed run never gets its answers, so whatever waits for them is never freed.
struct LeavesKilledRuns {
    LeavesKilledRuns() {
        if (__lsan_disable) __lsan_disable();
    }
    ~LeavesKilledRuns() {
        if (__lsan_enable) __lsan_enable();
    }
};

/// A store that forgets what its disk didn't take when the program ends. The disk may refuse, and be late to
/// tell how it went.
class ForgetfulProvider : public DictionaryDataProvider {
public:
    using Texts = std::map<std::string, std::string>;
    static inline Texts texts, disk;
    static inline bool isFull = false, isSlow = false;
    static inline std::vector<std::pair<TaskSource<DataOperationResult>, DataOperationResult>> late;
    static inline std::function<void()> whenRead;

    bool IsAvailable() const override { return true; }
    Task<Result> CanSave() override { co_return Result::Success(); }

    static void AnswerOne(size_t choice) {
        if (late.empty()) return;
        auto chosen = late.begin() + static_cast<std::ptrdiff_t>(choice % late.size());
        auto [source, result] = *chosen;
        late.erase(chosen);
        source.Succeed(result);
    }

protected:
    std::string GetString(const std::string& key) const override {
        if (whenRead) whenRead();
        auto found = texts.find(key);
        return found == texts.end() ? "" : found->second;
    }
    void SetString(const std::string& key, const std::string& value) override { texts[key] = value; }
    void DeleteKey(const std::string& key) override { texts.erase(key); }
    Task<Result> Persist() override {
        if (!isFull) disk = texts;
        auto result = isFull ? Result::Failure(DataErrorCodes::CannotSaveData, "full") : Result::Success();
        if (!isSlow) return FinishedTask(result);
        return late.emplace_back(TaskSource<Result>(), result).first.Task();
    }
};

}  // namespace Veltrane::Data
