#include <gtest/gtest.h>

#include "app/Options.h"
#include "tests/support/TestApp.h"

using namespace platform;
using namespace std::chrono_literals;

namespace {

Options Read(std::vector<std::string> words) {
    std::vector<char*> arguments;
    for (auto& word : words) arguments.push_back(word.data());
    return Options::Read(arguments);
}

TEST(OptionsTest, PlaysDeedsInTheOrderOfTheirFrames) {
    TestApp app;
    Screen::Current().Resize(100, 200);
    auto options = Read({"--headless", "--key", "back@7", "--press", "10,20@3", "--size", "100x200",
                         "--safe-area", "1,2,3,4", "--development"});
    EXPECT_EQ(options.frames, 60);
    EXPECT_TRUE(options.isDevelopmentBuild);
    EXPECT_FALSE(options.isOffline);
    EXPECT_EQ(options.height, 200);
    EXPECT_EQ(options.safeArea->bottom, 4);
    ASSERT_EQ(options.deeds.size(), 2u);

    EXPECT_EQ(options.deeds[0].frame, 3);
    options.deeds[0].act();
    app.Advance(0s);
    ASSERT_EQ(Input::Current().Pointers().size(), 1u);
    EXPECT_EQ(Input::Current().Pointers()[0].position, (Vector2{10.5f, 179.5f}));

    options.deeds[1].act();
    app.Advance(0s);
    EXPECT_TRUE(Input::Current().WentDown(Key::Back));
}

TEST(OptionsTest, RefusesWhatItDoesNotKnow) {
    for (auto& words : std::vector<std::vector<std::string>>{{"--fast", "1"},
                                                             {"--frames"},
                                                             {"--frames", "-1"},
                                                             {"--frames", "10x"},
                                                             {"--size", "640"},
                                                             {"--quality", "best"},
                                                             {"--server", "home"},
                                                             {"--safe-area", "1,2,3"},
                                                             {"--tap", "1,2"},
                                                             {"--tap", "12@3"},
                                                             {"--key", "any@3"}}) {
        EXPECT_THROW(Read(words), OptionError) << words[0];
    }
}

}  // namespace
