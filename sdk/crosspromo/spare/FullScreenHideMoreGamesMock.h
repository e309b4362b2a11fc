#pragma once

#include "platform/core/Signal.h"
#include "platform/scene/Component.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

/// Component of a placeholder for the "more games" page. The first button on or below its object closes the
/// page. The page survives changes of the scene.
class FullScreenHideMoreGamesMock : public Component {
public:
    static void Describe(TypeBuilder<FullScreenHideMoreGamesMock>&) {}

    Signal<> Clicked;

    void OnCreate() override;

private:
    void Close();
};

}  // namespace Veltrane::CrossPromo
