#pragma once

#include <span>
#include <vector>

#include "platform/desktop/DeviceMesh.h"
#include "platform/render/Scenery.h"

namespace platform {

/// Rows of four numbers that a shader looks up.
class DeviceTable {
public:
    DeviceTable();
    void Fill(const void* rows, size_t bytes);
    void Bind(unsigned unit) const;

private:
    GraphicsName buffer, texture;
};

/// What a frame draws, sorted so that each kind of mesh takes one draw call.
class MeshBatches {
public:
    /// Looks through all sights at once: the first is the camera's, the others those of shadows.
    void Gather(const Scenery& scenery, std::span<const Sight> sights);

    /// With its shader in use; the nearest ones come first. The tables are bound to units 0 and 1.
    void DrawSolid(size_t sight, bool isSkinned) const { Draw(solid[sight], isSkinned); }
    void DrawGround() const { Draw(ground, false); }  ///< for the camera, after what hides much of it
    bool AnyFades() const { return !fading.empty(); }
    void DrawFading(bool isSkinned) const { Draw(fading, isSkinned); }          ///< for the camera, in part
    void DrawSeeThrough(bool isSkinned) const { Draw(seeThrough, isSkinned); }  ///< the nearest ones last
    bool AnyFollowed() const { return !followed.empty(); }
    /// What the player follows, for the camera and after the rest: in part where it is hidden, then as a
    /// whole.
    void DrawHidden(bool isSkinned) const { Draw(hidden, isSkinned); }
    void DrawFollowed(bool isSkinned) const { Draw(followed, isSkinned); }

private:
    struct Kind {
        DeviceMesh mesh;
        uint64_t frame = 0;       ///< in which its materials were put into the table
        float firstMaterial = 0;  ///< there, for all that wear what the mesh comes with
    };
    struct Instance {
        std::array<float, 12> pose;  ///< by rows
        float firstMaterial = 0, firstBone = 0;
        float share = 1;  ///< see SeenView
        bool IsFading() const { return share != 1; }
        bool IsMostlyShown() const { return share > 0.5f || (share < 0 && share > -0.5f); }
    };
    struct Item {  // a view that can be seen
        const DeviceMesh* mesh;
        Instance instance;
        float distance;
        uint32_t seenBy;
        bool isMirrored;
        bool isGround;
        bool isFollowed;
        bool isMixed;  ///< wears see-through materials in other places than its mesh foresees
    };
    struct Batch {
        const DeviceMesh* mesh;
        size_t firstInstance;
        int instances, from, to;  ///< its indices
        bool isMirrored;
        float distance;  ///< of the nearest
    };
    struct Key {
        const DeviceMesh* mesh;
        float distance;
        uint32_t item;
    };

    void Add(const SeenView& view);
    float MaterialsOf(const MeshView& view, Kind& kind, bool& isMixed);
    float BonesOf(const MeshView& view, const Mesh& mesh);
    void SortSolid(std::vector<Batch>& batches, size_t sight);
    const std::vector<Batch>& BatchesFor(const Item& item, size_t sight) const;
    void SortSeeThrough();
    void Append(std::vector<Batch>& batches, const Item& item, bool isSeeThrough);
    void Draw(const std::vector<Batch>& batches, bool isSkinned) const;

    DeviceCopies<const Mesh, Kind> kinds;
    uint64_t frame = 0;
    std::vector<SeenView> seen;
    std::vector<Item> items;
    std::vector<Key> keys;
    std::vector<Instance> instances;
    std::vector<PaintedMaterial> materials;
    std::vector<std::array<float, 12>> bones;
    std::array<std::vector<Batch>, 3> solid;
    std::vector<Batch> ground, fading, seeThrough, followed, hidden;
    GraphicsName instanceBuffer{GraphicsName::Kind::Buffer};
    DeviceTable materialTable, boneTable;
};

}  // namespace platform
