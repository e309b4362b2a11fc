#include "game/shell/stores/TicketInstead.h"

#include "game/money/Balances.h"
#include "platform/core/TypeSource.h"

namespace Game {

void TicketInstead::Describe(TypeBuilder<TicketInstead>& type) { type.Field<&TicketInstead::ticket>(); }

void TicketInstead::OnCreate() { Balances::OnResourcesChanged.Add(this, &TicketInstead::UpdateView); }

void TicketInstead::UpdateView() {
    if (auto image = Find<Image>()) image->SetStandIn(Balances::TicketsAmount > 0 ? ticket : nullptr);
}

void RegisterTicketInstead(TypeRegistry& types) {
    AddComponent<TicketInstead, PriceSign>(types, "Game.TicketInstead");
}

}  // namespace Game
