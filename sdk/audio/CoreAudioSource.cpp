/*
 * Plays the sounds of one key in turn through a platform SoundSource, which is either borrowed
 * from a pool or kept until destruction. Each sound resets the source to its own configured
 * settings, loads a clip and, once started, is polled by the Supervisor until it ends. What the
 * user hears is a product of the sound's own volume and the shared levels of its type, its tag and
 * the service. The pointer to the service doubles as a sign of life: it is null in a silent handle
 * and after destruction, and late callbacks check it before they touch pools or lists.
 */
#include "sdk/audio/CoreAudioSource.h"

#include <algorithm>

#include "platform/core/Clock.h"
#include "platform/core/Random.h"
#include "platform/scene/World.h"
#include "sdk/audio/AudioProperties.h"
#include "sdk/audio/AudioService.h"
#include "sdk/audio/Supervisor.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/log/Log.h"
#include "sdk/util/FileUtility.h"

// How a CoreAudioSource plays its sounds one after the other:
//
//     Create ─ TakeNextSound ─ LoadSound ─ OnAudioClipLoaded ─ Play … Begin ─ (the Supervisor) ─ OnSoundEnded
//                    ↑             └ no clip ┐                                                        │
//                    └───────────────────────┴────────────── there are more sounds ──────────────────┤
//                                                                                                     ↓
//                                                                                                  Finish

namespace Veltrane::Audio {

using Configuration::SequenceOfPlay;

namespace {

// Looked up anew at each use and may be null, so callers test the result before they start or stop
// a routine.
Host::IBehaviourHostService* GetHost() { return Core::GetService<Host::IBehaviourHostService>(); }

}  // namespace

std::shared_ptr<CoreAudioSource> CoreAudioSource::Create(AudioService* service, const Sounds& sounds,
                                                         Setup setup) {
    // A shared_ptr must own the object before TakeNextSound() runs, because that path calls
    // shared_from_this(). With a service, `sounds` must not be empty: InSequence() reads its front
    // and TakeNextSound() pops one.
    std::shared_ptr<CoreAudioSource> handle(new CoreAudioSource(std::move(setup)));
    if (!service) return handle;
    handle->audioService = service;
    auto sequence = handle->InSequence(sounds);
    handle->clipsToPlay.assign(sequence.begin(), sequence.end());
    handle->TakeNextSound(false);
    return handle;
}

// Picks which sounds will play and in what order. The first sound's setting decides for the whole
// group. A single sound returns early, so it neither draws a random number nor moves the saved
// index.
CoreAudioSource::Sounds CoreAudioSource::InSequence(const Sounds& sounds) const {
    if (sounds.size() == 1) return sounds;
    auto& random = Random::Current();
    auto count = int32_t(sounds.size());
    switch (sounds.front()->sequenceOfPlay) {
        case SequenceOfPlay::PlayOneRandomSound:
            return {sounds[size_t(random.Range(0, count))]};
        case SequenceOfPlay::PlayOneSound: {
            // The index is persistent and stored under the key, so successive sources of the same
            // key rotate through the group. With three sounds the stored value goes 0, 1, 2, 3; 3
            // is out of range, so index 0 plays and 1 is stored. The same check covers a group
            // that has become shorter.
            auto next = AudioProperties::GetPersistentIntProperty(setup.soundKey + "_PlayOneSound", 0);
            auto index = next->Value() >= 0 && next->Value() < count ? next->Value() : 0;
            next->SetValue(index + 1);
            return {sounds[size_t(index)]};
        }
        case SequenceOfPlay::PlayAllSoundsRandomlyOneByOne: {
            auto shuffled = sounds;
            // Shuffles from the back: with three sounds, slot 2 swaps with one of slots 0 to 2,
            // then slot 1 with slot 0 or 1. A slot may swap with itself.
            for (auto left = count; left > 1; --left) {
                std::swap(shuffled[size_t(left - 1)], shuffled[size_t(random.Range(0, left))]);
            }
            return shuffled;
        }
        default:
            return sounds;
    }
}

/// `isNext` is true after another sound has ended: then this sound starts as soon as it is loaded. The first
/// sound waits for Play().
void CoreAudioSource::TakeNextSound(bool isNext) {
    // Leaves the service's list first, because SetDefaultValuesForSound() adds the object again
    // for the new sound. Needs a service and a non-empty clipsToPlay.
    audioService->RemoveAudioSource(*this);
    soundData = clipsToPlay.front();
    clipsToPlay.pop_front();
    TakeSource();
    SetDefaultValuesForSound();
    LoadSound(isNext);
}

// Getting a SoundSource and giving it back

void CoreAudioSource::TakeSource() {
    // A managed sound gives back its source and takes another for every sound. Held() is used so
    // that a target destroyed in the meantime still leads to the 3D pool, the same kind of source
    // as before.
    if (setup.isManagedByAudioService) {
        ReturnSource();
        if (setup.targetObject.Held()) {
            carrierObject = audioService->Audio3DPool().Get();
            audioSource = carrierObject->Find<platform::SoundSource>();
        } else {
            audioSource = audioService->AudioSourcePool().Get();
        }
        return;
    }
    // An unmanaged sound keeps its object and source from one sound to the next, and creates them
    // just where they are missing. Clearing the clip matters: until the new one arrives, Clip() is
    // null and WhenLoaded() waits.
    if (setup.targetObject) carrierObject = setup.targetObject;
    if (!carrierObject) carrierObject = World::Current().Create(setup.soundKey);
    if (!audioSource) audioSource = carrierObject->Find<platform::SoundSource>();
    if (!audioSource) audioSource = carrierObject->Add<platform::SoundSource>();
    audioSource->Stop();
    audioSource->clip = nullptr;
}

void CoreAudioSource::ReturnSource() {
    if (audioSource) {
        audioSource->Stop();
        audioSource->clip = nullptr;
        audioSource->group = nullptr;
    }
    // Held() also returns objects that were destroyed, together with the object that they followed. Release
    // them, too, or else the pool would count them as in use.
    if (carrierObject.Held()) {
        // The 3D pool hands out whole objects with their SoundSource, so releasing the carrier
        // covers both. Nulling the two references afterwards makes a second call harmless.
        audioService->Audio3DPool().Release(carrierObject);
    } else if (audioSource.Held()) {
        audioService->AudioSourcePool().Release(audioSource);
    }
    carrierObject = nullptr;
    audioSource = nullptr;
}

void CoreAudioSource::SetDefaultValuesForSound() {
    auto& data = soundData->soundPlaybackData;
    // The type's factor and the tag's properties must be in place before SetVolume() at the end,
    // since UpdateVolume() dereferences them.
    typeMuteFadeVolume = AudioProperties::TypeFadeFactor(Type());
    tag = soundData->tag;
    ReadTag();
    isPaused = false;

    auto& source = *audioSource;
    // The source may still carry settings from an earlier sound, so they are overwritten here. For
    // the same reason, changes made through setters such as SetPitch() or SetMute() last until the
    // next sound of the sequence; a mixer group override lives in `setup` and survives.
    source.playsAtOnce = source.isMuted = source.placesStereo = source.ignoresPause = false;
    source.loops = data.loop;
    source.pitch = data.defaultPitch;
    source.priority = data.priority;
    source.pan = data.stereoPan;
    source.spatial = std::clamp(data.spatialBlend, 0.0f, 1.0f);
    source.SetTime(0);
    UpdateMixerGroup();
    if (source.spatial > 0) {
        source.doppler = data.dopplerLevel;
        source.spread = float(data.spread);
        source.falloff =
            data.roloffMode == Configuration::RolloffMode::Linear ? Falloff::Straight : Falloff::Halving;
        source.nearDistance = float(data.minDistance);
        source.farDistance = float(data.maxDistance);
    }
    // The pooled object follows the target as its child, at the target's own position. The target
    // is tested again because it may have been destroyed since the sound was requested.
    if (setup.isManagedByAudioService && carrierObject && setup.targetObject) {
        carrierObject->SetParent(setup.targetObject);
        carrierObject->SetLocalPosition({});
    }
    audioService->AddAudioSource(shared_from_this());
    SetVolume(data.defaultVolume);
}

void CoreAudioSource::SetTag(std::string value) {
    tag = std::move(value);
    ReadTag();
    UpdateVolume();
}

void CoreAudioSource::ReadTag() {
    // The three tag pointers are either all null or all set, which lets UpdateVolume() test
    // tagMuted alone.
    tagMuted = nullptr;
    tagVolume = tagMuteFadeVolume = nullptr;
    if (tag.empty()) return;
    tagMuted = AudioProperties::TagMute(tag);
    tagVolume = AudioProperties::TagVolume(tag);
    tagMuteFadeVolume = AudioProperties::TagFadeFactor(tag);
}

// Loading clips

void CoreAudioSource::LoadSound(bool isNext) {
    using Source = Configuration::SoundSource;
    auto& path = soundData->pathToAudioFile;
    std::shared_ptr<platform::Clip> clip;
    if (soundData->soundSource == Source::StreamingAssets) {
        // Without a host no routine can run, so control falls through with a null clip and the
        // sound is treated as missing.
        if (auto host = GetHost()) {
            host->StartRoutine(LoadFromStreamingAssets(shared_from_this(), isNext));
            return;
        }
    } else if (soundData->soundSource == Source::Resources) {
        clip = audioService->LoadResource(path);
    } else if (soundData->soundSource == Source::AssetBundle) {
        auto& loader = audioService->BundleSounds();
        clip = loader.Find(Key());
        if (loader.IsEmpty()) {
            Log::ErrorFormat(
                "You're trying to load a sound from the AssetBundle, but it appears that you forgot to load "
                "the Asset Bundle first. Requested asset: '{0}'.",
                path);
        } else if (!clip) {
            Log::WarningFormat(
                "You're trying to load a sound with a key: '{0}' from the AssetBundle, but it appears that "
                "there is no sound with a given key.",
                Key());
        }
    }
    OnAudioClipLoaded(std::move(clip), isNext);
}

Routine CoreAudioSource::LoadFromStreamingAssets(std::shared_ptr<CoreAudioSource> sound, bool isNext) {
    auto path = Utility::FileUtility::GetGlobalPathToFile(sound->soundData->pathToAudioFile,
                                                          Utility::TargetDirectory::StreamingAssets);
    // Reading and decoding run in the background on a copy of the path. The routine's shared_ptr
    // keeps the sound alive meanwhile.
    auto request = InBackground([path] { return platform::Clip::Decode(Files::ReadBytes(path)); });
    co_yield request;
    if (!sound->audioService) co_return;  // the sound was destroyed while the file was loading
    std::shared_ptr<platform::Clip> clip;
    try {
        // Rethrows an error from reading or decoding. The clip then stays null and is handled like
        // a missing file.
        clip = request.Result();
    } catch (const std::exception& error) {
        Log::Error(error.what());
    }
    sound->OnAudioClipLoaded(std::move(clip), isNext);
    // Runs the calls that WhenLoaded() has queued. If the clip was missing and the next sound is
    // still loading, Clip() is null and the calls keep waiting for that one.
    if (sound->Clip()) sound->ClipLoaded.Raise();
    sound->stopsAtOnce = false;
}

/// If the clip is missing, goes on with the next sound, or ends if there is none.
void CoreAudioSource::OnAudioClipLoaded(std::shared_ptr<platform::Clip> clip, bool isNext) {
    if (clip && audioSource) {
        audioSource->clip = std::move(clip);
        // Negative pitch plays backwards, so playback has to start from the end of the clip.
        if (audioSource->pitch < 0) audioSource->SetTime(audioSource->clip->Length());
        if (isNext) Begin(0);
        return;
    }
    if (!clip) {
        Log::WarningFormat("There is no sound with a key: '{0}' and a source: '{1}' at a path: '{2}'.", Key(),
                           soundData->soundSource, soundData->pathToAudioFile);
    }
    // Each attempt removes one entry from clipsToPlay, so a run of missing clips comes to an end.
    // A first sound passes on isNext as false, so its replacement still waits for Play().
    if (audioSource && !clipsToPlay.empty()) {
        TakeNextSound(isNext);
    } else if (isNext) {
        Finish();
    } else if (setup.isManagedByAudioService) {
        audioService->RemoveAudioSource(*this);
        ReturnSource();
    }
}

void CoreAudioSource::WhenLoaded(std::function<void()> call) {
    // With a clip present the call runs immediately; otherwise it runs once, when ClipLoaded is
    // raised. Clearing stopsAtOnce lets a new request override an earlier Stop().
    if (Clip()) return call();
    stopsAtOnce = false;
    auto waiting = std::make_shared<Connection>();
    *waiting = ClipLoaded.Add([waiting, call] {
        // Disconnects first, so that a later ClipLoaded doesn't repeat the call.
        waiting->Disconnect();
        call();
    });
}

// Playing

void CoreAudioSource::Play(Action<> callback, float startTime) {
    WhenLoaded([this, callback, startTime] {
        // On a paused sound Play() just resumes: the new callback and start time are ignored, as
        // they are when the sound is already playing.
        if (isPaused) return Resume();
        if (IsPlaying()) return;
        // Kept until Finish(), so it is called once after the whole sequence and not after each
        // sound.
        playCallback = callback;
        Begin(startTime);
    });
}

void CoreAudioSource::Begin(float startTime) {
    if (!Clip()) {
        Log::ErrorFormat("Error while trying to start playing sound with a key: '{0}'.", Key());
        return;
    }
    // Zero leaves the position alone, which preserves the end position set for negative pitch.
    if (startTime > 0) audioSource->SetTime(startTime);
    // A muted effect is skipped instead of played in silence. Its callback is dropped, but the
    // sequence goes on and SoundPlaybackStopped is still raised at the end.
    if (Type() == SoundType::Sfx && (audioService->IsMuted() || audioService->IsMuted(Type()))) {
        playCallback = {};
        return OnSoundEnded();
    }
    audioSource->SetEnabled(true);
    audioSource->Play();
    // A Stop() that came during loading takes effect here. Starting and then stopping lets the
    // Supervisor notice the end, so the source is returned and the callback runs as usual.
    if (stopsAtOnce) audioSource->Stop();
    // Guards against a second observer when Play() follows Stop() before the Supervisor has
    // noticed the end; otherwise OnSoundEnded() would run twice. The captured shared_ptr keeps the
    // sound alive even if its caller drops the handle.
    if (std::exchange(isWatched, true)) return;
    Supervisor::Observe<std::shared_ptr<CoreAudioSource>>(
        shared_from_this(), [](auto& sound) { return sound->HasEnded(); },
        [self = shared_from_this()] { self->OnSoundEnded(); });
}

/// While the application is in the background, the system halts all sounds. They haven't ended: they go on
/// when the application returns.
bool CoreAudioSource::HasEnded() const {
    if (!audioSource) return true;
    if (audioSource->IsPlaying() || isPaused) return false;
    return !AudioService::applicationPaused && AudioService::applicationFocused;
}

void CoreAudioSource::OnSoundEnded() {
    // Reset before the next sound is taken, because Begin() would otherwise not register it with
    // the Supervisor.
    isWatched = false;
    if (audioSource && audioService && !clipsToPlay.empty()) {
        TakeNextSound(true);
    } else {
        Finish();
    }
}

void CoreAudioSource::Finish() {
    auto self = shared_from_this();  // keeps this object alive when the service removes it from its list
    if (setup.isManagedByAudioService && audioService) {
        audioService->RemoveAudioSource(*this);
        ReturnSource();
    }
    // Taken out before any handler runs, so a handler that calls Play() again can store a new
    // callback without losing it.
    auto callback = std::exchange(playCallback, {});
    SoundPlaybackStopped.RaiseLogged("Error after the end of a sound: ");
    if (callback) callback();
}

void CoreAudioSource::Pause() {
    if (!IsPlaying() || isPaused) return;
    isPaused = true;
    audioSource->Pause();
}

void CoreAudioSource::Resume() {
    if (!isPaused) return;
    isPaused = false;
    if (audioSource) audioSource->Play();
}

void CoreAudioSource::Stop() {
    // A sound left marked as paused would not count as ended in HasEnded(). The source is returned
    // and the callback called later, through OnSoundEnded().
    isPaused = false;
    stopsAtOnce = !Clip();
    if (audioSource) audioSource->Stop();
}

// Fades

void CoreAudioSource::FadeIn(float fadeTime, Action<> playbackEnded) {
    WhenLoaded([this, fadeTime, playbackEnded] {
        // StopFade() gives the volume from before a running fade. If a sound at 0.8 is caught at
        // 0.3 while fading out, it fades in to 0.8. The volume drops to 0 before Play() so that no
        // loud start is heard.
        auto full = StopFade();
        SetVolume(fadeTime > 0 ? 0 : full);
        Play(playbackEnded);
        if (fadeTime <= 0) return;
        volumeBeforeFade = full;
        fade = Fade(weak_from_this(), full, fadeTime, [this, full] { SetVolume(full); });
        if (auto host = GetHost()) host->StartRoutine(fade);
    });
}

void CoreAudioSource::FadeOut(float fadeTime) {
    auto full = StopFade();
    if (fadeTime <= 0) {
        SetVolume(full);
        return Stop();
    }
    volumeBeforeFade = full;
    // Fades from the current volume, not the full one: at 0.3 with a time of 3 seconds it loses
    // 0.1 per second. The full volume is then restored so that a later Play() is audible.
    fade = Fade(weak_from_this(), -volume, fadeTime, [this, full] {
        SetVolume(full);
        Stop();
    });
    if (auto host = GetHost()) host->StartRoutine(fade);
}

/// The routine has only a weak reference to the sound, because the sound owns the routine.
Routine CoreAudioSource::Fade(std::weak_ptr<CoreAudioSource> fading, float way, float time,
                              std::function<void()> finish) {
    while (true) {
        co_yield NextFrame();
        // Locked anew in each pass and released before the next yield, so the routine ends once
        // the sound is gone.
        auto sound = fading.lock();
        if (!sound) co_return;
        // A fade to 0.8 in 2 seconds adds 0.2 for a frame of 0.5 seconds. SetVolume() clamps to 0
        // and 1, so the last step lands on a value that ends the loop.
        sound->SetVolume(sound->volume + way * Clock::Current().UnscaledDelta() / time);
        if (way > 0 ? sound->volume < way : sound->volume > 0) continue;
        sound->volumeBeforeFade.reset();
        finish();
        co_return;
    }
}

float CoreAudioSource::StopFade() {
    if (auto host = GetHost(); host && fade) host->StopRoutine(fade);
    fade = {};
    auto full = volumeBeforeFade.value_or(volume);
    volumeBeforeFade.reset();
    return full;
}

// Settings

void CoreAudioSource::SetVolume(float value) {
    volume = std::clamp(value, 0.0f, 1.0f);
    isVolumeOfTagFade = false;
    UpdateVolume();
}

void CoreAudioSource::SetVolumeByTagFade(float value) {
    SetVolume(value);
    // Must follow SetVolume(), which clears this flag.
    isVolumeOfTagFade = true;
}

void CoreAudioSource::UpdateVolume() {
    if (!audioService || !audioSource) return;
    // Volume 0.5, type factor 1 and service loudness 0.8 give 0.4; a tag volume of 0.5 with a fade
    // factor of 1 makes it 0.2, and a muted tag makes it 0. `volume` itself is untouched, so
    // unmuting brings the old level back.
    auto loudness = volume * typeMuteFadeVolume->Value() * audioService->LoudnessOf(Type());
    if (tagMuted) loudness *= tagMuted->Value() ? 0 : tagVolume->Value() * tagMuteFadeVolume->Value();
    audioSource->volume = loudness;
}

void CoreAudioSource::SetTime(float value) {
    if (!audioSource) return;
    // Without a clip the length counts as 0, so zero and positive positions are refused with a
    // warning. A position equal to the length is refused too.
    auto length = Clip() ? Clip()->Length() : 0;
    if (value < length) return audioSource->SetTime(value);
    Log::WarningFormat(
        "Playback position you are trying to set ({0}) is greater than the Audio Clip's length ({1}).", value,
        length);
}

int32_t CoreAudioSource::TimeSamples() const {
    // Rounds rather than truncates, so that a small float error in the time doesn't yield the
    // sample before. At a rate of 44100, 0.5 seconds is sample 22050.
    return Clip() ? int32_t(std::lround(double(Time()) * Clip()->Rate())) : 0;
}

void CoreAudioSource::SetTimeSamples(int32_t value) {
    if (Clip()) audioSource->SetTime(float(value) / float(Clip()->Rate()));
}

void CoreAudioSource::SetPitch(float value) {
    if (audioSource) audioSource->pitch = value;
}

void CoreAudioSource::SetLoop(bool value) {
    if (audioSource) audioSource->loops = value;
}

void CoreAudioSource::SetMute(bool value) {
    if (audioSource) audioSource->isMuted = value;
}

void CoreAudioSource::SetSpatialBlend(float value) {
    if (audioSource) audioSource->spatial = std::clamp(value, 0.0f, 1.0f);
}

void CoreAudioSource::SetSpatialize(bool value) {
    if (audioSource) audioSource->placesStereo = value;
}

void CoreAudioSource::SetIgnoreListenerPause(bool value) {
    if (audioSource) audioSource->ignoresPause = value;
}

void CoreAudioSource::SetAudioMixerGroup(std::shared_ptr<MixerGroup> mixerGroup) {
    // Stored in `setup`, so the choice also applies to the sounds that follow.
    setup.overwriteAudioMixerGroup = true;
    setup.audioMixerGroup = std::move(mixerGroup);
    UpdateMixerGroup();
}

void CoreAudioSource::ResetAudioMixerGroup() {
    setup.overwriteAudioMixerGroup = false;
    setup.audioMixerGroup = nullptr;
    UpdateMixerGroup();
}

void CoreAudioSource::UpdateMixerGroup() {
    if (!audioSource || !audioService) return;
    audioSource->group =
        setup.overwriteAudioMixerGroup ? setup.audioMixerGroup : audioService->GlobalAudioMixerGroup();
}

void CoreAudioSource::GetSpectrumData(std::span<float> samples, int channel, SpectrumWindow window) const {
    // Works from the clip and the playback position; the volume is not passed in. Without a clip,
    // `samples` is left unchanged.
    if (Clip()) ReadSpectrum(*Clip(), Time(), channel, window, samples);
}

// Destruction

void CoreAudioSource::Destroy() {
    if (setup.isManagedByAudioService || !audioService) return;
    StopFade();
    audioService->RemoveAudioSource(*this);
    // From here on a second Destroy() does nothing, a pending streaming load gives up, and
    // Finish() leaves the pools alone.
    audioService = nullptr;
    // An object created by TakeSource() is destroyed whole. The caller's target object stays, and
    // just its SoundSource is removed.
    if (carrierObject && carrierObject != setup.targetObject) {
        carrierObject->Destroy();
    } else if (audioSource) {
        audioSource->Destroy();
    }
    Stop();
    audioSource = nullptr;
    carrierObject = nullptr;
}

void CoreAudioSource::LetGo() {
    if (!setup.isManagedByAudioService) return Destroy();
    // Must come before the service pointer is cleared, because the pools are reached through it.
    ReturnSource();
    audioService = nullptr;
}

}  // namespace Veltrane::Audio
