#include "game/shell/windows/Window_Confetti.h"

#include <algorithm>
#include <cmath>

#include "game/base/Pick.h"
#include "platform/core/Clock.h"
#include "platform/core/Random.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

constexpr float FirstSpeed = 9;

/// Lowers a speed multiplier towards 1, the normal speed, by `share` of the difference. Aims at 0.95, because
/// it would approach 1 without ever reaching it.
void Calm(float& speed, float share) {
    if (speed > 1) speed += (0.95f - speed) * std::clamp(share, 0.0f, 1.0f);
}

}  // namespace

void Window_Confetti::Describe(TypeBuilder<Window_Confetti>& type) {
    type.Field<&Window_Confetti::pfConfetti>()
        .Field<&Window_Confetti::colorArray>()
        .Field<&Window_Confetti::SPAWN_TIMER_MAX>()
        .Field<&Window_Confetti::SPAWN_COUNT_MAX>()
        .Field<&Window_Confetti::SIZE_RANGE>()
        .Method("Show", &Window_Confetti::Show)
        .Method("StopParticles", &Window_Confetti::StopParticles);
}

void Window_Confetti::Show(float duration) {
    if (enableEmission) return;
    currentMoveSpeedMultiplier = FirstSpeed;
    enableEmission = true;
    emissionEnd = Clock::Current().Time() + duration;
    SetEnabled(true);
}

void Window_Confetti::StopParticles() {
    enableEmission = false;
    for (auto& piece : confettiTab) {
        if (!piece.used) continue;
        piece.image->Place().SetSize(piece.initSizeDelta);
        Release(piece);
    }
}

void Window_Confetti::Release(Confetti& piece) {
    piece.used = false;
    piece.image->Owner().SetActive(false);
}

void Window_Confetti::OnFrame() {
    auto delta = Clock::Current().Delta();
    bool isAnyUsed = false;
    for (auto& piece : confettiTab) {
        if (piece.used) Update(piece, delta);
        isAnyUsed |= piece.used;
    }
    if (enableEmission && Clock::Current().Time() >= emissionEnd) enableEmission = false;
    if (enableEmission) {
        spawnTimer -= delta;
        if (spawnTimer <= 0) {
            spawnTimer += SPAWN_TIMER_MAX;
            for (auto count = std::ceil(currentMoveSpeedMultiplier); count > 0; --count) Spawn();
        }
    } else if (!isAnyUsed) {
        SetEnabled(false);
    }
    Calm(currentMoveSpeedMultiplier, 2 * delta);
}

Window_Confetti::Confetti* Window_Confetti::TakeFree() {
    auto free = std::ranges::find(confettiTab, false, &Confetti::used);
    if (free != confettiTab.end()) return &*free;
    if (!pfConfetti || static_cast<int32_t>(confettiTab.size()) >= SPAWN_COUNT_MAX) return nullptr;
    auto image = World().Copy(pfConfetti->Owner(), &Owner())->Find<Image>();
    auto& piece = confettiTab.emplace_back();
    piece.image = image;
    piece.initSizeDelta = image->Place().Size();
    return &piece;
}

void Window_Confetti::Spawn() {
    auto piece = TakeFree();
    if (!piece) return;
    auto& random = Random::Current();
    auto size = Rectangle::Of(Owner()).Size();
    piece->used = true;
    piece->anchoredPosition = {random.Range(-size.x / 2, size.x / 2), size.y / 2};
    piece->minimumY = -size.y / 2;
    piece->moveSpeedMultiplier = currentMoveSpeedMultiplier;
    piece->moveAmount = {0, random.Range(-450.0f, -300.0f)};
    piece->angle = random.Range(0.0f, 360.0f);
    piece->eulerSpeed = random.Range(100.0f, 200.0f) * (random.Unit() < 0.5f ? -1.0f : 1.0f);
    auto& place = piece->image->Place();
    place.SetSize(piece->initSizeDelta * random.Range(SIZE_RANGE.x, SIZE_RANGE.y));
    place.SetAnchoredPosition(piece->anchoredPosition);
    piece->image->Owner().SetLocalEuler({0, 0, piece->angle});
    if (!colorArray.empty()) piece->image->SetColor(Pick(colorArray));
    piece->image->Owner().SetActive(true);
}

void Window_Confetti::Update(Confetti& piece, float delta) {
    piece.anchoredPosition = piece.anchoredPosition + piece.moveAmount * (piece.moveSpeedMultiplier * delta);
    Calm(piece.moveSpeedMultiplier, 2.5f * delta);
    piece.moveSpeedMultiplier = std::max(piece.moveSpeedMultiplier, 1.0f);
    piece.angle += piece.eulerSpeed * delta;
    piece.image->Place().SetAnchoredPosition(piece.anchoredPosition);
    piece.image->Owner().SetLocalEuler({0, 0, piece.angle});
    if (piece.anchoredPosition.y < piece.minimumY) Release(piece);
}

void RegisterWindow_Confetti(TypeRegistry& types) {
    AddComponent<Window_Confetti>(types, "Game.Window_Confetti");
}

}  // namespace Game
