#pragma once

#include <random>

#include "platform/canvas/Button.h"
#include "platform/canvas/Rectangle.h"
#include "tests/game/town/TownTest.h"

namespace Game {

/// A player who presses random buttons.
class RandomHands : public TownTest {
protected:
    size_t Draw(size_t of) { return chance() % of; }
    float Around(size_t size) { return static_cast<float>(Draw(size)) - static_cast<float>(size) / 2; }

    void Strike() {
        constexpr Key Keys[] = {Key::X, Key::B,     Key::F,     Key::R,   Key::E,
                                Key::L, Key::Enter, Key::Space, Key::Tab, Key::Back};
        Input::Current().Tap(Keys[Draw(std::size(Keys))]);
    }
    void Step() {
        constexpr Key Steps[] = {Key::W, Key::A, Key::S, Key::D};
        auto& input = Input::Current();
        auto key = Steps[Draw(std::size(Steps))];
        input.IsDown(key) ? input.Release(key) : input.Press(key);
    }
    /// Clicks a button of the open window or a point in the world. Sometimes drags instead.
    void Click() {
        auto& input = Input::Current();
        auto place = input.MousePosition();
        auto window = dynamic_cast<Component*>(Core::UI->GetCurrentFocusedWindow());
        auto buttons = window ? window->Owner().FindAllBelow<Button>() : std::vector<Button*>();
        if (!buttons.empty()) {
            auto corners = Rectangle::Of(buttons[Draw(buttons.size())]->Owner()).Corners();
            place = {(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2};
        }
        input.PointerDown(place);
        if (Draw(4) == 0) {
            Pass(60ms);
            place = place + Vector2{Around(900), Around(500)};
            input.PointerMove(place);
            Pass(60ms);
        }
        input.PointerUp(place);
    }

    std::mt19937 chance{1};
};

}  // namespace Game
