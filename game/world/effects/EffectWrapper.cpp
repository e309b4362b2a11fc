#include "game/world/effects/EffectWrapper.h"

namespace Game {

void EffectWrapper::Describe(TypeBuilder<EffectWrapper>& type) {
    type.Field<&EffectWrapper::playDelay>()
        .Field<&EffectWrapper::loop>()
        .Field<&EffectWrapper::interval>()
        .Field<&EffectWrapper::effect>()
        .Field<&EffectWrapper::state>()
        .Method("SetState", &EffectWrapper::SetState);
}

bool EffectWrapper::FindEffect() {
    if (!effect) effect = Find<Veltrane::Effects::Effect>();
    return static_cast<bool>(effect);
}

void EffectWrapper::OnEnable() {
    if (FindEffect() && playDelay >= 0) StartRoutine(PlayByItself(*this));
}

Routine EffectWrapper::PlayByItself(EffectWrapper& wrapper) {
    co_yield Seconds(wrapper.playDelay);
    while (wrapper.effect) {
        wrapper.effect->Play();
        if (!wrapper.loop) co_return;
        co_yield Seconds(wrapper.interval);
    }
}

void EffectWrapper::SetState(bool newState) {
    if (newState == state || !FindEffect()) return;
    state = newState;
    effect->Stop();
    effect->ResetEffect();
    gone.Disconnect();
    if (state) {
        effect->Owner().SetActive(true);
        effect->PlayReverse();
    } else {
        gone = effect->PlayFinished.Add([this] { Owner().SetActive(false); });
        effect->Play();
    }
}

void RegisterEffectWrapper(TypeRegistry& types) { AddComponent<EffectWrapper>(types, "Game.EffectWrapper"); }

}  // namespace Game
