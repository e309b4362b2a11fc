#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/canvas/Image.h"

namespace Game {

/// Confetti that falls over a window, fast and dense at first.
class Window_Confetti : public Component {
public:
    struct Confetti {
        bool used = false;
        WeakRef<Image> image;
        Vector2 anchoredPosition, moveAmount;  ///< in canvas units, and in canvas units per second
        float angle = 0, eulerSpeed = 0;       ///< degrees, and degrees per second
        float minimumY = 0;                    ///< anchoredPosition.y below which the piece disappears
        float moveSpeedMultiplier = 1;
        Vector2 initSizeDelta;
    };
    static void Describe(TypeBuilder<Window_Confetti>& type);

    Ref<Image> pfConfetti;  ///< the template that each piece is copied from
    std::vector<Color> colorArray;
    float SPAWN_TIMER_MAX = 0.033f;  ///< seconds until new pieces appear
    int32_t SPAWN_COUNT_MAX = 300;   ///< largest number of pieces at the same time
    Vector2 SIZE_RANGE{0.8f, 1.2f};

    std::vector<Confetti> confettiTab;
    float spawnTimer = 0, currentMoveSpeedMultiplier = 0;
    bool enableEmission = false;

    void Show(float duration);  ///< new pieces appear for `duration` seconds
    void StopParticles();

    void OnFrame() override;
    void OnDisable() override { StopParticles(); }

private:
    /// Returns an unused piece, or a new one if there is none. Null if the limit is reached.
    Confetti* TakeFree();
    void Spawn();
    static void Update(Confetti& piece, float delta);
    static void Release(Confetti& piece);

    double emissionEnd = 0;
};

}  // namespace Game
