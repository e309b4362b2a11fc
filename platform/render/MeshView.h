#pragma once

#include <cstdint>
#include <limits>
#include <string_view>

#include "platform/render/Mesh.h"
#include "platform/scene/Component.h"

namespace platform {

class Clock;
class Scenery;

/// Shows a mesh at the position, rotation and scale of its object.
class MeshView : public Component {
public:
    static void Describe(TypeBuilder<MeshView>& type);

    /// At PictureQuality::Low, only Still meshes throw shadows, and only Ground meshes show them, where their
    /// material has Finish::Ground.
    enum class Role : uint8_t { Moving, Still, Ground };

    Shape shape = Shape::Box;
    Color color;                          ///< used if neither the view nor the mesh has materials
    std::shared_ptr<const Mesh> mesh;     ///< shown instead of `shape`, unless null
    std::shared_ptr<const Mesh> farMesh;  ///< a simpler mesh for a distant camera; null: always the full one
    float farFrom = 40;                   ///< metres at which farMesh takes over; half of it at low quality
    /// Metres from the camera at which the mesh disappears.
    float goneFrom = std::numeric_limits<float>::infinity();
    /// Metres. The mesh is hidden while its distance from the camera is smaller, so that it doesn't block the
    /// view. 0: it is never hidden.
    float hiddenWithin = 0;
    /// The game sets this while the mesh hides what the camera follows. The mesh then fades until only
    /// `fadedShare` of its pixels is left.
    bool isInTheWay = false;
    /// Share of the pixels that stay visible when the mesh has faded. It has no effect nearer than
    /// `hiddenWithin`, where the mesh is always invisible.
    float fadedShare = 0;
    /// If set, this mesh fades exactly as that one does, and its own `hiddenWithin`, `isInTheWay` and
    /// `fadedShare` have no effect. For example, what a person carries fades with his body.
    WeakRef<MeshView> fadesWith;
    /// Height in the world, in metres. While the mesh is in the way, the part below this height stays
    /// visible: it shows where an obstacle stands. Reset to Nowhere when the whole mesh is visible again.
    float staysBelow = Nowhere;
    static constexpr float Nowhere = -10000;
    float presence = 1;  ///< share of the pixels that are drawn, to let an object appear or vanish slowly
    /// For a part of a larger object, such as a house: the object's bounds in the world. The distance to them
    /// selects the level of detail, so that all parts change at the same time. Radius 0: the view's own
    /// bounds.
    Bounds wholeBounds;
    Role role = Role::Moving;
    /// Materials that replace those of the mesh with the same indices. Null entries keep the mesh's material.
    std::vector<std::shared_ptr<Material>> materials;

    const std::shared_ptr<const Mesh>& Shown() const { return mesh ? mesh : Mesh::Of(shape); }
    virtual Bounds Around() const;  ///< the bounds in the world
    /// Whether it belongs to the player or his vehicle: its object is in Scenery::followed, or below such an
    /// object.
    bool IsFollowed() const;
    /// Whether the mesh fades out or has faded, because it is too near the camera or in its way.
    bool IsFaded() const { return isFadingOut; }
    /// Whether the straight line from `a` to `b` crosses an opaque triangle of the mesh, from either side.
    bool IsBetween(const Vector3& a, const Vector3& b) const { return FreeShare(a, b) < 1; }
    /// The share of the straight line from `a` to `b` up to the first opaque triangle; 1 if there is none.
    float FreeShare(const Vector3& a, const Vector3& b) const;

    size_t MaterialCount() const;  ///< of the view or the mesh, whichever has more
    /// The material with this index: the view's own if there is one, otherwise the mesh's. Can be null.
    const Material* MaterialAt(size_t at) const;

    /// The material of this name, to change it for this view only: a shared material is copied first. Null if
    /// the view has no material of this name.
    Material* OwnMaterial(std::string_view name);

    /// The mesh, to deform it for this view only, for example with dents: the first call makes a copy.
    /// Increase its `version` after each change.
    Mesh& OwnMesh();

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Scenery;

    enum class Look : uint8_t { Full, Simple, None };  ///< levels of detail
    /// Returns the level of detail for a distance from the camera. A simpler mesh is kept until the camera is
    /// a little nearer than the limit, otherwise the mesh would flicker there.
    Look LookFrom(float distance, float detail) const;
    /// Sets the level of detail. On the screen, the new mesh fades in while the old one fades out; outside,
    /// it changes at once. Returns the share of the pixels that show the new mesh.
    float ChangeLook(Look next, bool isOnScreen, const Clock& clock);
    const std::shared_ptr<const Mesh>& ShownAs(Look asked) const;
    /// Fades the mesh out while it is too near the camera or in its way. Returns the share of the pixels to
    /// draw.
    float FadeNearCamera(float distance, const Clock& clock);

    Look look = Look::Full, lookBefore = Look::Full;
    double lookSince = 0;  ///< when `look` began to replace `lookBefore`, in seconds
    /// Number of the first frame in which ChangeLook() changes the mesh without fading, because the view
    /// wasn't on the screen in the frame before.
    uint64_t unseenFrom = 0;
    bool isFadingOut = false;       ///< the mesh fades out or has faded, see FadeNearCamera()
    double fadeSince = -1;          ///< when isFadingOut last changed, in seconds; -1: never
    std::shared_ptr<Mesh> ownMesh;  ///< the copy made by OwnMesh(); equal to `mesh` while it is shown
    Scenery* scenery = nullptr;     ///< the scenery that lists this view; set when it is enabled
    size_t place = 0;               ///< index in the scenery's `meshes`
};
void DescribeType(TypeBuilder<MeshView::Role>& type);

}  // namespace platform
