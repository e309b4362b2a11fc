#pragma once

#include <memory>
#include <optional>

#include "platform/canvas/ElementGroup.h"
#include "platform/canvas/Graphic.h"
#include "platform/render/MeshView.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Effects::Internal {

/// Changes to the look of one mesh that don't affect other meshes with the same materials.
struct PropertyBlock {
    std::optional<platform::Color> color;  ///< if empty, the material's colour is used
    float alpha = 1;
};

/// Common access to the colour and transparency of UI groups, UI graphics and meshes. A call that the kind of
/// object doesn't support only logs a message.
class RenderInfo {
public:
    /// Returns access to the object's ElementGroup or, if it has none, to its Graphic, or else to its
    /// MeshView. Logs an error and returns null if the object has none of the three.
    static std::unique_ptr<RenderInfo> Of(SceneObject& object);

    virtual ~RenderInfo() = default;
    virtual platform::Color Color() const = 0;
    virtual void SetColor(const platform::Color& value) = 0;
    virtual float Alpha() const = 0;
    virtual void SetAlpha(float value) = 0;
    virtual bool SupportsPropertyBlock() const = 0;
    virtual void SetMaterialPropertyBlock(const PropertyBlock& block) = 0;
    virtual PropertyBlock GetMaterialPropertyBlock() const = 0;
    virtual std::shared_ptr<const Material> GetRenderingMaterial() const = 0;
    virtual void Disable() = 0;
    virtual void Enable() = 0;
};

class CanvasGroupRenderInfo : public RenderInfo {
public:
    explicit CanvasGroupRenderInfo(ElementGroup& group) : group(&group) {}
    platform::Color Color() const override { return {}; }
    void SetColor(const platform::Color& value) override;
    float Alpha() const override { return group->Alpha(); }
    void SetAlpha(float value) override { group->SetAlpha(value); }
    bool SupportsPropertyBlock() const override { return false; }
    void SetMaterialPropertyBlock(const PropertyBlock& block) override;
    PropertyBlock GetMaterialPropertyBlock() const override;
    std::shared_ptr<const Material> GetRenderingMaterial() const override;
    void Disable() override;
    void Enable() override;

private:
    Ref<ElementGroup> group;
};

class GraphicRenderInfo : public RenderInfo {
public:
    explicit GraphicRenderInfo(Graphic& graphic) : graphic(&graphic) {}
    platform::Color Color() const override { return graphic->OwnColor(); }
    void SetColor(const platform::Color& value) override { graphic->SetColor(value); }
    float Alpha() const override { return graphic->OwnColor().alpha; }
    void SetAlpha(float value) override;
    bool SupportsPropertyBlock() const override { return false; }
    void SetMaterialPropertyBlock(const PropertyBlock& block) override;
    PropertyBlock GetMaterialPropertyBlock() const override;
    std::shared_ptr<const Material> GetRenderingMaterial() const override;
    void Disable() override { graphic->SetEnabled(false); }
    void Enable() override { graphic->SetEnabled(true); }

private:
    Ref<Graphic> graphic;
};

class RendererRenderInfo : public RenderInfo {
public:
    explicit RendererRenderInfo(MeshView* view);  ///< throws ArgumentError if null
    platform::Color Color() const override { return GetRenderingMaterial()->color; }
    void SetColor(const platform::Color& value) override;
    float Alpha() const override { return block.alpha; }
    void SetAlpha(float value) override;
    bool SupportsPropertyBlock() const override { return true; }
    void SetMaterialPropertyBlock(const PropertyBlock& block) override;
    PropertyBlock GetMaterialPropertyBlock() const override { return block; }
    /// The first material of the mesh.
    std::shared_ptr<const Material> GetRenderingMaterial() const override;
    void Disable() override { view->SetEnabled(false); }
    void Enable() override { view->SetEnabled(true); }

private:
    Ref<MeshView> view;
    PropertyBlock block;
};

}  // namespace Veltrane::Effects::Internal
