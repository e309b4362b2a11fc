#pragma once

#include "platform/core/Signal.h"
#include "platform/scene/Component.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// Add this component to a scene object to be notified when the object is enabled, disabled or destroyed.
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
