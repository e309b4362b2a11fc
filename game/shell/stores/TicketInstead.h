#pragma once

#include <memory>

#include "game/base/Static.h"
#include "game/shell/stores/PriceSign.h"
#include "platform/canvas/Image.h"

namespace Game {

/// On the picture that says "for a video": shows a ticket while the player has one, for it would be spent.
class TicketInstead : public PriceSign {
public:
    static void Describe(TypeBuilder<TicketInstead>& type);

    std::shared_ptr<Picture> ticket;

    void OnCreate() override;
    void OnEnable() override { UpdateView(); }

private:
    void UpdateView();
};

}  // namespace Game
