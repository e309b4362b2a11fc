#pragma once

#include <memory>

#include "game/base/Static.h"
#include "game/shell/stores/PriceSign.h"
#include "platform/canvas/Image.h"

namespace Game {

/// For the picture on a button that says "for a video". Shows a ticket instead while the player has one,
/// because the button then costs a ticket and no video.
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
