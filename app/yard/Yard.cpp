#include "app/yard/Yard.h"

#include <algorithm>

#include "game/base/GameState.h"
#include "game/monetisation/ZQPluginsBinding.h"
#include "game/world/controls/DesktopInput.h"
#include "game/world/people/Health.h"
#include "platform/animation/Animator.h"
#include "platform/core/Clock.h"
#include "platform/models/ModelView.h"
#include "platform/physics/Physics.h"
#include "platform/physics/Ragdoll.h"

using namespace platform;
using Game::DesktopInput;

float YardPlayer::Axis(Key less, Key more) const {
    if (!isPlayed) return 0;
    return static_cast<float>(DesktopInput::IsDown(more)) - static_cast<float>(DesktopInput::IsDown(less));
}

void YardCar::Describe(TypeBuilder<YardCar>& type) {
    type.Field<&YardCar::motor>().Field<&YardCar::brake>().Field<&YardCar::lock>();
}

void YardCar::OnStart() {
    for (auto wheel : Owner().FindAllBelow<Wheel>()) {
        // The physical wheel "hub_fl" moves the visible wheel "wheel_fl".
        auto name = "wheel" + wheel->Owner().Name().substr(3);
        wheels.push_back({wheel, Owner().FindChild(name)});
    }
}

void YardCar::OnStep() {
    auto body = Find<Body>();
    auto ahead = Dot(body->Velocity(), Owner().Rotation() * Vector3{0, 0, 1});
    auto pedal = Axis(Key::Down, Key::Up);
    auto kmh = std::abs(ahead) * 3.6f;
    auto isBraking = !isPlayed || pedal * ahead < -1;
    // The motor is strongest at a standstill, and weaker at higher speed.
    auto force =
        motor * (2 - std::min(kmh / 25, 1.0f)) * (1 - 0.5f * std::clamp((kmh - 25) / 100, 0.0f, 1.0f));
    constexpr float EngineBrake = 60;
    for (auto& [wheel, part] : wheels) {
        wheel->motor = isBraking ? 0 : pedal * force;
        wheel->brake = isBraking ? brake : pedal == 0 ? EngineBrake : 0;
    }
    if (isPlayed && DesktopInput::IsDown(Key::Space)) {
        for (size_t i = 2; i < wheels.size(); ++i) wheels[i].wheel->brake = 2 * brake;
    }
    Steer(Axis(Key::Left, Key::Right), kmh);
}

void YardCar::Steer(float wanted, float kmh) {
    constexpr float HandSpeed = 3.5f;  // largest change of `steering` per second
    auto most = HandSpeed * Clock::FixedStep();
    steering += std::clamp(wanted - steering, -most, most);
    auto share = std::min(kmh / 100, 1.0f);
    auto degrees = lock * steering * (1 - 0.6f * share * share * (3 - 2 * share));
    if (wheels.size() < 4) return;
    // In a bend, the inner wheel runs on a smaller circle, so it is turned further than the outer one.
    auto place = [&](size_t i) { return wheels[i].wheel->Owner().LocalPosition(); };
    auto base = place(0).z - place(2).z;
    auto curve = std::tan(degrees * DegreesToRadians) / base;
    for (size_t i = 0; i < 2; ++i)
        wheels[i].wheel->steering = std::atan(base * curve / (1 - place(i).x * curve)) / DegreesToRadians;
}

void YardCar::OnLateFrame() {
    for (auto& [wheel, part] : wheels) {
        if (!part) continue;
        auto shown = wheel->Look();
        part->SetPosition(shown.position);
        part->SetRotation(shown.rotation);
    }
}

void YardWalker::OnFrame() {
    constexpr float Speed = 5.3f, Turning = 150, Falling = 15;
    auto delta = Clock::Current().Delta();
    if (auto turn = Axis(Key::Left, Key::Right); turn != 0)
        Owner().SetRotation(Quaternion::AngleAxis(turn * Turning * delta, {0, 1, 0}) * Owner().Rotation());
    auto speed = Axis(Key::Down, Key::Up) * Speed;
    auto way = Owner().Rotation() * Vector3{0, 0, speed};
    Find<Animator>()->Set("Speed", std::abs(speed));
    Find<Walker>()->Move((way + Vector3{0, -Falling, 0}) * delta);
}

void YardWalker::OnBump(const Bump& bump) {
    constexpr float Strength = 8;  // newton seconds, with which the walker pushes what he bumps into
    auto body = bump.other.AttachedTo();
    if (!body || bump.direction.y < -0.3f) return;
    body->Push(Vector3{bump.direction.x, 0, bump.direction.z} * Strength, PushKind::Impulse, bump.point);
}

void YardDoll::Describe(TypeBuilder<YardDoll>& type) { type.Field<&YardDoll::push>(); }

void YardDoll::OnFrame() {
    if (!DesktopInput::WentDown(Key::Enter)) return;
    auto ragdoll = Find<Ragdoll>();
    auto isFallen = ragdoll->IsFallen();
    Find<Animator>()->SetEnabled(isFallen);  // only one of animator and ragdoll may move the bones
    if (isFallen) {
        ragdoll->Stand();
    } else {
        ragdoll->Fall(Owner().Rotation() * push);
    }
}

void YardCrowd::Describe(TypeBuilder<YardCrowd>& type) {
    type.Field<&YardCrowd::people>().Field<&YardCrowd::radius>();
}

void YardCrowd::OnStart() {
    auto person = Owner().FindChild("Person");
    for (int i = 0; i < people; ++i) {
        auto turn =
            Quaternion::AngleAxis(360.0f * static_cast<float>(i) / static_cast<float>(people), {0, 1, 0});
        auto aside = turn * Vector3{0, 0, radius * (i % 2 ? 1 : 0.8f)};
        auto object = World().Copy(*person, &Owner());
        object->SetLocalPosition(aside);
        object->SetActive(true);
        auto walker = object->Find<Navigator>();
        walker->speed = i % 5 ? 1.4f + 0.1f * static_cast<float>(i % 4) : 4.5f;
        walker->GoTo(Owner().Position() - aside);
        walkers.push_back(walker);
    }
}

void YardCrowd::OnFrame() {
    for (auto& walker : walkers) {
        walker->Find<Animator>()->Set("Speed", walker->Velocity().Length());
        if (walker->RemainingDistance() < 1) walker->GoTo(Owner().Position() * 2 - walker->Goal());
    }
}

void YardCamera::Describe(TypeBuilder<YardCamera>& type) {
    type.Field<&YardCamera::distance>().Field<&YardCamera::height>();
}

void YardCamera::Follow(size_t number) {
    auto players = World().FindAll<YardPlayer>();
    if (players.empty()) return;
    if (player) player->isPlayed = false;
    followed = number % players.size();
    player = players[followed];
    player->isPlayed = true;
    yaw = player->Owner().Rotation().ToEuler().y;
    reach = distance;
}

void YardCamera::OnLateFrame() {
    if (DesktopInput::WentDown(Key::Tab)) Follow(followed + 1);
    if (!player) return;
    constexpr float Quickness = 4, Above = 2.1f, Ahead = 1.2f, Size = 0.3f;
    auto share = 1 - std::exp(-Quickness * Clock::Current().Delta());
    auto& object = player->Owner();
    auto aside = std::remainder(object.Rotation().ToEuler().y - yaw, 360.0f);
    yaw += aside * share;
    auto turn = Quaternion::FromEuler({0, yaw, 0});

    auto from = object.Position() + Vector3{0, Above, 0};
    auto way = turn * Vector3{0, height - Above, -distance};
    auto hit = Physics::Current().CastBall({from, Normalized(way), way.Length()}, Size);
    auto isWall = hit && !hit->collider->AttachedTo();
    auto free = isWall ? hit->distance : way.Length();
    // The camera moves closer at once, so that no wall hides the player, but moves away slowly.
    reach = free < reach ? free : reach + (free - reach) * share;
    auto place = from + Normalized(way) * reach;
    Owner().SetPosition(place);
    Owner().SetRotation(Quaternion::LookAlong(object.Position() + Vector3{0, Ahead, 0} - place));
}

void YardWeapons::Describe(TypeBuilder<YardWeapons>& type) { type.Field<&YardWeapons::weapons>(); }

void YardWeapons::OnStart() {
    Game::GameState::gunStore = this;
    Game::GameState::CurrentMission = 1;  // in mission 0, the HUD has no buttons to fight
    ownGun = Game::GameState::EquipedGunName.Get();
    if (!weapons.empty()) Game::GameState::EquipedGunName = weapons[0];
}

void YardWeapons::OnDestroy() { Game::GameState::EquipedGunName = ownGun; }

void YardWeapons::OnFrame() {
    if (DesktopInput::WentDown(Key::Enter)) {
        for (auto health : World().FindAll<Game::Health>())
            health->TakeDamage(10, Game::AttackType::Car, {}, false);
    }
    if (weapons.empty() || !DesktopInput::WentDown(Key::Tab)) return;
    taken = (taken + 1) % weapons.size();
    Game::GameState::EquipedGunName = weapons[taken];
}

void YardVideos::OnStart() {
    Game::ZQPluginsBinding::EndReview();
    Game::ZQPluginsBinding::videoPlayer = [](auto, const auto& ended) {
        ended(Game::ZQPluginsBinding::VideoEnd::Watched);
    };
}

void RegisterYardTypes(TypeRegistry& types) {
    types.InAssembly("Veltrane");
    AddComponent<YardCar>(types, "Yard.Car");
    AddComponent<YardWalker>(types, "Yard.Walker");
    AddComponent<YardDoll>(types, "Yard.Doll");
    AddComponent<YardCrowd>(types, "Yard.Crowd");
    AddComponent<YardWeapons>(types, "Yard.Weapons");
    AddComponent<YardVideos>(types, "Yard.Videos");
    AddComponent<YardCamera>(types, "Yard.Camera");
}
