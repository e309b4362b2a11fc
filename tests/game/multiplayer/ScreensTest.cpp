#include <gmock/gmock.h>

#include "game/multiplayer/Form.h"
#include "game/multiplayer/MSClient.h"
#include "game/multiplayer/UIAuth.h"
#include "game/multiplayer/UIMessage.h"
#include "game/multiplayer/UIPopup.h"
#include "game/multiplayer/spare/ChatSystem.h"
#include "game/multiplayer/spare/KillMessage.h"
#include "game/multiplayer/spare/LoadingScreen.h"
#include "game/multiplayer/spare/PlayerMiniMapCircle.h"
#include "game/multiplayer/spare/UIConfirmation.h"
#include "game/multiplayer/spare/UIDraggableWindow.h"
#include "game/multiplayer/spare/UIFadeImage.h"
#include "game/multiplayer/spare/UIStuff.h"
#include "platform/canvas/EventSystem.h"
#include "platform/canvas/StandardInput.h"
#include "platform/input/Input.h"
#include "sdk/localization/Label.h"
#include "sdk/ui/StandardWindow.h"
#include "tests/game/GameTest.h"
#include "tests/support/network/SimulatedNetwork.h"

namespace Game {
namespace {

using MasterServer::MSClient;
using Veltrane::UI::InputField;

using ScreensTest = GameTest;

TEST_F(ScreensTest, TheFadeStaysUntilNobodyWantsIt) {
    auto fade = World::Current().Create("Fade")->Add<UIFadeImage>();
    fade->_fadeImage = World::Current().Create("Cover")->Add<Image>();
    fade->_fadeImage->SetColor({0, 0, 0, 0});
    auto isDone = false;
    fade->Show(1, [&] { isDone = true; });
    app.Advance(1s);
    EXPECT_TRUE(isDone);
    fade->Show(1);
    fade->Hide();
    app.Advance(1s);
    EXPECT_FLOAT_EQ(fade->_fadeImage->OwnColor().alpha, 1);
    fade->Hide();
    app.Advance(1s);
    EXPECT_FALSE(fade->_fadeImage->Owner().IsActive());

    fade->Show(1);
    fade->Owner().DestroyNow();  // as happens when its scene ends
    fade = World::Current().Create("Fade")->Add<UIFadeImage>();
    fade->_fadeImage = World::Current().Create("Cover")->Add<Image>();
    fade->Show(1);
    fade->Hide();
    app.Advance(1s);
    EXPECT_FALSE(fade->_fadeImage->Owner().IsActive());

    auto window = World::Current().Create("Window");
    fade->_fadeImage->Owner().SetParent(window);
    isDone = false;
    fade->Show(0.5f, [&] { isDone = true; });
    window->SetActive(false);
    EXPECT_TRUE(isDone) << "a hidden fade ends at once";
    EXPECT_FLOAT_EQ(fade->_fadeImage->OwnColor().alpha, 0.5f);
}

TEST_F(ScreensTest, AnAccountNeedsAPassword) {
    SimulatedNetwork network(app.Time());
    auto client = World::Current().Create("Master server")->Add<MSClient>();
    auto object = World::Current().Create("Form");
    object->SetActive(false);
    auto form = object->Add<UIAuth>();
    auto input = [&](const char* name) { return World::Current().Create(name)->Add<InputField>(); };
    form->_rUsernameIF = input("Name");
    form->_rEmailIF = input("Email");
    form->_rPasswordIF = input("Password");
    form->_rContinueButton = World::Current().Create("Continue")->Add<Button>();
    form->_loadingContent = World::Current().Create("Please wait");
    object->SetActive(true);
    form->_rPasswordIF->SetText("short");
    form->_rContinueButton->OnSubmit();
    EXPECT_EQ(MSClient::State(), MSClient::NetworkState::Idle);
    form->_rPasswordIF->SetText("secret1");
    form->_rEmailIF->SetText("Anna@Mail.com");
    form->_rContinueButton->OnSubmit();
    EXPECT_EQ(*MSClient::localEmail, "anna@mail.com") << "the server refuses capital letters";
    EXPECT_EQ(MSClient::State(), MSClient::NetworkState::Pending);
    EXPECT_TRUE(form->_loadingContent->IsActive());
    client->Stop();
}

TEST_F(ScreensTest, AFormIsFilledInWithoutTheMouse) {
    World::Current().Create("Events")->Add<EventSystem>()->Owner().Add<StandardInput>();
    auto& window = MakeWindow<Veltrane::UI::StandardWindow>("Form");
    auto add = [&](const char* name) {
        auto field = World::Current().Create(name, &window.Owner())->Add<InputField>();
        field->SetTextComponent(World::Current().Create("Text", &field->Owner())->Add<Veltrane::UI::Label>());
        return field;
    };
    auto name = add("Name"), password = add("Password");
    auto form = window.Owner().Add<Form>();
    form->send = World::Current().Create("Send", &window.Owner())->Add<Button>();
    std::vector<std::string> sent;
    form->send->Clicked.Add([&] { sent.push_back(name->Text() + "/" + password->Text()); });
    auto write = [&](const char* text, Key then) {
        Input::Current().Type(text);
        app.Advance(60ms);
        Input::Current().Tap(then);
        app.Advance(60ms);
    };
    window.Show();
    app.Advance(1s);
    write("anna", Key::Tab);
    write("secret", Key::Enter);
    write("", Key::Tab);  // back to the first field, whose text is then selected
    write("ben", Key::Enter);
    EXPECT_THAT(sent, testing::ElementsAre("anna/secret", "ben/secret"));

    auto overlay = World::Current().CreateInactive("Testers' overlay");
    overlay->Add<EventSystem>()->takesOver = true;
    overlay->Add<StandardInput>();
    overlay->SetActive(true);
    write("", Key::Enter);
    EXPECT_EQ(sent.size(), 2u);

    window.Hide();
    app.Advance(1s);
    window.Show();  // beneath the overlay, which keeps the keys
    app.Advance(1s);
    write("carl", Key::Tab);
    EXPECT_EQ(name->Text(), "ben");
    overlay->Destroy();
    app.Advance(60ms);
    write("dora", Key::Tab);
    EXPECT_EQ(name->Text(), "dora");
}

TEST_F(ScreensTest, TheMasterServersLinkTellsItsPace) {
    SimulatedNetwork network(app.Time());
    network.delay = 50;
    Links server;
    std::string got;
    ASSERT_TRUE(server.Listen(25500, 1));
    server.Received.Add([&](Link&, std::span<const std::byte> bytes, Delivery) {
        got.assign(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    });
    std::vector<int> paces;
    Link* link = nullptr;
    MSClient::OnPeerConnectedAction.Add([&](Link& opened) { link = &opened; });
    MSClient::OnNetworkLatencyUpdateAction.Add([&](Link&, int pace) { paces.push_back(pace); });
    auto client = World::Current().Create("Master server")->Add<MSClient>();
    client->Connect();
    for (int i = 0; i < 100; ++i) {
        app.Advance(20ms);
        server.Poll();
    }
    ASSERT_TRUE(link);
    ASSERT_FALSE(paces.empty());
    EXPECT_NEAR(paces.back(), 60, 30);
    EXPECT_EQ(MSClient::Ping(), paces.back());

    struct Greeting {
        void Serialize(PacketWriter& message) const { message.Put(uint8_t('!')); }
    };
    MSClient::SendPacketSerializable(*link, Greeting());
    for (int i = 0; i < 10; ++i) {
        app.Advance(20ms);
        server.Poll();
    }
    EXPECT_EQ(got, "2!") << "50, then its own form";
    client->Stop();
}

/// "nowhere" isn't a valid address, so the failure is reported before Connect() returns.
TEST_F(ScreensTest, WhoeverHearsOfAFailureMayConnectAgain) {
    SimulatedNetwork network(app.Time());
    auto client = World::Current().Create("Master server")->Add<MSClient>();
    for (auto [signal, stopsFirst] : {std::pair(&MSClient::OnConnectionFailed, false),
                                      {&MSClient::OnStateChanged, false},
                                      {&MSClient::OnConnectionFailed, true},
                                      {&MSClient::OnStateChanged, true}}) {
        int failures = 0;
        Links server;
        ScopedConnection retry = signal->Add([&] {
            if (signal == &MSClient::OnStateChanged && MSClient::State() != MSClient::NetworkState::Idle)
                return;
            if (++failures == 3) {
                ASSERT_TRUE(server.Listen(25500, 1));
                client->_address = "127.0.0.1";
            }
            if (stopsFirst) client->Stop();
            client->Connect();
        });
        client->_address = "nowhere";
        client->Connect();
        for (int i = 0; i < 100; ++i) {
            app.Advance(20ms);
            server.Poll();
        }
        EXPECT_EQ(failures, 3);
        EXPECT_TRUE(client->IsRunning());

        server.Close();  // the link ends while a handler of the network runs
        client->_address = "127.0.0.1:1";
        app.Advance(1s);
        EXPECT_GT(failures, 3);
        retry.Disconnect();
        client->Stop();
    }
}

TEST_F(ScreensTest, AHandlerOfTheNetworkMayStopAndConnectAgain) {
    SimulatedNetwork network(app.Time());
    Links server;
    ASSERT_TRUE(server.Listen(25500, 1));
    auto client = World::Current().Create("Master server")->Add<MSClient>();
    int connections = 0, failures = 0;
    ScopedConnection failed = MSClient::OnConnectionFailed.Add([&] { ++failures; });
    ScopedConnection connected = MSClient::OnPeerConnectedAction.Add([&](Link&) {
        if (++connections > 1) return;
        client->Stop();
        client->Connect();
    });
    client->Connect();
    for (int i = 0; i < 100; ++i) {
        app.Advance(20ms);
        server.Poll();
    }
    EXPECT_EQ(connections, 2);
    EXPECT_EQ(failures, 0);
    EXPECT_TRUE(client->IsRunning());
    client->Stop();
}

// Smaller parts of the screens

TEST_F(ScreensTest, DialogsGrowWithTheirMessage) {
    Font::SetDefault(Font::MakeTestFont());
    auto dialog = World::Current().Create("Dialog");
    auto& place = Rectangle::Of(*dialog);
    auto popup = dialog->Add<UIPopup>();
    popup->_messageText = World::Current().Create("Message", dialog)->Add<TextBox>();
    popup->_messageText->Place().SetSize({200, 40});
    popup->_bSizeDelta = {300, 100};
    popup->Show("one");
    auto height = place.Size().y;
    EXPECT_GT(height, 100);
    popup->Show("one\ntwo\nthree");
    EXPECT_GT(place.Size().y, height);
    EXPECT_EQ(UIPopup::instance->Get(), popup);
    UIPopup::Tell("no window");
    EXPECT_EQ(popup->_messageText->Text(), "no window");

    auto question = World::Current().Create("Question")->Add<UIConfirmation>();
    EXPECT_EQ(UIConfirmation::Instance->Get(), question);
    log.Clear();
    World::Current().Create("Another")->Add<UIConfirmation>();
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    EXPECT_EQ(UIConfirmation::Instance->Get(), question);
    Font::SetDefault(nullptr);
}

TEST_F(ScreensTest, NewsGoByThemselves) {
    WeakRef<UIMessage> news = World::Current().Create("News")->Add<UIMessage>();
    news->messageText = World::Current().Create("Text", &news->Owner())->Add<TextBox>();
    news->ShowMessage("Ann is here");
    WeakRef<KillMessage> feed = World::Current().Create("Feed")->Add<KillMessage>();
    feed->killMessageText = World::Current().Create("Text", &feed->Owner())->Add<TextBox>();
    feed->ShowKillMessage("Ann", "Ben", AttackType::Gun);
    EXPECT_EQ(news->messageText->Text(), "Ann is here");
    EXPECT_EQ(feed->killMessageText->Text(),
              "<color=red>Ann</color> has killed <color=grey>Ben</color><color=cyan>[Gun]</color>");
    app.Advance(3900ms);
    EXPECT_TRUE(news);
    app.Advance(200ms);
    EXPECT_FALSE(news);
    app.Advance(6800ms);
    EXPECT_TRUE(feed);
    app.Advance(200ms);
    EXPECT_FALSE(feed);
}

TEST_F(ScreensTest, WhatGoesByItselfAlsoDoesSoInAHiddenWindow) {
    auto window = World::Current().Create("Window");
    WeakRef<UIMessage> news = World::Current().Create("News", window)->Add<UIMessage>();
    WeakRef<KillMessage> feed = World::Current().Create("Feed", window)->Add<KillMessage>();
    WeakRef<LoadingScreen> loading = World::Current().Create("Loading", window)->Add<LoadingScreen>();
    app.Advance(100ms);
    news->ShowMessage("Nothing won");
    feed->ShowKillMessage("Ann", "Ben", AttackType::Gun);
    window->SetActive(false);
    app.Advance(12s);
    EXPECT_FALSE(news || feed || loading);
}

TEST_F(ScreensTest, TheLoadingScreenTellsItsTextsAndGoes) {
    WeakRef<LoadingScreen> screen = World::Current().Create("Loading")->Add<LoadingScreen>();
    auto text = World::Current().Create("Text", &screen->Owner())->Add<TextBox>();
    screen->loadingText = text;
    screen->loadingTexts = {"one", "two", "three", "four"};
    for (auto [passed, shown] : {std::pair(1900ms, ""), {4200ms, "three"}, {2000ms, "four"}}) {
        app.Advance(passed);
        EXPECT_EQ(text->Text(), shown);
    }
    app.Advance(200ms);
    EXPECT_FALSE(screen);
}

TEST_F(ScreensTest, TheChatOpensByAKeyThatOneMayAlsoWrite) {
    Resources::Current().Provide("TemplateSettings", R"({ "useMobileInput": true })");
    auto chat = World::Current().Create("Chat")->Add<ChatSystem>();
    auto& events = *World::Current().Create("Events")->Add<EventSystem>();
    events.Owner().Add<StandardInput>();
    chat->chatMessage = World::Current().Create("Field")->Add<InputField>();
    chat->chatMessage->SetTextComponent(
        World::Current().Create("Text", &chat->chatMessage->Owner())->Add<Veltrane::UI::Label>());
    auto strike = [&](Key key) {
        Input::Current().Tap(key);
        app.Advance(60ms);
    };
    strike(Key::T);
    EXPECT_TRUE(chat->isChatOpen);
    EXPECT_TRUE(chat->chatMessage->IsFocused());
    EXPECT_EQ(chat->templateSettings->name(), "TemplateSettings");
    EXPECT_TRUE(chat->templateSettings->useMobileInput);
    strike(Key::T);
    EXPECT_TRUE(chat->isChatOpen);
    chat->chatMessage->SetText("hello");
    strike(Key::Enter);
    strike(Key::T);
    EXPECT_FALSE(chat->isChatOpen);
    strike(Key::Enter);
    EXPECT_EQ(chat->chatMessage->Text(), "");
}

TEST_F(ScreensTest, MarksTellThePlayerFromOthers) {
    for (auto isPlayer : {true, false}) {
        auto mark = World::Current().Create("Mark")->Add<PlayerMiniMapCircle>();
        mark->PlayerCicle = World::Current().Create("Circle", &mark->Owner())->Add<Image>();
        mark->MiniMap = World::Current().Create("Map", &mark->Owner());
        mark->PlayerCircleColor = {0, 1, 0, 1}, mark->EnemyCircleColor = {1, 0, 0, 1};
        mark->isPlayer = isPlayer;
        app.Advance(40ms);
        EXPECT_EQ(mark->MiniMap->IsActive(), isPlayer);
        EXPECT_EQ(mark->PlayerCicle->OwnColor(), isPlayer ? mark->PlayerCircleColor : mark->EnemyCircleColor);
        EXPECT_FALSE(mark->IsEnabled());
    }
}

TEST_F(ScreensTest, SignsFaceTheCamera) {
    auto camera = World::Current().Create("MainCamera");
    camera->SetLocalEuler({10, 90, 0});
    auto sign = World::Current().Create("Sign")->Add<UIElementFaceCamera>();
    sign->uiElement = &sign->Owner();
    app.Advance(60ms);
    Vector3 forward{0, 0, 1};
    EXPECT_NEAR(Dot(sign->Owner().Rotation() * forward, camera->Rotation() * forward), 1, 1e-4);
}

TEST_F(ScreensTest, WindowsFollowTheFingerAndComeToTheFront) {
    auto canvas = World::Current().Create("Canvas")->Add<Canvas>();
    auto object = World::Current().Create("Window", &canvas->Owner());
    World::Current().Create("Other", &canvas->Owner());
    Rectangle::Of(*object);
    auto window = object->Add<UIDraggableWindow>();
    window->_canvas = canvas;
    PointerEvent event;
    window->OnPress(event);
    EXPECT_EQ(object->PlaceAmongSiblings(), 1);
    event.moved = {30, -10};
    window->OnDrag(event);
    EXPECT_EQ(Rectangle::Of(*object).AnchoredPosition(), event.moved * (1 / canvas->PixelsPerUnit()));
}

TEST_F(ScreensTest, ChangesOverTimeEndWhereTheyShould) {
    auto object = World::Current().Create("Thing");
    auto& place = Rectangle::Of(*object);
    auto image = object->Add<Image>();
    for (auto isSlow : {true, false}) {
        UIStuff::useTween = isSlow;
        auto pass = [&] { app.Advance(isSlow ? 1s : 0s); };
        UIStuff::ModifyColor(*image, {0, 0, 0, 1}, {1, 0.5f, 0, 1}, 0.5f);
        pass();
        EXPECT_EQ(image->OwnColor(), (Color{1, 0.5f, 0, 1}));
        UIStuff::ModifyLocalScale(*object, 0, 2, 0.5f);
        pass();
        EXPECT_EQ(object->LocalScale(), (Vector3{2, 2, 0}));
        UIStuff::ModifyAnchoredPosX(place, 0, 40, 0.5f);
        pass();
        EXPECT_EQ(place.AnchoredPosition().x, 40);
        UIStuff::ModifyLocalEulerAnglesZ(*object, 0, 90, 0.5f);
        pass();
        EXPECT_NEAR(object->LocalEuler().z, 270, 0.01f);
    }
}

}  // namespace
}  // namespace Game
