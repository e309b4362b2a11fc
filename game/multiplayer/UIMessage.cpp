#include "game/multiplayer/UIMessage.h"

#include "game/base/Show.h"
#include "platform/animation/Animator.h"
#include "platform/core/TypeSource.h"

namespace Game {

namespace {

void Play(const Component& news, std::string_view state) {
    if (auto animator = news.Find<Animator>()) animator->Play(state);
}

Routine PlayAfter(Component& news, float seconds, std::string state) {
    co_yield Seconds(seconds);
    Play(news, state);
}

}  // namespace

void ShowForAWhile(Component& news, const std::string& name, float seconds) {
    constexpr float WayOut = 1;  // seconds that the "Out" state takes
    Play(news, name + "In");
    news.StartRoutine(PlayAfter(news, seconds, name + "Out"));
    news.Owner().DestroyAfter(seconds + WayOut);
}

void UIMessage::Describe(TypeBuilder<UIMessage>& type) {
    type.Field<&UIMessage::messageText>().Method("ShowMessage", &UIMessage::ShowMessage);
}

void UIMessage::ShowMessage(const std::string& text) {
    ShowText(messageText, text);
    ShowForAWhile(*this, "UIMessage", 3);
}

void RegisterUIMessage(TypeRegistry& types) { AddComponent<UIMessage>(types, "Game.UIMessage"); }

}  // namespace Game
