#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/canvas/Image.h"

namespace Game {

/// Coloured paper that falls over a window: many and fast at first, then slower.
class Window_Confetti : public Component {
public:
    struct Confetti {
        bool used = false;
        WeakRef<Image> image;
        Vector2 anchoredPosition, moveAmount;  ///< units, and units per second
        float angle = 0, eulerSpeed = 0;       ///< degrees, and degrees per second
        float minimumY = 0;                    ///< where it is gone
        float moveSpeedMultiplier = 1;
        Vector2 initSizeDelta;
    };
    static void Describe(TypeBuilder<Window_Confetti>& type);

    Ref<Image> pfConfetti;  ///< copied for each piece
    std::vector<Color> colorArray;
    float SPAWN_TIMER_MAX = 0.033f;  ///< seconds
    int32_t SPAWN_COUNT_MAX = 300;   ///< pieces at a time
    Vector2 SIZE_RANGE{0.8f, 1.2f};

    std::vector<Confetti> confettiTab;
    float spawnTimer = 0, currentMoveSpeedMultiplier = 0;
    bool enableEmission = false;

    void Show(float duration);  ///< seconds
    void StopParticles();

    void OnFrame() override;
    void OnDisable() override { StopParticles(); }

private:
    Confetti* TakeFree();  ///< made when first needed; none when all are falling
    void Spawn();
    static void Update(Confetti& piece, float delta);
    static void Release(Confetti& piece);

    double emissionEnd = 0;
};

}  // namespace Game
