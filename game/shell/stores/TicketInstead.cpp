#include "game/shell/stores/TicketInstead.h"

#include "game/shell/values/ResourcesHUD.h"
#include "platform/core/TypeSource.h"

namespace Game {

void TicketInstead::Describe(TypeBuilder<TicketInstead>& type) { type.Field<&TicketInstead::ticket>(); }

void TicketInstead::OnCreate() {
    changes = ResourcesHUD::OnResourcesChanged.Add(this, &TicketInstead::UpdateView);
}

void TicketInstead::UpdateView() {
    if (auto image = Find<Image>()) image->SetStandIn(ResourcesHUD::TicketsAmount > 0 ? ticket : nullptr);
}

void RegisterTicketInstead(TypeRegistry& types) { AddComponent<TicketInstead>(types, "Game.TicketInstead"); }

}  // namespace Game
