#pragma once

#include <span>
#include <vector>

#include "platform/desktop/DeviceMesh.h"
#include "platform/render/Scenery.h"

namespace platform {

/// A table on the graphics card, whose rows of four floats a shader reads by index.
class DeviceTable {
public:
    DeviceTable();
    void Fill(const void* rows, size_t bytes);
    void Bind(unsigned unit) const;  ///< binds the table to a texture unit

private:
    GraphicsObject buffer, texture;
};

/// Collects the visible meshes of a frame and draws them in batches: all objects with the same mesh take one
/// draw call.
class MeshBatches {
public:
    /// Finds what to draw in this frame. The first frustum is the camera's, the others are those of shadow
    /// maps. Also binds the tables of materials and bones to the texture units 0 and 1, for the shaders.
    void Gather(const Scenery& scenery, std::span<const Frustum> frustums);

    // Activate a shader before calling the functions below. If `isSkinned` is true, they draw only meshes
    // with bones, otherwise only meshes without bones.

    /// Draws the solid triangles inside a frustum, from near to far. `frustum` is its index in Gather().
    void DrawSolid(size_t frustum, bool isSkinned) const { Draw(solid[frustum], isSkinned); }
    /// Draws meshes with MeshView::Role::Ground, for the camera. Call it after the other solid meshes: they
    /// hide much of the ground, and hidden pixels cost little.
    void DrawGround() const { Draw(ground, false); }
    bool AnyFades() const { return !fading.empty(); }
    /// Draws the meshes that are fading in or out, for the camera. Use a shader with MeshShading::fades,
    /// which leaves out some of the pixels.
    void DrawFading(bool isSkinned) const { Draw(fading, isSkinned); }
    /// Draws the transparent triangles, from far to near.
    void DrawSeeThrough(bool isSkinned) const { Draw(seeThrough, isSkinned); }
    bool AnyFollowed() const { return !followed.empty(); }
    /// Lets the player's body or vehicle (Scenery::followed) shine through the meshes that hide it, by
    /// drawing some of its pixels. Call it after DrawSolid() and DrawFading(), with a depth test that passes
    /// only hidden pixels. Then call DrawFollowed().
    void DrawHidden(bool isSkinned) const { Draw(hidden, isSkinned); }
    /// Draws all pixels of the same meshes. Use the normal depth test, which leaves out hidden pixels.
    void DrawFollowed(bool isSkinned) const { Draw(followed, isSkinned); }

private:
    struct MeshEntry {  // a mesh on the graphics card, and where its materials are in the table
        DeviceMesh mesh;
        uint64_t frame = 0;  ///< the last frame in which its materials were put into the table
        /// Table row of the mesh's first material, for views without materials of their own.
        float firstMaterial = 0;
    };
    struct Instance {
        std::array<float, 12> pose;  ///< the first three rows of the matrix from the object to the world
        float firstMaterial = 0, firstBone = 0;
        /// Share of the pixels that are drawn. A negative share -s means the pixels that a share s leaves
        /// out.
        float share = 1;
        float staysBelow = 0;  ///< see MeshView::staysBelow
        bool IsFading() const { return share != 1; }
        bool IsMostlyShown() const { return share > 0.5f || (share < 0 && share > -0.5f); }
    };
    struct Item {  // a visible object with its mesh
        const DeviceMesh* mesh;
        Instance instance;
        float distance;
        uint32_t seenBy;
        bool isMirrored;
        bool isGround;
        bool isFollowed;
        /// Set if the object's own materials are transparent where the mesh's are solid, or the other way
        /// round. All triangles are then drawn with the solid meshes and again with the transparent ones.
        /// Each time, the shader skips the triangles that don't belong there.
        bool isMixed;
    };
    struct Batch {  // objects with the same mesh, for one draw call
        const DeviceMesh* mesh;
        size_t firstInstance;
        int instances, from, to;  ///< from, to: the range of the mesh's indices
        bool isMirrored;
        float distance;  ///< metres from the camera to the nearest object
    };
    struct Key {
        const DeviceMesh* mesh;
        float distance;
        uint32_t item;
    };

    void Add(const SeenView& view);
    float MaterialsOf(const MeshView& view, MeshEntry& entry, bool& isMixed);
    float BonesOf(const MeshView& view, const Mesh& mesh);
    void SortSolid(std::vector<Batch>& batches, size_t frustum);
    const std::vector<Batch>& BatchesFor(const Item& item, size_t frustum) const;
    void SortSeeThrough();
    void Append(std::vector<Batch>& batches, const Item& item, bool isSeeThrough);
    void Draw(const std::vector<Batch>& batches, bool isSkinned) const;

    DeviceCopies<const Mesh, MeshEntry> entries;
    uint64_t frame = 0;
    std::vector<SeenView> seen;
    std::vector<Item> items;
    std::vector<Key> keys;
    std::vector<Instance> instances;
    std::vector<PaintedMaterial> materials;
    std::vector<std::array<float, 12>> bones;
    std::array<std::vector<Batch>, 3> solid;
    std::vector<Batch> ground, fading, seeThrough, followed, hidden;
    GraphicsObject instanceBuffer{GraphicsObject::Kind::Buffer};
    DeviceTable materialTable, boneTable;
};

}  // namespace platform
