#pragma once

#include "platform/canvas/EventSystem.h"
#include "sdk/config/ConfigNode.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/ServiceSlot.h"

namespace Veltrane::Input {

class InputConfig : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "inputConfig";
    static void Describe(TypeBuilder<InputConfig>& type);
    std::string_view Key() const override { return ConfigKey; }

    bool createEventSystem = true;  ///< false if the game creates its own event system
};

/// Creates the event system, which sends touches and keys to the canvases.
class IInputService : public virtual ICoreService {
public:
    static void Describe(TypeBuilder<IInputService>& type);
    virtual platform::EventSystem* EventSystem() const = 0;  ///< null if the game creates its own
};

class InputService : public CoreService, public virtual IInputService {
public:
    static void Describe(TypeBuilder<InputService>& type);
    platform::EventSystem* EventSystem() const override { return eventSystem; }

protected:
    void Initialize() override;
    void Deinitialize() override;

private:
    Ref<platform::EventSystem> eventSystem;
};

}  // namespace Veltrane::Input

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::Input::IInputService> Input;
}
