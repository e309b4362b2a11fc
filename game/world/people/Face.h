#pragma once

#include <array>

#include "game/base/Namespaces.h"
#include "platform/core/Ref.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Animator;
class ModelView;
class SkinnedView;
}  // namespace platform

namespace Game {

class Health;
class PlayerAI;

/// Shows a person's mood on his face, and lets him blink. Moves the model's parts "eyes", "brow_l", "brow_r",
/// "mouth" and "lip", but only while the camera is near enough to see them.
///
/// Also fades out a person who stands between the camera and the player, and the player himself when a wall
/// pushes the camera into his head.
class Face : public Component {
public:
    enum class Mood { Calm, Angry, Afraid, Hurt, Happy, Unconscious };
    static void Describe(TypeBuilder<Face>& type);

    Mood mood = Mood::Calm;  ///< the mood while nothing happens

    Mood Feeling() const;  ///< the mood at this moment

    void OnStart() override;
    void OnFrame() override;

private:
    /// The shape of a face. `eyes` is the height of the eyes and `width` the width of the mouth, as shares of
    /// the model's. `frown` is the angle in degrees by which the brows fall towards the nose. The others are
    /// in metres: `brows` and `corners` raise the brows and the corners of the mouth, `lip` lowers the lower
    /// lip.
    struct Look {
        float eyes = 1, width = 1, frown = 0, brows = 0, corners = 0, lip = 0;
        bool operator==(const Look&) const = default;
    };
    static Look LookOf(Mood mood);

    bool IsNear() const;
    void Think(double now);
    void NoticeBlows(double now);
    float WantedRoom() const;
    void FadeCarried();
    bool IsBlinking(double now);
    void ApproachWanted(float seconds);
    void FindParts();
    void Show(const Look& look);

    WeakRef<Health> health;
    WeakRef<PlayerAI> mind;
    WeakRef<Animator> animator;
    WeakRef<ModelView> model;
    WeakRef<SkinnedView> body;
    enum Part { Eyes, LeftBrow, RightBrow, Mouth, Lip, PartCount };
    struct Movable {
        WeakRef<SceneObject> object;
        Vector3 place;  ///< local position in a calm face
    };
    std::array<Movable, PartCount> parts;
    Look wanted, current, shown;
    bool isNear = false;
    float lastHealth = 0;
    double nextThought = 0, nextBlink = 0, painEnds = 0;
};
void DescribeType(TypeBuilder<Face::Mood>& type);

}  // namespace Game
