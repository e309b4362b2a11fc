#pragma once

#include "platform/scene/SceneObject.h"
#include "sdk/localization/LocalizedLabelController.h"
#include "sdk/localization/TextMesh.h"

namespace Veltrane::Localization {

/// Shows a translated text in the 3D world, with the TextMesh of the same object. Shrinks the text if it is
/// larger than the maximum width or height.
class LocalizedTextMesh : public Component, public LocalizedLabelController {
public:
    static void Describe(TypeBuilder<LocalizedTextMesh>& type);

    float MaxWidth() const {
        return maximumWidth;
    }  ///< metres; at 0, the text is shrunk until it is invisible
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
    float defaultCharacterScale = 0;                 ///< if 0, the scale of the TextMesh is used
    int32_t defaultFontSize = 0;                     ///< if 0, the font size of the TextMesh is used
    FontStyle defaultFontStyle = FontStyle::Normal;  ///< if Normal, the style of the TextMesh is used
    Ref<TextMesh> mesh;
};

}  // namespace Veltrane::Localization
