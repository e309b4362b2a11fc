#include "platform/sounds/SoundSource.h"

#include "platform/core/Clock.h"
#include "platform/core/RangeAttribute.h"
#include "platform/render/Camera.h"
#include "platform/render/Scenery.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/World.h"

namespace platform {
namespace {

/// Of what has moved within a frame. While time stands still nothing has a speed.
Vector3 SpeedOf(const Vector3& way, float seconds) { return seconds > 0 ? way * (1 / seconds) : Vector3(); }

}  // namespace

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
    if (!IsPlaying()) position = Owner().Position();  // it moved silently
    Sound::Play();
}

void SoundSource::Follow(float seconds) {
    auto now = Owner().Position();
    speed = SpeedOf(now - position, seconds);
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
    listener.speed = SpeedOf(now - listener.position, World().Time().Delta());
    listener.position = now;
    auto camera = Scenery::Current().CurrentCamera();
    listener.rotation = (camera ? camera->Owner() : Owner()).Rotation();
}

void RegisterSoundSource(TypeRegistry& types) {
    AddComponent<SoundSource>(types, "Platform.SoundSource");
    AddComponent<Ears>(types, "Platform.Ears");
}

}  // namespace platform
