#include <SDL.h>
#include <cstring>
#include <functional>
#include <gmock/gmock.h>

#include "platform/canvas/Canvas.h"
#include "platform/canvas/Image.h"
#include "platform/network/Links.h"
#include "platform/render/Light.h"
#include "tests/platform/desktop/WindowFixture.h"

using namespace std::chrono_literals;

namespace platform {
namespace {

class WindowTest : public WindowFixture {
protected:
    static Image* AddImage(const Color& color) {
        auto canvas = World::Current().Create("Canvas");
        canvas->Add<Canvas>();
        auto image = World::Current().Create("Image", canvas)->Add<Image>();
        image->SetColor(color);
        image->Place().SetAnchors({0, 0}, {0.5f, 0.5f});  // the lower left quarter
        image->Place().SetOffsets({}, {});
        return image;
    }
    /// Sends an event as the operating system would.
    static void Send(uint32_t type, const std::function<void(SDL_Event&)>& fill = [](SDL_Event&) {}) {
        SDL_Event event{};
        event.type = type;
        fill(event);
        SDL_PushEvent(&event);
    }
};

TEST_F(WindowTest, ShowsMeshesAsTheCameraSeesThem) {
    AddCamera();
    AddMesh(Shape::Box, {1.5f, 0, 4}, Green);  // to the right
    auto nearest = AddMesh(Shape::Sphere, {0, 0, 3}, Red);
    AddMesh(Shape::Box, {0, 0, 6}, Green);  // hidden behind it
    EXPECT_EQ(HueAt(40, 30), Red);
    EXPECT_EQ(HueAt(58, 30), Green);
    EXPECT_EQ(HueAt(22, 30), Blue);

    nearest->Owner().SetActive(false);
    EXPECT_EQ(HueAt(40, 30), Green);
}

TEST_F(WindowTest, PaintsTheWorldSeldomBelowWhatCoversIt) {
    AddCamera();
    AddMesh(Shape::Box, {0, 0, 4}, Green);
    EXPECT_EQ(HueAt(40, 30), Green);
    CoverHold cover;
    cover.Take();
    int painted = 0;
    for (int frame = 0; frame < 60; ++frame) painted += HueAt(40, 30) == Green;
    EXPECT_EQ(painted, 2);
    cover.Release();
    EXPECT_EQ(HueAt(40, 30), Green);
}

TEST_F(WindowTest, LightsTheSidesThatFaceTheLight) {
    AddCamera();
    auto light = World::Current().Create("Light")->Add<Light>();
    light->above = light->below = {0, 0, 0, 1};
    light->Owner().SetLocalEuler({0, 90, 0});  // shines to the right
    auto ball = AddMesh(Shape::Sphere, {0, 0, 1.2f}, White);
    EXPECT_GT(PixelAt(28, 30).red, 0.5f);
    EXPECT_EQ(PixelAt(52, 30).red, 0);

    ball->Owner().SetLocalScale({-1, 1, 1});  // a mirrored surface is lit from outside as well
    EXPECT_GT(PixelAt(28, 30).red, 0.5f);
    EXPECT_EQ(PixelAt(52, 30).red, 0);
}

TEST_F(WindowTest, ShowsCanvasesAboveMeshesAndFollowsTheirPictures) {
    AddCamera();
    auto image = AddImage({1, 0, 0, 0.5f});
    auto mixed = PixelAt(10, 50);
    EXPECT_NEAR(mixed.red, 0.5f, 0.01f);
    EXPECT_NEAR(mixed.blue, 0.5f, 0.01f);
    EXPECT_EQ(mixed.alpha, 1);
    EXPECT_EQ(PixelAt(10, 10), Blue);

    auto picture = std::make_shared<Picture>(1, 1);
    auto paint = [&](std::array<uint8_t, 4> pixel) { std::ranges::copy(pixel, picture->Change().begin()); };
    paint({0, 255, 0, 255});
    image->SetColor(White);
    image->SetPicture(picture);
    EXPECT_EQ(PixelAt(10, 50), Green);
    paint({255, 0, 0, 255});
    EXPECT_EQ(PixelAt(10, 50), Red);
}

TEST_F(WindowTest, DrawsAtTheNewSize) {
    AddCamera();
    PixelAt(0, 0);
    Screen::Current().Resize(30, 90);
    EXPECT_EQ(PixelAt(29, 89), Blue);
    EXPECT_EQ(window.LastFrame()->Height(), 90);
}

TEST_F(WindowTest, PassesOnWhatThePlayerDoes) {
    WritingHold writing;
    writing.Take();
    window.ReadEvents();
    Send(SDL_MOUSEBUTTONDOWN, [](auto& event) {
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = 10;
    });
    Send(SDL_FINGERDOWN, [](auto& event) {
        event.tfinger.fingerId = 77;
        event.tfinger.x = 0.5f;
        event.tfinger.y = 0.25f;
    });
    Send(SDL_KEYDOWN, [](auto& event) { event.key.keysym.sym = SDLK_ESCAPE; });
    Send(SDL_TEXTINPUT, [](auto& event) { std::strcpy(event.text.text, "ß"); });
    Send(SDL_TEXTEDITING, [](auto& event) { std::strcpy(event.edit.text, "ni"); });
    window.ReadEvents();
    app.Advance(0s);

    auto& input = Input::Current();
    EXPECT_EQ(input.ComposedText(), "ni");
    ASSERT_EQ(input.Pointers().size(), 2u);
    EXPECT_EQ(input.Pointers()[0].position, (Vector2{10.5f, 59.5f}));
    EXPECT_EQ(input.Pointers()[1].position, (Vector2{40, 45}));
    EXPECT_TRUE(input.WentDown(Key::Back));
    ASSERT_EQ(input.KeyEvents().size(), 2u);
    EXPECT_EQ(input.KeyEvents()[1].text, "ß");

    Send(SDL_MOUSEBUTTONUP, [](auto& event) { event.button.button = SDL_BUTTON_LEFT; });
    Send(SDL_WINDOWEVENT, [](auto& event) { event.window.event = SDL_WINDOWEVENT_LEAVE; });
    window.ReadEvents();
    app.Advance(20ms);
    app.Advance(20ms);
    EXPECT_FALSE((Rect{0, 0, 80, 60}).Contains(input.MousePosition()));
}

TEST_F(WindowTest, AClickMovesNoMouseThatIsHeld) {
    auto& input = Input::Current();
    input.holdsMouse = true;
    Send(SDL_MOUSEMOTION, [](auto& event) { event.motion.xrel = 500; });  // far beyond the window's edge
    window.ReadEvents();
    app.Advance(20ms);
    EXPECT_EQ(input.MouseMoved(), (Vector2{500, 0}));
    for (auto type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
        Send(type, [](auto& event) {
            event.button.button = SDL_BUTTON_LEFT;
            event.button.x = 79;
        });
        window.ReadEvents();
        app.Advance(20ms);
        EXPECT_EQ(input.MouseMoved(), Vector2{});
    }
}

TEST_F(WindowTest, OnlyThePlayerMovesAMouseThatIsHeld) {
    auto& input = Input::Current();
    auto happens = [](SDL_WindowEventID what) {
        Send(SDL_WINDOWEVENT, [=](auto& event) { event.window.event = Uint8(what); });
    };
    auto moved = [&] {
        Send(SDL_MOUSEMOTION, [](auto& event) { event.motion.xrel = 5; });
        window.ReadEvents();
        app.Advance(20ms);
        return input.MouseMoved();
    };
    moved();
    happens(SDL_WINDOWEVENT_LEAVE);
    window.ReadEvents();
    app.Advance(20ms);
    input.holdsMouse = true;  // for example because a menu closes
    EXPECT_EQ(moved(), (Vector2{5, 0}));
    happens(SDL_WINDOWEVENT_LEAVE);
    EXPECT_EQ(moved(), (Vector2{5, 0}));
    happens(SDL_WINDOWEVENT_FOCUS_LOST);
    EXPECT_EQ(moved(), Vector2{});
    happens(SDL_WINDOWEVENT_FOCUS_GAINED);
    EXPECT_EQ(moved(), (Vector2{5, 0}));
    happens(SDL_WINDOWEVENT_FOCUS_LOST);
    Send(SDL_KEYDOWN);
    EXPECT_EQ(moved(), (Vector2{5, 0})) << "not every window system reports the focus";
}

TEST_F(WindowTest, KnowsTheKeysOfEveryKeyboard) {
    auto press = [&](SDL_Keycode printed, SDL_Scancode place) {
        for (auto type : {SDL_KEYDOWN, SDL_KEYUP}) {
            Send(type, [&](auto& event) { event.key.keysym = {place, printed, 0, 0}; });
        }
        window.ReadEvents();
        app.Advance(20ms);
        std::vector<Key> pressed;
        for (auto key = 0; key <= static_cast<int>(Key::Digit9); ++key) {
            if (Input::Current().WentDown(Key(key))) pressed.push_back(Key(key));
        }
        return pressed;
    };
    using testing::ElementsAre, testing::IsEmpty;
    EXPECT_THAT(press(SDLK_w, SDL_SCANCODE_W), ElementsAre(Key::W));
    // German keyboard: the printed letter counts, not the position.
    EXPECT_THAT(press(SDLK_z, SDL_SCANCODE_Y), ElementsAre(Key::Z));
    // French keyboard: Z, Q, S and D are used to walk, because they lie where others have W, A, S and D.
    EXPECT_THAT(press(SDLK_z, SDL_SCANCODE_W), ElementsAre(Key::W));
    EXPECT_THAT(press(SDLK_q, SDL_SCANCODE_A), ElementsAre(Key::A));
    // Russian keyboard: no Latin letter is printed, so the position counts.
    EXPECT_THAT(press(0x446 /* ц */, SDL_SCANCODE_W), ElementsAre(Key::W));
    // French keyboard: digits need Shift, so the position counts.
    EXPECT_THAT(press(SDLK_AMPERSAND, SDL_SCANCODE_1), ElementsAre(Key::Digit1));
    EXPECT_THAT(press(0xE0 /* à */, SDL_SCANCODE_0), ElementsAre(Key::Digit0));
    EXPECT_THAT(press(SDLK_COMMA, SDL_SCANCODE_M), IsEmpty());  // French keyboard: M is at another position
    EXPECT_THAT(press(SDLK_F1, SDL_SCANCODE_F1), IsEmpty());
}

TEST_F(WindowTest, AKeyThatIsHeldStaysTheSameInAnotherLayout) {
    auto send = [&](SDL_EventType type, SDL_Keycode printed) {
        Send(type, [&](auto& event) {
            event.key.keysym = {SDL_SCANCODE_Q, printed, 0, 0};
            event.key.repeat = type == SDL_KEYDOWN && Input::Current().IsDown(Key::A);
        });
        window.ReadEvents();
        app.Advance(20ms);
    };
    send(SDL_KEYDOWN, SDLK_a);  // French keyboard layout
    EXPECT_TRUE(Input::Current().IsDown(Key::A));
    send(SDL_KEYDOWN, SDLK_q);  // English keyboard layout, switched while the key was down
    EXPECT_FALSE(Input::Current().IsDown(Key::Q));
    send(SDL_KEYUP, SDLK_q);
    EXPECT_FALSE(Input::Current().IsDown(Key::A));
    send(SDL_KEYDOWN, SDLK_q);
    EXPECT_TRUE(Input::Current().IsDown(Key::Q));
}

TEST_F(WindowTest, InputMethodsTakeKeysOnlyFromWhoWrites) {
    auto isTaking = [&] {
        window.ReadEvents();
        return SDL_IsTextInputActive() == SDL_TRUE;
    };
    EXPECT_FALSE(isTaking());
    WritingHold writing;
    writing.Take();
    EXPECT_TRUE(isTaking());
    Send(SDL_TEXTEDITING, [](auto& event) { std::strcpy(event.edit.text, "ni"); });
    window.ReadEvents();
    EXPECT_EQ(Input::Current().ComposedText(), "ni");
    writing.Release();
    EXPECT_FALSE(isTaking());
    EXPECT_EQ(Input::Current().ComposedText(), "");
}

TEST_F(WindowTest, SharesTheClipboard) {
    Input::Current().SetClipboardText("ours");
    std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    EXPECT_STREQ(text.get(), "ours");
    SDL_SetClipboardText("theirs");
    Send(SDL_CLIPBOARDUPDATE);
    window.ReadEvents();
    EXPECT_EQ(Input::Current().ClipboardText(), "theirs");
}

TEST_F(WindowTest, TellsTheApplicationOfFocusPauseAndEnd) {
    std::vector<std::string> told;
    Device::Current().FocusChanged.Add([&](bool has) { told.push_back(has ? "focus" : "no focus"); });
    Device::Current().PauseChanged.Add([&](bool is) { told.push_back(is ? "pause" : "no pause"); });
    for (auto happened :
         {SDL_WINDOWEVENT_FOCUS_GAINED, SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_FOCUS_LOST,
          SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_RESTORED, SDL_WINDOWEVENT_FOCUS_GAINED}) {
        Send(SDL_WINDOWEVENT, [&](auto& event) { event.window.event = Uint8(happened); });
    }
    Send(SDL_QUIT);
    window.ReadEvents();
    EXPECT_THAT(told, testing::ElementsAre("no focus", "pause", "no pause", "focus"));
    EXPECT_TRUE(app.IsQuitting());
}

TEST_F(WindowTest, ASharedGameGoesOnWhileItIsMinimized) {
    auto happens = [](auto what) {
        Send(SDL_WINDOWEVENT, [=](auto& event) { event.window.event = Uint8(what); });
    };
    Links links;
    ASSERT_TRUE(links.Listen(0, 1));
    happens(SDL_WINDOWEVENT_MINIMIZED);
    window.ReadEvents();  // must return
    EXPECT_TRUE(Device::Current().isPaused);
    window.Draw();
    links.Close();
    happens(SDL_WINDOWEVENT_RESTORED);
    window.ReadEvents();
    EXPECT_FALSE(Device::Current().isPaused);
}

}  // namespace
}  // namespace platform
