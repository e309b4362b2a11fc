#pragma once

#include "platform/sounds/SoundSource.h"
#include "sdk/util/ObjectPools.h"

// Pools of the platform's sound sources, because creating a source takes time. Both pools grow as needed and
// keep their sources when another scene is loaded. Release all sources before Clear(), and don't use the pool
// after it.

namespace Veltrane::Audio {

/// For sounds without a position. All sources are components of the same scene object.
class AudioSourceObjectPool : public ComponentObjectPool<platform::SoundSource> {
public:
    AudioSourceObjectPool() { RootObject()->KeepThroughLoads(); }
    void Clear() override;
};

/// For sounds that follow a scene object. The elements are carriers: objects with one source each. The user
/// makes the carrier a child of the object that the sound follows.
class Audio3DObjectPool : public ObjectPool<Ref<SceneObject>> {
public:
    Audio3DObjectPool();
    /// Makes the carrier a child of the pool's own object again, for the next use. If the carrier was
    /// destroyed together with the object that it followed, only removes it from the pool.
    void Release(const Ref<SceneObject>& element) override;
    void Clear() override;

protected:
    Ref<SceneObject> CreateElement() override;
    void DestroyElement(const Ref<SceneObject>& element) override;

private:
    Ref<SceneObject> root;
};

}  // namespace Veltrane::Audio
