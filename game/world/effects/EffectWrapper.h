#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "sdk/effects/Effect.h"

namespace Game {

/// Lets something come and go with an effect: forward it goes, backward it comes.
class EffectWrapper : public Component {
public:
    static void Describe(TypeBuilder<EffectWrapper>& type);

    float playDelay = -1;  ///< seconds until it plays by itself; below 0 it doesn't
    bool loop = false;     ///< plays again and again
    float interval = 0;    ///< seconds between two of these plays
    Ref<Veltrane::Effects::Effect> effect;
    bool state = false;  ///< shown

    void SetState(bool state);

    void OnEnable() override;

private:
    static Routine PlayByItself(EffectWrapper& wrapper);
    bool FindEffect();

    ScopedConnection gone;
};

}  // namespace Game
