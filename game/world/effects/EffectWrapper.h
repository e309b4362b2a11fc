#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "sdk/effects/Effect.h"

namespace Game {

/// Hides its object with an effect, and shows it again with the same effect played backward.
class EffectWrapper : public Component {
public:
    static void Describe(TypeBuilder<EffectWrapper>& type);

    float playDelay = -1;  ///< seconds after enabling until the effect plays by itself; negative: never
    bool loop = false;     ///< repeats the effect that plays by itself
    float interval = 0;    ///< seconds from one repetition to the next
    Ref<Veltrane::Effects::Effect> effect;  ///< if empty, the Effect on the same object is used
    bool state = false;                     ///< whether the object is shown

    void SetState(bool state);

    void OnEnable() override;

private:
    static Routine PlayByItself(EffectWrapper& wrapper);
    bool FindEffect();

    ScopedConnection gone;  ///< deactivates the object when the effect has hidden it
};

}  // namespace Game
