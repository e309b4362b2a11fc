#pragma once

#include "platform/scene/SceneObject.h"
#include "sdk/localization/LocalizedLabelController.h"
#include "sdk/localization/TextMesh.h"

namespace Veltrane::Localization {

/// Gives the text mesh beside it a text in the player's language, shrunk to a size in the world.
class LocalizedTextMesh : public Component, public LocalizedLabelController {
public:
    static void Describe(TypeBuilder<LocalizedTextMesh>& type);

    float MaxWidth() const { return maximumWidth; }  ///< in metres
    void SetMaxWidth(float value);
    float MaxHeight() const { return maximumHeight; }
    void SetMaxHeight(float value);
    void SetFont(std::shared_ptr<Font> font);
    bool AlwaysApplyBiDi() const { return false; }
    void SetAlwaysApplyBiDi(bool) {}

    void OnEnable() override;
    void OnDestroy() override { StopShowing(); }

private:
    bool Initialize();

    bool IsShown() const override { return mesh && IsActive(); }
    LabelLook Look() const override;
    std::shared_ptr<Font> DrawnFont() const override { return mesh->ShownFont(); }
    void DrawWithFont(std::shared_ptr<Font> font) override { mesh->font = std::move(font); }
    void ApplyScale(float scale) override { mesh->characterSize = defaultCharacterScale * scale; }
    void ShowVisualText(std::string text) override;
    Object* Context() const override { return &Owner(); }

    float maximumWidth = 0, maximumHeight = 0;
    float defaultCharacterScale = 0;  ///< 0: the mesh's own, as below
    int32_t defaultFontSize = 0;
    FontStyle defaultFontStyle = FontStyle::Normal;  ///< normal: the mesh's own
    Ref<TextMesh> mesh;
};

}  // namespace Veltrane::Localization
