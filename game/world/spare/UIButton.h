#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/AuthoredCalls.h"
#include "sdk/controls/Button.h"

namespace Game {

/// A button whose click runs OnClickedEvent, the calls that are set in the scene, before it raises Click.
class UIButton : public Veltrane::UI::Button {
public:
    static void Describe(TypeBuilder<UIButton>& type);

    AuthoredCalls OnClickedEvent;

protected:
    void OnClick() override;
};

}  // namespace Game
