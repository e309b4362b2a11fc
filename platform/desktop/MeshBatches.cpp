#include "platform/desktop/MeshBatches.h"

#include <algorithm>
#include <epoxy/gl.h>

#include "platform/render/MeshView.h"
#include "platform/render/SkinnedView.h"
#include "platform/scene/SceneObject.h"

namespace platform {
namespace {

std::array<float, 12> RowsOf(const Matrix4& pose) {
    auto& m = pose.m;
    return {m[0], m[4], m[8], m[12], m[1], m[5], m[9], m[13], m[2], m[6], m[10], m[14]};
}

bool IsMirrored(const Matrix4& pose) {
    auto& m = pose.m;
    return Dot({m[0], m[1], m[2]}, Cross({m[4], m[5], m[6]}, {m[8], m[9], m[10]})) < 0;
}

}  // namespace

DeviceTable::DeviceTable() : buffer(GraphicsObject::Kind::Buffer), texture(GraphicsObject::Kind::Texture) {
    Fill(nullptr, 0);
    glBindTexture(GL_TEXTURE_BUFFER, texture);
    glTexBuffer(GL_TEXTURE_BUFFER, GL_RGBA32F, buffer);
}

void DeviceTable::Fill(const void* rows, size_t bytes) {
    glBindBuffer(GL_TEXTURE_BUFFER, buffer);
    glBufferData(GL_TEXTURE_BUFFER, static_cast<GLsizeiptr>(bytes), rows, GL_STREAM_DRAW);
}

void DeviceTable::Bind(unsigned unit) const {
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_BUFFER, texture);
}

void MeshBatches::Gather(const Scenery& scenery, std::span<const Frustum> frustums) {
    ++frame;
    entries.DeleteExpired();
    seen.clear();
    items.clear();
    instances.clear();
    materials.clear();
    bones.clear();
    scenery.FindSeen(frustums, seen);
    for (auto& view : seen) Add(view);
    for (size_t frustum = 0; frustum < frustums.size(); ++frustum) SortSolid(solid[frustum], frustum);
    SortSolid(ground, 0);
    SortSolid(fading, 0);
    SortSolid(followed, 0);
    SortSolid(hidden, 0);
    SortSeeThrough();

    glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(instances.size() * sizeof(Instance)),
                 instances.data(), GL_STREAM_DRAW);
    materialTable.Fill(materials.data(), materials.size() * sizeof(PaintedMaterial));
    boneTable.Fill(bones.data(), bones.size() * sizeof(bones[0]));
    materialTable.Bind(0);
    boneTable.Bind(1);
}

void MeshBatches::Add(const SeenView& view) {
    auto& mesh = *view.mesh;
    auto& entry = entries.Of(mesh);
    entry.mesh.Take(*mesh);
    if (entry.mesh.All() == 0) return;

    auto& pose = view.view->Owner().ToWorld();
    auto isFollowed = view.share == 1 && view.view->IsFollowed();
    Item item{&entry.mesh,      {RowsOf(pose), 0, 0, view.share, view.view->staysBelow},
              view.distance,    view.seenBy,
              IsMirrored(pose), view.view->role == MeshView::Role::Ground,
              isFollowed,       false};
    item.instance.firstMaterial = MaterialsOf(*view.view, entry, item.isMixed);
    if (entry.mesh.HasSkin()) item.instance.firstBone = BonesOf(*view.view, *mesh);
    items.push_back(item);
    if (!isFollowed) return;
    constexpr float Shining = 0.45f;  // share of a hidden mesh's pixels that shine through nearer meshes
    item.seenBy &= 1;
    item.instance.share = Shining;
    items.push_back(item);
}

/// Puts the view's materials into the table `materials`, unless this frame's table already has them. Returns
/// the table row of the first material. Sets `isMixed` if the view makes solid parts of the mesh transparent,
/// or the other way round.
float MeshBatches::MaterialsOf(const MeshView& view, MeshEntry& entry, bool& isMixed) {
    auto first = static_cast<float>(materials.size() * PaintedMaterial::Rows);
    auto& given = entry.mesh.Materials();
    if (given.empty() && view.materials.empty()) {
        isMixed = view.color.alpha < 1;
        materials.emplace_back(view.color, isMixed);
        return first;
    }
    if (view.materials.empty()) {
        if (entry.frame != frame) {
            entry.frame = frame;
            entry.firstMaterial = first;
            materials.insert(materials.end(), given.begin(), given.end());
        }
        return entry.firstMaterial;
    }
    for (size_t at = 0; at < std::max(given.size(), view.materials.size()); ++at) {
        auto own = at < view.materials.size() ? view.materials[at].get() : nullptr;
        auto foreseen = at < given.size() ? given[at] : PaintedMaterial();
        materials.push_back(own ? PaintedMaterial(*own) : foreseen);
        isMixed |= materials.back().isSeeThrough != foreseen.isSeeThrough;
    }
    return first;
}

float MeshBatches::BonesOf(const MeshView& view, const Mesh& mesh) {
    auto first = static_cast<float>(bones.size() * 3);
    auto skinned = dynamic_cast<const SkinnedView*>(&view);
    for (size_t at = 0; at < mesh.toBones.size(); ++at) {
        auto bone = skinned && at < skinned->bones.size() ? skinned->bones[at].Get() : nullptr;
        bones.push_back(RowsOf(bone ? bone->ToWorld() * mesh.toBones[at] : view.Owner().ToWorld()));
    }
    return first;
}

/// Sorts objects with the same mesh from near to far, and the batches by their nearest object: pixels that
/// are hidden by a nearer object cost little.
void MeshBatches::SortSolid(std::vector<Batch>& batches, size_t frustum) {
    keys.clear();
    for (uint32_t at = 0; at < items.size(); ++at) {
        auto& item = items[at];
        auto isEmpty = !item.isMixed && item.mesh->Solid() == 0;
        if (item.seenBy >> frustum & 1 && !isEmpty && &BatchesFor(item, frustum) == &batches)
            keys.push_back({item.mesh, item.distance, at});
    }
    std::ranges::sort(keys, {}, [](auto& key) { return std::tuple(key.mesh, key.distance); });
    batches.clear();
    for (auto& key : keys) Append(batches, items[key.item], false);
    std::ranges::sort(batches, {}, &Batch::distance);
}

const std::vector<MeshBatches::Batch>& MeshBatches::BatchesFor(const Item& item, size_t frustum) const {
    if (frustum > 0) return solid[frustum];
    if (item.isFollowed) return item.instance.IsFading() ? hidden : followed;
    if (item.instance.IsFading()) return fading;
    return item.isGround ? ground : solid[0];
}

/// Sorts transparent meshes from far to near, because blending needs everything behind them to be drawn
/// already.
void MeshBatches::SortSeeThrough() {
    keys.clear();
    for (uint32_t at = 0; at < items.size(); ++at) {
        auto& item = items[at];
        auto hasAny = item.isMixed || item.mesh->Solid() < item.mesh->All();
        if (item.seenBy & 1 && hasAny && item.instance.IsMostlyShown())
            keys.push_back({item.mesh, item.distance, at});
    }
    std::ranges::sort(keys, std::greater(), &Key::distance);
    seeThrough.clear();
    for (auto& key : keys) Append(seeThrough, items[key.item], true);
}

/// Adds the item to the last batch if that has the same mesh, otherwise to a new batch.
void MeshBatches::Append(std::vector<Batch>& batches, const Item& item, bool isSeeThrough) {
    auto from = isSeeThrough && !item.isMixed ? item.mesh->Solid() : 0;
    auto to = isSeeThrough || item.isMixed ? item.mesh->All() : item.mesh->Solid();
    auto last = batches.empty() ? nullptr : &batches.back();
    if (!last || last->mesh != item.mesh || last->from != from || last->to != to ||
        last->isMirrored != item.isMirrored) {
        batches.push_back({item.mesh, instances.size(), 0, from, to, item.isMirrored, item.distance});
    }
    ++batches.back().instances;
    instances.push_back(item.instance);
}

void MeshBatches::Draw(const std::vector<Batch>& batches, bool isSkinned) const {
    glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer);
    for (auto& batch : batches) {
        if (batch.mesh->HasSkin() != isSkinned) continue;
        batch.mesh->Bind();
        auto start = batch.firstInstance * sizeof(Instance);
        for (unsigned part = 0; part < 4; ++part) {
            SetFloatAttribute(4 + part, 4, sizeof(Instance), start + part * 4 * sizeof(float));
            glVertexAttribDivisor(4 + part, 1);
        }
        glFrontFace(batch.isMirrored ? GL_CCW : GL_CW);
        glDrawElementsInstanced(
            GL_TRIANGLES, batch.to - batch.from, GL_UNSIGNED_INT,
            reinterpret_cast<const void*>(static_cast<size_t>(batch.from) * sizeof(uint32_t)),
            batch.instances);
    }
}

}  // namespace platform
