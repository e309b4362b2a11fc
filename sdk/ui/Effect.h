#pragma once

#include "platform/scene/Component.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Effects {

enum class ControlMode : int32_t { Independent = 0, Transition = 1, TransitionShow = 2, TransitionHide = 3 };
enum class EffectState : int32_t { Idle = 0, Forward = 1, Reverse = 2 };

/// What an effect group asks of an effect: progress 1 is the fully shown state, 0 the fully hidden one.
class Effect : public Component {
public:
    virtual ControlMode Mode() const = 0;
    virtual void Initialize() = 0;
    virtual void SetProgress(float progress) = 0;
};

}  // namespace Veltrane::Effects
