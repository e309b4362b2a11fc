#pragma once

#include <functional>
#include <memory>
#include <random>
#include <vector>

#include "platform/core/Signal.h"
#include "platform/pictures/Picture.h"
#include "platform/render/Scenery.h"

namespace platform {

/// Smoke, dust, fire, sparks: small pictures that face the camera, fly out along the object's forward axis
/// and fade. Decoration with a chance of its own, so it changes nothing else in the game.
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
    bool isBright = false;    ///< adds its light to what is behind: fire and sparks
    bool playsAtOnce = true;  ///< when it is enabled
    bool isLooping = true;    ///< begins anew after its duration
    bool ignoresPause = false;
    float duration = 1;      ///< seconds in which particles fly out
    int32_t burst = 0;       ///< of them at the start of each duration
    float rate = 10;         ///< of them a second
    Range life{1, 1};        ///< seconds
    Range speed{1, 2};       ///< metres a second
    Range size{0.3f, 0.5f};  ///< metres across at the start
    Range turn{0, 360};      ///< degrees at the start; a flame stands upright at 0
    float growth = 1;        ///< times its size that it has at the end
    float spread = 20;       ///< degrees around the forward axis; 180: to all sides
    float width = 0;         ///< metres around the object within which they start
    float fall = 0;          ///< m/s² downwards; smoke rises with less than none
    float drag = 0;          ///< share of its speed that it loses in a second
    float turning = 40;      ///< degrees a second at most
    bool hits = false;       ///< what the scenery's FindHit tells; each hit ends a particle

    void Play();  ///< from the start, or on when it is playing
    void Stop(bool clear = false);
    bool IsPlaying() const { return isPlaying; }                  ///< lets particles out
    bool IsAlive() const { return isPlaying || !shown.empty(); }  ///< or some are still in the air
    float Time() const { return time; }                           ///< in its duration
    void SetTime(float value) { time = value; }
    const std::vector<Particle>& Shown() const { return shown; }

    Signal<const ParticleHit&> Hit;

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void LetOut(float seconds);
    void Add();
    bool Move(Particle& particle, float seconds);  ///< false at its end
    float Pick(const Range& range);

    std::vector<Particle> shown;
    std::vector<ParticleHit> found;  ///< in this frame
    static inline uint32_t made = 0;
    std::minstd_rand chance{++made};  ///< two fires don't burn alike
    float time = 0, owed = 0;         ///< parts of a particle that the rate has not let out yet
    bool isPlaying = false;
};

}  // namespace platform
