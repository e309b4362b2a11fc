#pragma once

#include "platform/render/Particles.h"
#include "sdk/effects/PlayOnceEffector.h"

namespace Veltrane::Effects {

class PlayParticleEffector : public EffectorWith<PlayOnceEffector, Internal::PlayParticleEffectorData> {
protected:
    bool Play() override;
    void Stop() override;

private:
    Ref<Particles> particles;  ///< the particle system that Play() started last
};

}  // namespace Veltrane::Effects
