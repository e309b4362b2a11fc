#include "platform/desktop/Loudspeaker.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <SDL.h>
#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <numbers>
#include <optional>
#include <string>
#include <unordered_map>
#include <utility>

#include "platform/desktop/DeviceCopies.h"

namespace platform {
namespace {

/// Owns an OpenAL device and its context. The context is null if there is no device.
struct SoundDevice {
    explicit SoundDevice(ALCdevice* device, const ALCint* settings = nullptr)
        : device(device), context(device ? alcCreateContext(device, settings) : nullptr) {
        alcMakeContextCurrent(context);
    }
    ~SoundDevice() {
        alcMakeContextCurrent(nullptr);
        if (context) alcDestroyContext(context);
        if (device) alcCloseDevice(device);
    }
    SoundDevice(const SoundDevice&) = delete;
    SoundDevice& operator=(const SoundDevice&) = delete;

    ALCdevice* device;
    ALCcontext* context;
};

/// Owns an OpenAL buffer: the device's copy of a clip.
struct Samples {
    Samples() = default;
    Samples(Samples&& other) noexcept : name(std::exchange(other.name, 0)) {}
    Samples& operator=(Samples&& other) noexcept {
        std::swap(name, other.name);
        return *this;
    }
    ~Samples() {
        if (name) alDeleteBuffers(1, &name);
    }
    ALuint name = 0;
};

/// Owns an OpenAL source, which plays one sound.
struct Voice {
    Voice() { alGenSources(1, &name); }
    Voice(Voice&& other) noexcept { *this = std::move(other); }
    Voice& operator=(Voice&& other) noexcept {
        std::swap(name, other.name);
        std::swap(clip, other.clip);
        beginning = other.beginning;
        isWanted = other.isWanted;
        return *this;
    }
    ~Voice() {
        if (name) alDeleteSources(1, &name);
    }

    ALuint name = 0;  ///< 0 if the device has no free source
    std::shared_ptr<Clip> clip;
    /// Sound::Beginning() when the voice started. If the sound now returns another value, it was started
    /// again, so a new voice replaces this one.
    uint64_t beginning = 0;
    bool isWanted = false;  ///< whether its sound still plays in this update
};

class Loudspeaker final : public AudioOutput {
public:
    explicit Loudspeaker(ALCdevice* device, const ALCint* settings = nullptr) : device(device, settings) {}
    bool IsOpen() const { return device.context != nullptr; }
    bool IsLost() const {
        ALCint isConnected = ALC_TRUE;
        alcGetIntegerv(device.device, ALC_CONNECTED, 1, &isConnected);
        return !isConnected;
    }
    void Update(std::span<Sound* const> playing, const Listener& listener) override;

private:
    static constexpr size_t MostAtOnce = 64;

    static void Place(const Voice& voice, const Sound& sound, const Listener& listener);
    void Begin(Voice& voice, const Sound& sound);
    void FallSilent(Voice voice);
    ALuint SamplesOf(const std::shared_ptr<Clip>& clip);

    SoundDevice device;
    DeviceCopies<Clip, Samples> samples;
    std::unordered_map<const Sound*, Voice> voices;
    /// Muted voices that aren't deleted yet, see FallSilent(). A voice is in `silenced` until the next
    /// update, then in `silent` until the one after that, which deletes it.
    std::vector<Voice> silenced, silent;
};

void Loudspeaker::Update(std::span<Sound* const> playing, const Listener& listener) {
    std::vector<Sound*> chosen;
    if (playing.size() > MostAtOnce) {
        chosen.assign(playing.begin(), playing.end());
        std::ranges::stable_sort(chosen, {}, &Sound::priority);
        playing = std::span(chosen).first(MostAtOnce);
    }
    silent = std::exchange(silenced, {});
    alListenerf(AL_GAIN, listener.volume);
    for (auto& [sound, voice] : voices) voice.isWanted = false;
    for (auto sound : playing) {
        auto& voice = voices[sound];
        auto goesOn = voice.clip == sound->clip && voice.beginning == sound->Beginning();
        if (!goesOn && voice.clip) FallSilent(std::exchange(voice, Voice()));
        voice.isWanted = true;
        if (!voice.name || !sound->clip) continue;
        alSourcef(voice.name, AL_GAIN, sound->LoudnessFor(listener));
        alSourcef(voice.name, AL_PITCH, std::max(sound->HeardPitch(), 0.01f));  // OpenAL can't play backwards
        alSourcei(voice.name, AL_LOOPING, sound->loops);
        Place(voice, *sound, listener);
        if (!goesOn) Begin(voice, *sound);
    }
    for (auto entry = voices.begin(); entry != voices.end();) {
        if (entry->second.isWanted) {
            ++entry;
        } else {
            FallSilent(std::move(entry->second));
            entry = voices.erase(entry);
        }
    }
    samples.DeleteExpired();
}

/// Mutes a voice, but deletes it only two updates later: the device needs some time to fade it out, and a
/// sound that ends abruptly clicks.
void Loudspeaker::FallSilent(Voice voice) {
    alSourcef(voice.name, AL_GAIN, 0);
    silenced.push_back(std::move(voice));
}

/// Converts the width of a sound, in degrees as the listener hears it, to the radius that OpenAL needs: that
/// of a sphere whose centre is one metre away. Above 180 degrees, the listener is inside the sphere.
static float RadiusOf(float spread) {
    constexpr float Half = 180, Most = 350;
    if (spread > Half) return Half / (2 * Half - std::min(spread, Most));
    return std::sin(std::max(spread, 0.0f) * (std::numbers::pi_v<float> / 360));
}

/// Tells the device only the direction of the sound. Its volume and pitch already take the distance and the
/// speed into account.
void Loudspeaker::Place(const Voice& voice, const Sound& sound, const Listener& listener) {
    auto direction = sound.DirectionFor(listener);
    alSourcei(voice.name, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcef(voice.name, AL_ROLLOFF_FACTOR, 0);
    // OpenAL's z axis points backwards.
    alSource3f(voice.name, AL_POSITION, direction.x, direction.y, -direction.z);
    // Degrees. Narrower sounds are widened to this spread. Otherwise a sound beside the head would be silent
    // in the far ear; now it is 12 dB softer there.
    constexpr float LeastSpread = 160;
    alSourcef(voice.name, AL_SOURCE_RADIUS, RadiusOf(std::max(sound.spread, LeastSpread) * sound.spatial));
    alSourcei(voice.name, AL_SOURCE_SPATIALIZE_SOFT, sound.placesStereo ? AL_TRUE : AL_AUTO_SOFT);
}

/// Starts the sound at its current time. After that, only the device's own clock moves it on: if the game's
/// clock corrected the position, sounds would stutter on a busy machine.
void Loudspeaker::Begin(Voice& voice, const Sound& sound) {
    voice.clip = sound.clip;
    voice.beginning = sound.Beginning();
    alSourcei(voice.name, AL_BUFFER, static_cast<ALint>(SamplesOf(sound.clip)));
    alSourcef(voice.name, AL_SEC_OFFSET, sound.Time());
    alSourcePlay(voice.name);
}

ALuint Loudspeaker::SamplesOf(const std::shared_ptr<Clip>& clip) {
    auto& copy = samples.Of(clip);
    if (copy.name) return copy.name;
    alGenBuffers(1, &copy.name);
    alBufferData(copy.name, clip->Channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16,
                 clip->Samples().data(), static_cast<ALsizei>(clip->Samples().size_bytes()), clip->Rate());
    return copy.name;
}

/// Whether a PulseAudio or PipeWire server runs. Doesn't use OpenAL.
bool HasServer() {
    auto isRunning = SDL_AudioInit("pulseaudio") == 0;
    if (isRunning) SDL_AudioQuit();
    return isRunning;
}

/// Names of the playback devices, and "server" if a sound server runs: OpenAL 1.24 still lists the devices of
/// a server that has ended.
std::vector<std::string> DeviceNames() {
    std::vector<std::string> names;
    if (HasServer()) names.emplace_back("server");
    auto name = alcGetString(nullptr, ALC_ALL_DEVICES_SPECIFIER);
    for (; name && *name; name += names.back().size() + 1) names.emplace_back(name);
    return names;
}

/// Plays on the machine's default device. If there is none, or it is lost because headphones are unplugged or
/// the sound server restarts, it looks for a device again every 300 frames.
class LastingLoudspeaker final : public AudioOutput {
public:
    LastingLoudspeaker() {
        if (CanOpen()) Open();
    }

    void Update(std::span<Sound* const> playing, const Listener& listener) override {
        constexpr unsigned FramesBetween = 300;  // because a search without success takes as long as a frame
        if (++frames % FramesBetween == 0 && (current ? current->IsLost() : CanOpen())) Open();
        if (current) current->Update(playing, listener);
    }

private:
    /// OpenAL looks for sound servers only at its first use. So don't use it before there is a sound card or
    /// a server.
    bool CanOpen() const {
        if (failedDevices) return DeviceNames() != failedDevices;
        return std::ifstream("/proc/asound/pcm").peek() != EOF || HasServer();
    }

    void Open() {
        // Destroy the old device first: its destructor needs its own OpenAL context, which a new device
        // replaces.
        current = nullptr;
        current = std::make_unique<Loudspeaker>(alcOpenDevice(nullptr));
        if (current->IsOpen()) return;
        current = nullptr;
        failedDevices = DeviceNames();
    }

    std::unique_ptr<Loudspeaker> current;
    /// The devices that existed when opening failed. Update() tries again only when this list has changed,
    /// because each attempt writes errors to the terminal.
    std::optional<std::vector<std::string>> failedDevices;
    unsigned frames = 0;
};

}  // namespace

std::unique_ptr<AudioOutput> OpenLoudspeaker() { return std::make_unique<LastingLoudspeaker>(); }

class Recorder::Device {
public:
    explicit Device(int rate)
        : device(Function<LPALCLOOPBACKOPENDEVICESOFT>("alcLoopbackOpenDeviceSOFT")(nullptr)),
          loudspeaker(device,
                      std::array<ALCint, 9>{ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                                            ALC_FLOAT_SOFT, ALC_FREQUENCY, rate, ALC_HRTF_SOFT, ALC_FALSE, 0}
                          .data()) {}

    template <class Type>
    static Type Function(const char* name) {
        return reinterpret_cast<Type>(alcGetProcAddress(nullptr, name));
    }

    ALCdevice* device;
    Loudspeaker loudspeaker;
};

Recorder::Recorder(int rate) : device(std::make_unique<Device>(rate)) {}
Recorder::~Recorder() = default;

void Recorder::Update(std::span<Sound* const> playing, const Listener& listener) {
    device->loudspeaker.Update(playing, listener);
}

std::vector<float> Recorder::Record(int frames) {
    std::vector<float> samples(size_t(frames) * 2);
    Device::Function<LPALCRENDERSAMPLESSOFT>("alcRenderSamplesSOFT")(device->device, samples.data(), frames);
    return samples;
}

}  // namespace platform
