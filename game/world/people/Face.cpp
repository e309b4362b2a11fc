#include "game/world/people/Face.h"

#include <algorithm>
#include <cmath>

#include "game/base/FindWindow.h"
#include "game/base/GameState.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/people/ThirdPersonController.h"
#include "platform/animation/Animator.h"
#include "platform/core/TypeSource.h"
#include "platform/models/ModelView.h"
#include "platform/render/Camera.h"
#include "platform/render/Scenery.h"
#include "platform/render/SkinnedView.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

constexpr float Closed = 0.1f;  // height of closed eyes, as a share of open ones: a thin line

/// The mood that belongs to a state of the Animator.
Face::Mood MoodOf(std::string_view state) {
    using enum Face::Mood;
    static constexpr std::pair<std::string_view, Face::Mood> Moods[] = {
        {"Punch", Angry},       {"Punch2", Angry},          {"Kick", Angry},       {"Kick2", Angry},
        {"KickOut", Angry},     {"Swing", Angry},           {"Stab", Angry},       {"PistolAim", Angry},
        {"PistolShoot", Angry}, {"RifleAim", Angry},        {"RifleShoot", Angry}, {"HitFront", Hurt},
        {"HitBack", Hurt},      {"DieBackwards", Hurt},     {"DieForwards", Hurt}, {"GetKickedOut", Afraid},
        {"InAir", Afraid},      {"FearfulWalk", Afraid},    {"HandsUp", Afraid},   {"Dance", Happy},
        {"Wave", Happy},        {"FearfulRunning", Afraid}, {"Rise", Afraid}};
    auto found = std::ranges::find(Moods, state, &std::pair<std::string_view, Face::Mood>::first);
    return found == std::end(Moods) ? Calm : found->second;
}

bool HasJustWon() { return GameState::AreResultsShown && GameState::AreResultsWon; }

}  // namespace

void DescribeType(TypeBuilder<Face::Mood>& type) {
    type.Row("Calm", Face::Mood::Calm)
        .Row("Angry", Face::Mood::Angry)
        .Row("Afraid", Face::Mood::Afraid)
        .Row("Hurt", Face::Mood::Hurt)
        .Row("Happy", Face::Mood::Happy)
        .Row("Unconscious", Face::Mood::Unconscious);
}

void Face::Describe(TypeBuilder<Face>& type) { type.Field<&Face::mood>(); }

void Face::OnStart() {
    health = Find<Health>();
    mind = Find<PlayerAI>();
    animator = Find<Animator>();
    model = Find<ModelView>();
    if (health) lastHealth = health->currentHealth;
}

// Choosing the mood and the look that shows it

Face::Mood Face::Feeling() const {
    // Somebody killed by an explosion has no health left, but isDeath isn't set.
    if (health && (health->IsUnconscious() || health->currentHealth <= 0)) return Mood::Unconscious;
    if (World().Time().Time() < painEnds) return Mood::Hurt;
    for (auto layer : {0, 1, 2}) {
        if (!animator || (layer > 0 && animator->LayerWeight(layer) < 0.5f)) continue;
        if (auto felt = MoodOf(animator->State(layer)); felt != Mood::Calm) return felt;
    }
    auto isBot = mind && mind->isSetAsAi;
    if (isBot && mind->botType == PlayerAI::BotTypeEnum::Pedestrian &&
        (mind->forceRunning || mind->isfearful))
        return Mood::Afraid;
    if (isBot && mind->enemyTarget) return Mood::Angry;
    return mind && !isBot && HasJustWon() ? Mood::Happy : mood;
}

void Face::NoticeBlows(double now) {
    constexpr float Pain = 1;  // seconds for which the face shows a hit
    if (!health) return;
    if (health->currentHealth < lastHealth) painEnds = now + Pain;
    lastHealth = health->currentHealth;
}

Face::Look Face::LookOf(Mood mood) {
    switch (mood) {
        case Mood::Angry:
            return {.eyes = 0.74f, .frown = 20, .brows = -0.006f, .corners = -0.017f, .lip = 0.006f};
        case Mood::Afraid:
            return {.eyes = 1.25f,
                    .width = 0.72f,
                    .frown = -16,
                    .brows = 0.010f,
                    .corners = -0.016f,
                    .lip = 0.026f};
        case Mood::Hurt:
            return {.eyes = 0.22f,
                    .width = 1.15f,
                    .frown = 14,
                    .brows = -0.008f,
                    .corners = -0.015f,
                    .lip = 0.014f};
        case Mood::Happy:
            return {.eyes = 0.9f, .width = 1.25f, .brows = 0.006f, .corners = 0.007f, .lip = 0.016f};
        case Mood::Unconscious:
            return {.eyes = Closed, .frown = -8, .corners = -0.010f, .lip = 0.008f};
        default:
            return {};
    }
}

// Updating the face, and fading out people near the camera

bool Face::IsNear() const {
    constexpr float Readable = 14;  // metres from the camera up to which the face moves
    auto camera = Scenery::Current().CurrentCamera();
    return camera && (camera->Owner().Position() - Owner().Position()).Length() < Readable;
}

/// The value of MeshView::hiddenWithin for this person, in metres. It is large for somebody between the
/// camera and the player, so that he always fades out. Others fade out only close to the camera.
float Face::WantedRoom() const {
    // For the player, and for people who are farther from the camera than he is. If the camera came closer,
    // it would see the inside of the head.
    constexpr float Own = 0.9f;
    constexpr float Bystander = 2, Apart = 0.2f, Broad = 0.7f;
    constexpr float OfTheWay = 0.85f, Chest = 1;
    auto player = Player::Instance->Get();
    if (!player || !mind || !mind->isSetAsAi) return Own;
    auto eye = Scenery::Current().CurrentCamera()->Owner().Position();
    auto toPlayer = player->Owner().Position() - eye, toMe = Owner().Position() - eye;
    toPlayer.y = toMe.y = 0;
    if (toMe.Length() + Apart >= toPlayer.Length()) return Own;
    auto isBefore = Dot(toPlayer, toMe) > 0 && Cross(Normalized(toPlayer), toMe).Length() < Broad;
    if (!isBefore) return Bystander;
    auto way = (Owner().Position() + Vector3{0, Chest, 0} - eye).Length();
    return std::max(Bystander, OfTheWay * way);
}

/// Lets what the person carries fade together with his body.
void Face::FadeCarried() {
    auto hips = model ? model->Part("hips") : nullptr;
    if (!hips) return;
    for (auto view : hips->FindAllBelow<MeshView>(true)) view->fadesWith = body.Get();
}

/// Whether this is the player, who aims beside a wall: the camera comes so close then that his back and his
/// rifle would hide the target.
static bool HidesAim(const SceneObject& person, const MeshView& body) {
    constexpr float Close = 1.6f;  // metres between the camera and the player's body
    auto player = Player::Instance->Get();
    auto control = player ? player->thirdPersonController.Get() : nullptr;
    if (!control || !control->isAiming || &player->Owner() != &person) return false;
    auto eye = Scenery::Current().CurrentCamera()->Owner().Position();
    return (body.Around().center - eye).Length() < Close;
}

void Face::Think(double now) {
    constexpr float Between = 0.2f;  // seconds between two calls
    nextThought = now + Between;
    NoticeBlows(now);
    isNear = IsNear();
    if (!isNear) return;
    FindParts();
    if (body) {
        constexpr float Shadow = 0.35f;  // stays visible of a faded person, to show whether he strikes
        body->hiddenWithin = WantedRoom();
        body->fadedShare = Shadow;
        body->isInTheWay = HidesAim(Owner(), *body);
    }
    wanted = LookOf(Feeling());
}

/// Everybody blinks every two to six seconds. The position makes it a different moment for each person.
bool Face::IsBlinking(double now) {
    constexpr float Blink = 0.12f;  // seconds for which the eyes are closed
    if (now >= nextBlink + Blink) {
        auto chance = now * 1.618 + Owner().Position().x * 0.37;
        nextBlink = now + 2 + 4 * (chance - std::floor(chance));
    }
    return now >= nextBlink;
}

void Face::ApproachWanted(float seconds) {
    constexpr float Change = 0.08f;  // seconds; the smaller, the faster the face changes
    auto share = std::min(1.0f, seconds / Change);
    for (auto part : {&Look::eyes, &Look::width, &Look::frown, &Look::brows, &Look::corners, &Look::lip}) {
        auto missing = wanted.*part - current.*part;
        current.*part = std::abs(missing) < 1e-4f ? wanted.*part : current.*part + missing * share;
    }
}

void Face::OnFrame() {
    auto& time = World().Time();
    if (time.Time() >= nextThought) Think(time.Time());
    if (!isNear) return;
    // In each frame, because he may take something new into his hand.
    if (body && body->IsFaded()) FadeCarried();
    ApproachWanted(time.Delta());
    auto look = current;
    if (IsBlinking(time.Time())) look.eyes = Closed;
    if (look != shown) Show(look);
}

void Face::FindParts() {
    if (!body) body = Owner().FindBelow<SkinnedView>();
    static constexpr std::string_view Names[] = {"eyes", "brow_l", "brow_r", "mouth", "lip"};
    for (size_t part = 0; part < parts.size(); ++part) {
        if (parts[part].object || !model) continue;
        auto object = model->Part(Names[part]);
        if (!object) continue;
        parts[part] = {object, object->LocalPosition()};
        shown = {};
    }
}

void Face::Show(const Look& look) {
    shown = look;
    auto move = [&](Part part, float up, float width, float height, float turn) {
        auto object = parts[part].object.Get();
        if (!object) return;
        object->SetLocalPosition(parts[part].place + Vector3{0, up, 0});
        object->SetLocalScale({width, height, 1});
        object->SetLocalEuler({0, 0, turn});
    };
    move(Eyes, 0, 1, look.eyes, 0);
    move(LeftBrow, look.brows, 1, 1, -look.frown);
    move(RightBrow, look.brows, 1, 1, look.frown);
    move(Mouth, look.corners, look.width, 1, 0);
    move(Lip, -look.lip, look.width, 1, 0);
}

void RegisterFace(TypeRegistry& types) {
    types.Add<Face::Mood>("Game.Face.Mood");
    AddComponent<Face>(types, "Game.Face");
}

}  // namespace Game
