#pragma once

#include "platform/core/Signal.h"
#include "platform/scene/Component.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// Tells others what becomes of its object.
class BehaviourWatcher : public Component {
public:
    Signal<> Destroyed;
    Signal<> Enabled;
    Signal<> Disabled;

    void OnEnable() override { Enabled.Raise(); }
    void OnDisable() override { Disabled.Raise(); }
    void OnDestroy() override { Destroyed.Raise(); }
};

}  // namespace Veltrane
