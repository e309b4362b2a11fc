#pragma once

#include <cstdint>
#include <limits>
#include <string_view>

#include "platform/render/Mesh.h"
#include "platform/scene/Component.h"

namespace platform {

class Clock;
class Scenery;

/// Shows a mesh at its object's pose.
class MeshView : public Component {
public:
    static void Describe(TypeBuilder<MeshView>& type);

    /// Where shadows are dear, only the ground shows any, and only those of what stands still.
    enum class Role : uint8_t { Moving, Still, Ground };

    Shape shape = Shape::Box;
    Color color;                          ///< of all that has no material
    std::shared_ptr<const Mesh> mesh;     ///< in place of the shape
    std::shared_ptr<const Mesh> farMesh;  ///< from afar, its lower level of detail; empty: none
    float farFrom = 40;                   ///< metres from the camera
    float goneFrom = std::numeric_limits<float>::infinity();  ///< beyond, nothing is shown
    float roomFor = 0;        ///< metres before the camera that it leaves free
    bool isInTheWay = false;  ///< of what the camera follows: it thins out as if it were too near
    float leftOver = 0;       ///< share of it that can still be seen shortly before that
    float presence = 1;       ///< share of it that shows, of what appears or vanishes slowly
    bool isFollowed = false;  ///< what hides it lets it shine through: the player must see himself
    Bounds
        whole;  ///< in the world, of what it is a part of: all that share these change their looks together
    Role role = Role::Moving;
    std::vector<std::shared_ptr<Material>> materials;  ///< worn in place of the mesh's of the same number

    const std::shared_ptr<const Mesh>& Shown() const { return mesh ? mesh : Mesh::Of(shape); }
    virtual Bounds Around() const;  ///< in the world
    /// Whether its solid triangles stand between two places, seen from either side.
    bool IsBetween(const Vector3& a, const Vector3& b) const;

    size_t WornCount() const;
    const Material* Worn(size_t at) const;  ///< its own, else the mesh's; may be none

    /// For a change that only this view shows: copies what it shares with others first. None without one of
    /// this name.
    Material* OwnMaterial(std::string_view name);

    /// For dents and the like: what is shown, copied first when others show it, too. Count its version up
    /// after a change.
    Mesh& OwnMesh();

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Scenery;

    enum class Look : uint8_t { Full, Simple, None };
    /// It takes some metres more to lose a look than to keep it, or who stands at the border sees it flicker.
    Look LookFrom(float distance, float detail) const;
    /// A look that changes before the player's eyes makes room for the next one within a moment; what was out
    /// of sight has the right one at once. Gives the share of the new one.
    float ChangeLook(Look next, bool isOnScreen, const Clock& clock);
    const std::shared_ptr<const Mesh>& ShownAs(Look asked) const;
    /// What comes too near the camera thins out and vanishes. Gives how much is left of it.
    float MakeRoom(float distance, const Clock& clock);

    Look look = Look::Full, lookBefore = Look::Full;
    double lookSince = 0;     ///< when the one began to make room for the other
    uint64_t unseenFrom = 0;  ///< the first frame in which it counts as out of sight
    bool makesRoom = false;
    double roomSince = -1;          ///< when that changed
    std::shared_ptr<Mesh> ownMesh;  ///< the same as mesh while that is this view's alone
    Scenery* scenery = nullptr;     ///< that it is part of
    size_t place = 0;               ///< among its meshes
};

}  // namespace platform
