#pragma once

#include <functional>
#include <memory>
#include <random>
#include <vector>

#include "platform/core/Signal.h"
#include "platform/pictures/Picture.h"
#include "platform/render/Scenery.h"

namespace platform {

/// Emits particles such as smoke, dust, fire or sparks: small pictures that face the camera, fly along the
/// object's forward axis and fade. They use their own random numbers, so they don't influence the game.
class Particles : public SceneryPart<Particles> {
public:
    struct Range {
        float from = 0, to = 0;
        static void Describe(TypeBuilder<Range>& type);
    };
    struct Particle {
        Vector3 place, velocity;
        float age = 0, life = 1, size = 1, turn = 0, turnSpeed = 0;
    };
    static void Describe(TypeBuilder<Particles>& type);

    std::shared_ptr<Picture> picture;
    Color color;
    bool isBright = false;    ///< for fire and sparks: the picture brightens what is behind it
    bool playsAtOnce = true;  ///< starts as soon as the component is enabled
    bool isLooping = true;    ///< starts again after each `duration`
    bool ignoresPause = false;
    float duration = 1;      ///< seconds during which particles are emitted
    int32_t burst = 0;       ///< number of particles emitted at once at the start of each `duration`
    float rate = 10;         ///< particles per second
    Range life{1, 1};        ///< seconds until a particle vanishes
    Range speed{1, 2};       ///< metres per second at the start
    Range size{0.3f, 0.5f};  ///< metres across at the start
    Range turn{0, 360};      ///< degrees: how the picture is rotated at the start; 0 is upright, for flames
    float growth = 1;        ///< final size, as a multiple of the size at the start
    float spread = 20;   ///< degrees: greatest angle to the forward axis at the start; 180: all directions
    float width = 0;     ///< metres: greatest distance from the object at the start, along each axis
    float fall = 0;      ///< m/s²: downward acceleration; negative for smoke, which rises
    float drag = 0;      ///< slows particles down: after 1/drag seconds, a third of their speed is left
    float turning = 40;  ///< degrees per second: how fast pictures rotate at most
    bool hits = false;   ///< particles end where Scenery::FindHit finds something solid, and `Hit` is raised

    void Play();                    ///< starts to emit particles; no effect while it already does
    void Stop(bool clear = false);  ///< `clear` also removes the particles that are still visible
    bool IsPlaying() const { return isPlaying; }  ///< whether particles are being emitted
    /// Whether particles are being emitted or some are still visible.
    bool IsAlive() const { return isPlaying || !shown.empty(); }
    float Time() const { return time; }  ///< seconds since the start of the current `duration`
    void SetTime(float value) { time = value; }
    const std::vector<Particle>& Shown() const { return shown; }

    Signal<const ParticleHit&> Hit;

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void LetOut(float seconds);
    void Add();
    bool Move(Particle& particle, float seconds);  ///< returns false when the particle has to vanish
    float Pick(const Range& range);

    std::vector<Particle> shown;
    std::vector<ParticleHit> found;  ///< hits of this frame: `Hit` is raised after all particles have moved
    static inline uint32_t made = 0;
    std::minstd_rand chance{++made};  ///< each component has its own seed, so that two fires look different
    /// `owed` counts the particles still to be created. Its fraction is carried over to the next frame.
    float time = 0, owed = 0;
    bool isPlaying = false;
};

}  // namespace platform
