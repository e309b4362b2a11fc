/*
 * Checks that the log keeps messages from several threads, that captures can be nested, and that
 * listeners hear the main thread. A LogCapture takes the output for as long as it lives, and the
 * tests read the messages back from it.
 */
#include <gmock/gmock.h>
#include <thread>

#include "platform/core/LogListeners.h"
#include "platform/core/MainThread.h"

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
    // Destroying a jthread joins it, so every message is written before the log is read.
    threads.clear();

    std::vector<int> next(4);
    // The threads may mix in any way; only the numbers of one writer have to rise by one. The
    // writer is a single digit, so its number begins at index 2.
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

TEST(EngineLogTest, ListenersReadAlongWhatTheMainThreadWrites) {
    ManualTime time;
    MainThread here(time);
    LogCapture log;
    std::vector<LogMessage> heard;
    ScopedConnection connection = LogListeners::Add([&](const LogMessage& message) {
        heard.push_back(message);
        EngineLog::Info("Heard it");  // must not reach this listener again
    });
    EngineLog::Warning("Rain");
    // Joined at once, so that this message has its place before the next one. It is captured but
    // not heard, as it comes from another thread.
    std::jthread([] { EngineLog::Info("Elsewhere"); }).join();
    RunLogged([] { throw std::runtime_error("no umbrella"); }, "Wet: ");

    ASSERT_EQ(heard.size(), 2u);
    EXPECT_EQ(heard[0].text, "Rain");
    EXPECT_FALSE(heard[0].isException);
    EXPECT_EQ(heard[1].text, "Wet: no umbrella");
    EXPECT_TRUE(heard[1].isException);
    EXPECT_NE(heard[1].trace, "");
    // The three messages from here and two times "Heard it".
    EXPECT_EQ(log.Entries().size(), 5u);
}

}  // namespace
}  // namespace platform
