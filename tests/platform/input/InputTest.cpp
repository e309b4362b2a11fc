#include <gtest/gtest.h>

#include "platform/input/Input.h"

namespace platform {
namespace {

class InputTest : public testing::Test {
protected:
    /// The state of the space key, one letter per frame: "." up, "D" went down, "d" down, "U" went up.
    std::string KeyFrames(int count) {
        std::string frames;
        for (int i = 0; i < count; ++i) {
            auto wasDown = input.IsDown(Key::Space);
            input.BeginFrame();
            auto isDown = input.IsDown(Key::Space);
            frames += input.WentDown(Key::Space) ? 'D' : isDown ? 'd' : wasDown ? 'U' : '.';
        }
        return frames;
    }

    /// The phases of one finger: Began, Moved, Resting, Ended, Cancelled, or "." for none.
    std::string PointerFrames(int id, int count) {
        std::string frames;
        for (int i = 0; i < count; ++i) {
            input.BeginFrame();
            auto phase = '.';
            for (auto& pointer : input.Pointers()) {
                if (pointer.id == id) phase = "BMREC"[static_cast<int>(pointer.phase)];
            }
            frames += phase;
        }
        return frames;
    }

    Input input;
};

TEST_F(InputTest, EveryKeyMoveReachesOneFrame) {
    struct Case {
        std::string moves;  ///< p press, r release, e repeat, | frame
        std::string frames;
    };
    for (auto& [moves, frames] :
         {Case{"p|r|", "DU.."}, Case{"p||r|", "DdU."}, Case{"pr|", "DU.."}, Case{"prpr|", "DUDU."},
          Case{"pe|e|r|", "DdU."}, Case{"r|", "...."}, Case{"pp|rr|", "DU.."}}) {
        std::string seen;
        for (char move : moves) {
            if (move == 'p') input.Press(Key::Space);
            if (move == 'e') input.Press(Key::Space, true);
            if (move == 'r') input.Release(Key::Space);
            if (move == '|') seen += KeyFrames(1);
        }
        seen += KeyFrames(static_cast<int>(frames.size() - seen.size()));
        EXPECT_EQ(seen, frames) << moves;
        KeyFrames(4);
    }
}

TEST_F(InputTest, EveryPressOfAFingerReachesOneFrame) {
    struct Case {
        std::string moves;  ///< d down, m move, u up, c cancel, | frame
        std::string frames;
    };
    for (auto& [moves, frames] :
         {Case{"d|m||u|", "BMRE."}, Case{"du|", "BE.."}, Case{"dudu|", "BEBE."}, Case{"dmm|", "BMR"},
          Case{"c|", "C."}, Case{"d|mu|", "BE."}, Case{"m|u|", "..."}, Case{"d|d|u|", "BCBE."}}) {
        std::string seen;
        for (char move : moves) {
            if (move == 'd') input.PointerDown({1, 1}, 3);
            if (move == 'm') input.PointerMove({2, 2}, 3);
            if (move == 'u') input.PointerUp({3, 3}, 3);
            if (move == 'c') input.PointerCancel(3);
            if (move == '|') seen += PointerFrames(3, 1);
        }
        seen += PointerFrames(3, static_cast<int>(frames.size() - seen.size()));
        EXPECT_EQ(seen, frames) << moves;
    }
}

TEST_F(InputTest, TellsWhereAFingerIsAndHowFarItMoved) {
    input.PointerDown({10, 10}, 1);
    input.PointerMove({12, 10}, 1);
    input.PointerMove({15, 14}, 1);
    input.BeginFrame();
    EXPECT_EQ(input.Pointers().at(0).position, (Vector2{10, 10}));
    input.BeginFrame();
    EXPECT_EQ(input.Pointers().at(0).position, (Vector2{15, 14}));
    EXPECT_EQ(input.Pointers().at(0).moved, (Vector2{5, 4}));
    input.BeginFrame();
    EXPECT_EQ(input.Pointers().at(0).moved, Vector2());
}

TEST_F(InputTest, MouseMovesWithoutItsButton) {
    input.PointerMove({5, 6});
    input.PointerDown({7, 8}, 2);
    input.BeginFrame();
    EXPECT_EQ(input.MousePosition(), (Vector2{5, 6}));
    EXPECT_EQ(input.Pointers().size(), 1u);
}

TEST_F(InputTest, TextFieldsReadEveryKeyAndTextInOrder) {
    input.Press(Key::Shift);
    input.Type("A");
    input.Release(Key::Shift);
    input.Press(Key::Left);
    input.Press(Key::Left, true);
    input.BeginFrame();
    auto& events = input.KeyEvents();
    ASSERT_EQ(events.size(), 4u);
    EXPECT_EQ(events[1].text, "A");
    EXPECT_TRUE(events[1].shift);
    EXPECT_EQ(events[2].key, Key::Left);
    EXPECT_FALSE(events[2].shift);
    EXPECT_TRUE(events[3].isRepeat);
    input.BeginFrame();
    EXPECT_TRUE(input.KeyEvents().empty());
}

TEST_F(InputTest, ScrollingAddsUpWithinAFrame) {
    input.Scroll({0, 1});
    input.Scroll({0, 2});
    input.BeginFrame();
    EXPECT_EQ(input.Scrolled(), (Vector2{0, 3}));
    input.BeginFrame();
    EXPECT_EQ(input.Scrolled(), Vector2());
}

}  // namespace
}  // namespace platform
