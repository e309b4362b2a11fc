#pragma once

#include <string>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/core/TypeRegistry.h"
#include "platform/input/Input.h"
#include "platform/navigation/Navigator.h"
#include "platform/physics/Walker.h"
#include "platform/physics/Wheel.h"

// The scene "Yard", for trying how cars drive and how people walk and fall: ./play --scene Yard
//
//     arrow keys   drive or walk
//     tab          the next car or walker
//     enter        lets the dolls fall, or stand again
//     space        handbrake

/// Base of cars and walkers that the arrow keys can move.
class YardPlayer : public platform::Component {
public:
    bool isPlayed = false;  ///< whether the arrow keys move this object now; set by YardCamera

protected:
    /// Returns -1 while the key `less` is held, 1 while `more` is held, and 0 for none or both. Always 0 if
    /// the arrow keys don't move this object.
    float Axis(platform::Key less, platform::Key more) const;
};

class YardCar : public YardPlayer {
public:
    static void Describe(platform::TypeBuilder<YardCar>& type);

    float motor = 500, brake = 2000;  ///< torque on each wheel, in Nm
    float lock = 30;  ///< the largest steering angle at low speed, in degrees; it is smaller at higher speed

    void OnStart() override;
    void OnStep() override;
    void OnLateFrame() override;

private:
    struct Shown {
        platform::Wheel* wheel;
        platform::SceneObject* part;  ///< the visible wheel, or null
    };
    void Steer(float wanted, float speed);

    std::vector<Shown> wheels;  ///< the front wheels come first
    float steering = 0;         ///< position of the steering wheel, from -1 (left) to 1
};

class YardWalker : public YardPlayer, public platform::WalkerListener {
public:
    void OnFrame() override;
    void OnBump(const platform::Bump& bump) override;
};

/// A person who falls when Enter is pressed, and stands again when it is pressed once more.
class YardDoll : public platform::Component {
public:
    static void Describe(platform::TypeBuilder<YardDoll>& type);

    /// Velocity at the start of the fall, in m/s, relative to the doll's rotation.
    platform::Vector3 push{0, 1, 2};

    void OnFrame() override;
};

/// People who start on a circle, and walk back and forth across it.
class YardCrowd : public platform::Component {
public:
    static void Describe(platform::TypeBuilder<YardCrowd>& type);

    int32_t people = 50;
    float radius = 14;  ///< of the circle, in metres

    void OnStart() override;
    void OnFrame() override;

private:
    std::vector<platform::Ref<platform::Navigator>> walkers;
};

class YardCamera : public platform::Component {
public:
    static void Describe(platform::TypeBuilder<YardCamera>& type);

    float distance = 6.5f, height = 2.2f;  ///< metres behind and above the player

    void OnStart() override { Follow(0); }
    void OnLateFrame() override;

private:
    void Follow(size_t player);

    size_t followed = 0;
    platform::Ref<YardPlayer> player;
    float yaw = 0;
    float reach = 0;  ///< current distance from the player in metres; shorter if a wall is behind him
};

/// For trying weapons. The key Tab gives the player the next gun of the list. Enter harms all people in
/// the scene as if a car had hit them.
class YardWeapons : public platform::Component {
public:
    static void Describe(platform::TypeBuilder<YardWeapons>& type);

    std::vector<std::string> weapons;

    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    size_t taken = 0;
    std::string ownGun;  ///< the gun that the player had before; stored again when the scene ends
};

/// Simulates rewarded videos: each ends at once, and the player gets the reward.
class YardVideos : public platform::Component {
public:
    static void Describe(platform::TypeBuilder<YardVideos>&) {}
    void OnStart() override;
};

void RegisterYardTypes(platform::TypeRegistry& types);
