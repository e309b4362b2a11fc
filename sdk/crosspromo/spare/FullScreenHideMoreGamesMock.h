#pragma once

#include "platform/core/Signal.h"
#include "platform/scene/Component.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

/// On a page that stands in for that of all games: its first button closes it. It stays while scenes change.
class FullScreenHideMoreGamesMock : public Component {
public:
    static void Describe(TypeBuilder<FullScreenHideMoreGamesMock>&) {}

    Signal<> Clicked;

    void OnCreate() override;

private:
    void Close();
};

}  // namespace Veltrane::CrossPromo
