#include "game/multiplayer/spare/KillMessage.h"

#include "game/base/Show.h"
#include "game/multiplayer/UIMessage.h"
#include "platform/core/TypeSource.h"
#include "sdk/localization/RichText.h"

namespace Game {

using Veltrane::Localization::RichText;

static std::string NameOf(AttackType attack) {
    for (auto& row : TypeOf<AttackType>().Rows()) {
        if (row.value == static_cast<int64_t>(attack)) return row.name;
    }
    return {};
}

void KillMessage::Describe(TypeBuilder<KillMessage>& type) {
    type.Field<&KillMessage::killMessageText>().Method("ShowKillMessage", &KillMessage::ShowKillMessage);
}

void KillMessage::ShowKillMessage(const std::string& killer, const std::string& victim, AttackType attack) {
    ShowText(killMessageText, "<color=red>" + RichText::WithoutTags(killer) +
                                  "</color> has killed <color=grey>" + RichText::WithoutTags(victim) +
                                  "</color><color=cyan>[" + NameOf(attack) + "]</color>");
    ShowForAWhile(*this, "KillMessage", 10);
}

void RegisterKillMessage(TypeRegistry& types) { AddComponent<KillMessage>(types, "Game.KillMessage"); }

}  // namespace Game
