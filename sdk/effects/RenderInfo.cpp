/*
 * Reads and changes colour and transparency through one interface, whatever draws the object. Of()
 * picks the implementation. UI groups and graphics pass changes straight to their component. For
 * meshes, each change goes through a PropertyBlock, which is written into materials that belong to
 * that one view.
 */
#include "sdk/effects/RenderInfo.h"

#include <algorithm>

#include "platform/core/EngineLog.h"
#include "platform/core/Errors.h"
#include "platform/core/Text.h"
#include "sdk/log/Log.h"

namespace Veltrane::Effects::Internal {

std::unique_ptr<RenderInfo> RenderInfo::Of(SceneObject& object) {
    if (auto group = object.Find<ElementGroup>()) return std::make_unique<CanvasGroupRenderInfo>(*group);
    if (auto graphic = object.Find<Graphic>()) return std::make_unique<GraphicRenderInfo>(*graphic);
    if (auto view = object.Find<MeshView>()) return std::make_unique<RendererRenderInfo>(view);
    Log::Error("Can't find matching renderer in this effect's object!");
    return nullptr;
}

// CanvasGroupRenderInfo

void CanvasGroupRenderInfo::SetColor(const platform::Color& value) {
    Log::ErrorFormat("Can't set color {0} for Canvas Group",
                     Format("RGBA({0}, {1}, {2}, {3})", value.red, value.green, value.blue, value.alpha));
}

void CanvasGroupRenderInfo::SetMaterialPropertyBlock(const PropertyBlock&) {
    Log::Error("CanvasGroup does not support batched rendering with property blocks");
}

PropertyBlock CanvasGroupRenderInfo::GetMaterialPropertyBlock() const {
    Log::Error("CanvasGroup does not support batched rendering with property blocks");
    return {};
}

// Returns a new default material instead of null, so that callers can read the result without a
// check.
std::shared_ptr<const Material> CanvasGroupRenderInfo::GetRenderingMaterial() const {
    Log::Error("Canvas Group does not support material sharing!");
    return std::make_shared<Material>();
}

void CanvasGroupRenderInfo::Disable() { Log::Warning("Could not disable renderer of CanvasGroup"); }
void CanvasGroupRenderInfo::Enable() { Log::Warning("Could not enable renderer of CanvasGroup"); }

// GraphicRenderInfo

void GraphicRenderInfo::SetAlpha(float value) {
    auto color = graphic->OwnColor();
    color.alpha = value;
    graphic->SetColor(color);
}

void GraphicRenderInfo::SetMaterialPropertyBlock(const PropertyBlock&) {
    EngineLog::Error("Ui renderers does not support batched rendering with property blocks");
}

PropertyBlock GraphicRenderInfo::GetMaterialPropertyBlock() const {
    EngineLog::Error("Ui renderers does not support batched rendering with property blocks");
    return {};
}

// The material is a snapshot made for this call. Later changes to the graphic don't reach it.
std::shared_ptr<const Material> GraphicRenderInfo::GetRenderingMaterial() const {
    auto material = std::make_shared<Material>();
    material->color = graphic->OwnColor();
    return material;
}

// RendererRenderInfo

RendererRenderInfo::RendererRenderInfo(MeshView* view) : view(view) {
    if (!view) throw ArgumentError("Given game object does not contain a valid Renderer! (go)");
    // Takes over the transparency that the mesh has now. Otherwise the first SetColor() would
    // write the block's default alpha of 1 into a half transparent material.
    block.alpha = Color().alpha;
}

// The alpha of the given colour has no effect, because the block's own alpha is written after the
// colour. With a block alpha of 1, setting (1, 0, 0, 0.5) gives opaque red.
void RendererRenderInfo::SetColor(const platform::Color& value) {
    auto changed = block;
    changed.color = value;
    SetMaterialPropertyBlock(changed);
}

void RendererRenderInfo::SetAlpha(float value) {
    auto changed = block;
    changed.alpha = value;
    SetMaterialPropertyBlock(changed);
}

void RendererRenderInfo::SetMaterialPropertyBlock(const PropertyBlock& newBlock) {
    block = newBlock;
    auto apply = [this](platform::Color& color) {
        if (block.color) color = *block.color;
        color.alpha = block.alpha;
    };
    // GetRenderingMaterial() falls back to the view's colour if there are no materials, so it has
    // to follow the block too.
    apply(view->color);
    auto& given = view->Shown()->materials;
    // Gives each material of the mesh a slot in the view. If the mesh has three materials and the
    // view one, slots 1 and 2 start empty and are filled with copies below.
    view->materials.resize(std::max(given.size(), view->materials.size()));
    for (size_t at = 0; at < view->materials.size(); ++at) {
        auto& worn = view->materials[at];
        if (!worn && at < given.size()) worn = std::make_shared<Material>(*given[at]);
        if (!worn) continue;
        // Copies a material that has other holders, so that their look doesn't change. A caller
        // that still keeps the result of GetRenderingMaterial() counts as a holder, and its
        // material stays as it was.
        if (worn.use_count() != 1) worn = std::make_shared<Material>(*worn);
        apply(worn->color);
        worn->isSeeThrough = block.alpha < 1;
    }
}

// The view's own materials come first, since they carry the applied block. The mesh's shared ones
// are used only until the first change.
std::shared_ptr<const Material> RendererRenderInfo::GetRenderingMaterial() const {
    if (!view->materials.empty() && view->materials.front()) return view->materials.front();
    auto& given = view->Shown()->materials;
    if (!given.empty() && given.front()) return given.front();
    auto material = std::make_shared<Material>();
    material->color = view->color;
    return material;
}

}  // namespace Veltrane::Effects::Internal
