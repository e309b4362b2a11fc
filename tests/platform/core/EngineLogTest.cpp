#include <gmock/gmock.h>
#include <thread>

#include "platform/core/EngineLog.h"

namespace platform {
namespace {

using testing::ElementsAre;

TEST(EngineLogTest, KeepsEveryThreadsMessagesInOrder) {
    LogCapture log;
    auto write = [](int writer) {
        for (int i = 0; i < 100; ++i) EngineLog::Info(std::to_string(writer) + ' ' + std::to_string(i));
    };
    std::vector<std::jthread> threads;
    for (int writer = 0; writer < 4; ++writer) threads.emplace_back(write, writer);
    threads.clear();

    std::vector<int> next(4);
    for (auto& text : log.Texts(LogLevel::Info)) {
        auto writer = static_cast<size_t>(text[0] - '0');
        EXPECT_EQ(text.substr(2), std::to_string(next[writer]++));
    }
    EXPECT_THAT(next, ElementsAre(100, 100, 100, 100));
}

TEST(EngineLogTest, ACaptureGivesTheOutputBack) {
    LogCapture outer;
    {
        LogCapture inner;
        EngineLog::Warning("inner");
        EXPECT_TRUE(inner.Has(LogLevel::Warning, "inner"));
    }
    EngineLog::Error("outer");
    EXPECT_EQ(outer.Entries().size(), 1u);
}

}  // namespace
}  // namespace platform
