#include "game/multiplayer/UIMessage.h"

#include <algorithm>

#include "game/base/Show.h"
#include "platform/animation/Animator.h"
#include "platform/core/TypeSource.h"
#include "sdk/localization/RichText.h"

namespace Game {

using Veltrane::Localization::RichText;

namespace {

void Play(const Component& news, std::string_view state) {
    if (auto animator = news.Find<Animator>()) animator->Play(state);
}

Routine GoAfter(Component& news, float seconds, std::string state) {
    constexpr float WayOut = 1;
    co_yield Seconds(seconds);
    Play(news, state);
    news.Owner().DestroyAfter(WayOut);
}

std::string NameOf(AttackType attack) {
    for (auto& row : TypeOf<AttackType>().Rows()) {
        if (row.value == static_cast<int64_t>(attack)) return row.name;
    }
    return {};
}

}  // namespace

void UIMessage::Describe(TypeBuilder<UIMessage>& type) { type.Field<&UIMessage::messageText>(); }

void UIMessage::ShowMessage(const std::string& text) {
    ShowText(messageText, text);
    Play(*this, "UIMessageIn");
    StartRoutine(GoAfter(*this, 3, "UIMessageOut"));
}

void KillMessage::Describe(TypeBuilder<KillMessage>& type) { type.Field<&KillMessage::killMessageText>(); }

void KillMessage::ShowKillMessage(const std::string& killer, const std::string& victim, AttackType attack) {
    ShowText(killMessageText, "<color=red>" + RichText::WithoutTags(killer) +
                                  "</color> has killed <color=grey>" + RichText::WithoutTags(victim) +
                                  "</color><color=cyan>[" + NameOf(attack) + "]</color>");
    Play(*this, "KillMessageIn");
    StartRoutine(GoAfter(*this, 10, "KillMessageOut"));
}

void RegisterUIMessage(TypeRegistry& types) {
    AddComponent<UIMessage>(types, "Game.UIMessage");
    AddComponent<KillMessage>(types, "Game.KillMessage");
}

}  // namespace Game
