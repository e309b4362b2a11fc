/*
 * Creates the sound sources that the pools lend out, takes them back and destroys them. Clear()
 * first empties the pool and then destroys the root object that held the sources.
 */
#include "sdk/audio/SourcePools.h"

namespace Veltrane::Audio {

void AudioSourceObjectPool::Clear() {
    ComponentObjectPool::Clear();
    if (RootObject()) RootObject()->Destroy();
}

Audio3DObjectPool::Audio3DObjectPool()
    : ObjectPool(nullptr, nullptr), root(World::Current().Create("Veltrane.Audio.Audio3DObjectPoolRoot")) {
    root->KeepThroughLoads();
}

Ref<SceneObject> Audio3DObjectPool::CreateElement() {
    Ref<SceneObject> carrier = World::Current().Create("AudioSource3D", root);
    carrier->Add<platform::SoundSource>();
    return carrier;
}

void Audio3DObjectPool::DestroyElement(const Ref<SceneObject>& element) {
    if (element) element->Destroy();
}

void Audio3DObjectPool::Release(const Ref<SceneObject>& element) {
    if (element && root) {
        // A carrier left under the followed object would be destroyed together with it. The
        // position is reset after the change of parent because it is relative to the parent.
        element->SetParent(root);
        element->SetLocalPosition({});
    }
    ObjectPool::Release(element);
}

void Audio3DObjectPool::Clear() {
    ObjectPool::Clear();
    if (root) root->Destroy();
}

}  // namespace Veltrane::Audio
