#include <csignal>
#include <gtest/gtest.h>
#include <optional>
#include <sys/wait.h>
#include <unistd.h>

#include "app/GameLock.h"
#include "tests/support/TestFolder.h"

TEST(GameLockTest, EndsWithItsGameHoweverThatEnds) {
    TestFolder folder;
    std::optional<GameLock> first(folder.Path());
    EXPECT_THROW(GameLock(folder.Path()), GameRunning);
    GameLock elsewhere(folder / "another game");
    first.reset();

    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    auto child = fork();
    if (child == 0) {
        GameLock killed(folder.Path());
        static_cast<void>(!write(ends[1], "x", 1));
        pause();
    }
    char begun = 0;
    ASSERT_EQ(read(ends[0], &begun, 1), 1);
    EXPECT_THROW(GameLock(folder.Path()), GameRunning);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    GameLock next(folder.Path());
}
