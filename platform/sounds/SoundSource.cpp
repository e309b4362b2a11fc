#include "platform/sounds/SoundSource.h"

#include "platform/core/Clock.h"
#include "platform/core/RangeAttribute.h"
#include "platform/render/Camera.h"
#include "platform/render/Scenery.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/World.h"

namespace platform {

/// `way` is the movement in this frame. Returns the speed of this frame or of the last one, whichever is
/// slower. So a jump to another place, which is fast in a single frame only, has no effect. The speed is 0
/// while the clock is paused.
Vector3 SpeedOfWay::Next(const Vector3& way, float seconds) {
    auto now = seconds > 0 ? way * (1 / seconds) : Vector3();
    auto before = std::exchange(last, now);
    return now.Length() < before.Length() ? now : before;
}

void SoundSource::Describe(TypeBuilder<SoundSource>& type) {
    type.Field<&SoundSource::clip>()
        .Field<&SoundSource::playsAtOnce>()
        .Field<&SoundSource::volume>()
        .Field<&SoundSource::pitch>(RangeAttribute{0.1f, 3})
        .Field<&SoundSource::loops>()
        .Field<&SoundSource::spatial>()
        .Field<&SoundSource::nearDistance>()
        .Field<&SoundSource::farDistance>();
}

void SoundSource::OnEnable() {
    if (playsAtOnce) Play();
}

void SoundSource::Play() {
    if (!IsActive()) return;
    if (!IsPlaying()) position = Owner().Position();  // while silent, Follow() doesn't update it
    Sound::Play();
}

void SoundSource::Follow(float seconds) {
    auto now = Owner().Position();
    speed = speedOfWay.Next(now - position, seconds);
    position = now;
}

void Ears::OnEnable() {
    auto& listener = Audio::Current().listener;
    listener.position = Owner().Position();
    listener.speed = {};
}

void Ears::OnLateFrame() {
    auto& listener = Audio::Current().listener;
    auto now = Owner().Position();
    listener.speed = speedOfWay.Next(now - listener.position, World().Time().Delta());
    listener.position = now;
    auto camera = Scenery::Current().CurrentCamera();
    listener.rotation = (camera ? camera->Owner() : Owner()).Rotation();
}

void RegisterSoundSource(TypeRegistry& types) {
    AddComponent<SoundSource>(types, "Platform.SoundSource");
    AddComponent<Ears>(types, "Platform.Ears");
}

}  // namespace platform
