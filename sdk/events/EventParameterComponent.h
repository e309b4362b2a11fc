#pragma once

#include "platform/scene/Component.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Events {

/// Carries the argument of an action. The action calls the method that takes a Ref to the component's own
/// class.
class EventParameterComponent : public Component {
public:
    static void Describe(TypeBuilder<EventParameterComponent>& type);

    Ref<Object> eventHost;  ///< for the editor
};

}  // namespace Veltrane::Events
