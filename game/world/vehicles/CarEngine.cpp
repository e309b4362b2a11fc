#include "game/world/vehicles/CarEngine.h"

#include <algorithm>
#include <cmath>

#include "game/base/Smoothing.h"
#include "game/world/vehicles/CarController.h"
#include "platform/core/Clock.h"
#include "platform/core/Random.h"
#include "platform/sounds/SoundSource.h"

namespace Game {

namespace {

/// A curve from 0 to 1 that rises quickly at first, then ever more slowly.
float EaseOut(float share) { return 1 - (1 - share) * (1 - share); }

}  // namespace

// Gears and revs

void CarEngine::Run(float currentSpeed, float m_RevRangeBoundary) {
    constexpr float TopSpeed = 150;
    auto speed = std::abs(currentSpeed / TopSpeed), share = Share(5 * Clock::Current().SmoothDelta());
    auto low = static_cast<float>(m_GearNum) / NoOfGears;
    auto high = static_cast<float>(m_GearNum + 1) / NoOfGears;
    m_GearFactor = Mix(m_GearFactor, Share((speed - low) / (high - low)), share);
    auto lowest = m_RevRangeBoundary * EaseOut(low);
    auto highest = low + m_RevRangeBoundary * (1 - low);
    Revs = Mix(Revs, Mix(lowest, highest, m_GearFactor), share);

    if (m_GearNum > 0 && speed < low) {
        --m_GearNum;
    } else if (m_GearNum < NoOfGears - 1 && speed > high) {
        ++m_GearNum;
    }
}

// Sound

void CarEngine::StartSound(const CarController& car, SceneObject& place) {
    if (StartedSound) return;
    HighAccel = SetUpEngineAudioSource(place, car.highAccelClip);
    if (car.engineSoundStyle == EngineAudioOptions::FourChannel) {
        LowAccel = SetUpEngineAudioSource(place, car.lowAccelClip);
        LowDecel = SetUpEngineAudioSource(place, car.lowDecelClip);
        HighDecel = SetUpEngineAudioSource(place, car.highDecelClip);
    }
    StartedSound = true;
}

SoundSource* CarEngine::SetUpEngineAudioSource(SceneObject& place, const std::shared_ptr<Clip>& clip) {
    auto source = place.Add<SoundSource>();
    source->SetEnabled(false);
    source->clip = clip;
    source->spatial = 1;
    source->volume = 0;
    source->loops = source->playsAtOnce = true;
    if (clip) source->SetTime(Random::Current().Range(0.0f, clip->Length()));
    source->nearDistance = 5;
    // Metres; the volume falls up to this distance and stays the same beyond it. At 10 m it is still so high
    // that engines would be heard all over the city.
    source->farDistance = 100;
    source->doppler = 0;
    return source;
}

void CarEngine::StopSound(CarController& car) {
    for (auto source : car.Owner().FindAll<SoundSource>()) source->Destroy();
    LowAccel = LowDecel = HighAccel = HighDecel = nullptr;
    StartedSound = false;
}

void CarEngine::EnableSounds(bool value) {
    for (auto source : {LowAccel.Get(), LowDecel.Get(), HighAccel.Get(), HighDecel.Get()}) {
        if (source) source->SetEnabled(value);
    }
}

bool CarEngine::IsHeard() const { return HighAccel && HighAccel->IsEnabled(); }

void CarEngine::UpdateSound(const CarController& car, float loudness) {
    if (!IsHeard()) return;
    auto pitch = std::min(car.lowPitchMax, Mix(car.lowPitchMin, car.lowPitchMax, Revs)) * car.pitchMultiplier;
    auto tune = [&](const WeakRef<SoundSource>& source, float sourcePitch, float volume) {
        if (!source) return;
        source->pitch = sourcePitch;
        source->volume = volume * loudness;
        source->doppler = car.useDoppler ? car.dopplerLevel : 0;
    };
    if (car.engineSoundStyle == EngineAudioOptions::Simple) {
        tune(HighAccel, pitch * car.highPitchMultiplier, 1);
        return;
    }
    auto throttle = std::min(std::abs(car.verticalInput), 1.0f), high = Share((Revs - 0.2f) / 0.6f);
    auto accelerating = EaseOut(throttle), rolling = EaseOut(1 - throttle);
    auto loudHigh = EaseOut(high), loudLow = EaseOut(1 - high);
    tune(LowAccel, pitch, loudLow * accelerating);
    tune(LowDecel, pitch, loudLow * rolling);
    tune(HighAccel, pitch * car.highPitchMultiplier, loudHigh * accelerating);
    tune(HighDecel, pitch * car.highPitchMultiplier, loudHigh * rolling);
}

}  // namespace Game
