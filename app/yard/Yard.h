#pragma once

#include <string>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/core/TypeRegistry.h"
#include "platform/input/Input.h"
#include "platform/navigation/Navigator.h"
#include "platform/physics/Walker.h"
#include "platform/physics/Wheel.h"

// The yard is where one tries how cars drive, walkers walk and people fall: ./play --scene Yard
//
//     arrow keys   drive or walk
//     tab          the next car or walker
//     enter        throws the dolls, and puts them back
//     space        handbrake

/// Something that the arrow keys move while the camera follows it.
class YardPlayer : public platform::Component {
public:
    bool isPlayed = false;

protected:
    float Axis(platform::Key less, platform::Key more) const;  ///< -1, 0 or 1
};

class YardCar : public YardPlayer {
public:
    static void Describe(platform::TypeBuilder<YardCar>& type);

    float motor = 500, brake = 2000;  ///< Nm on each wheel
    float lock = 30;                  ///< degrees, less the faster it is

    void OnStart() override;
    void OnStep() override;
    void OnLateFrame() override;

private:
    struct Shown {
        platform::Wheel* wheel;
        platform::SceneObject* part;  ///< that looks like it; may be none
    };
    void Steer(float wanted, float speed);

    std::vector<Shown> wheels;  ///< front ones first
    float steering = 0;         ///< -1 to 1, as far as the hands have turned
};

class YardWalker : public YardPlayer, public platform::WalkerListener {
public:
    void OnFrame() override;
    void OnBump(const platform::Bump& bump) override;
};

/// Falls when the key is struck, and stands again at the next.
class YardDoll : public platform::Component {
public:
    static void Describe(platform::TypeBuilder<YardDoll>& type);

    platform::Vector3 push{0, 1, 2};  ///< m/s, in its own space

    void OnFrame() override;
};

/// People who cross a square, each to the place opposite and back.
class YardCrowd : public platform::Component {
public:
    static void Describe(platform::TypeBuilder<YardCrowd>& type);

    int32_t people = 50;
    float radius = 14;  ///< metres

    void OnStart() override;
    void OnFrame() override;

private:
    std::vector<platform::Ref<platform::Navigator>> walkers;
};

class YardCamera : public platform::Component {
public:
    static void Describe(platform::TypeBuilder<YardCamera>& type);

    float distance = 6.5f, height = 2.2f;  ///< metres behind and above whom it follows

    void OnStart() override { Follow(0); }
    void OnLateFrame() override;

private:
    void Follow(size_t player);

    size_t followed = 0;
    platform::Ref<YardPlayer> player;
    float yaw = 0;
    float reach = 0;  ///< how far back it is now
};

/// Gives the player the next of these guns with each stroke of the tab key. Enter knocks over whoever stands
/// around, as a car would.
class YardWeapons : public platform::Component {
public:
    static void Describe(platform::TypeBuilder<YardWeapons>& type);

    std::vector<std::string> weapons;

    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    size_t taken = 0;
    std::string ownGun;  ///< that he carries in the city
};

/// As if a service for advertisements were there: each video is over at once, and was watched.
class YardVideos : public platform::Component {
public:
    static void Describe(platform::TypeBuilder<YardVideos>&) {}
    void OnStart() override;
};

void RegisterYardTypes(platform::TypeRegistry& types);
