#pragma once

#include "platform/sounds/SoundSource.h"
#include "sdk/util/ObjectPools.h"

// The platform's sources, used again: making them while something plays would take time. Both pools grow as
// needed and stay through scene loads. Clearing ends what they made, in use or not.

namespace Veltrane::Audio {

/// For sounds without a place: components of one object.
class AudioSourceObjectPool : public ComponentObjectPool<platform::SoundSource> {
public:
    AudioSourceObjectPool() { RootObject()->KeepThroughLoads(); }
    void Clear() override;
};

/// For sounds that follow an object: each on a carrier of its own, which is moved below that object.
class Audio3DObjectPool : public ObjectPool<Ref<SceneObject>> {
public:
    Audio3DObjectPool();
    /// Takes it back from where it was, also when it was destroyed there.
    void Release(const Ref<SceneObject>& element) override;
    void Clear() override;

protected:
    Ref<SceneObject> CreateElement() override;
    void DestroyElement(const Ref<SceneObject>& element) override;

private:
    Ref<SceneObject> root;
};

}  // namespace Veltrane::Audio
