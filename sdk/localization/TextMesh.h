#pragma once

#include <memory>
#include <string>

#include "platform/canvas/TextLayout.h"
#include "platform/scene/Component.h"
#include "sdk/localization/LabelFitter.h"

namespace Veltrane::Localization {

/// A text in the 3D world, readable when looking along the object's forward axis. Its letters are a mesh,
/// which is shown by the MeshView of the same object. If there is no MeshView, it adds one.
class TextMesh : public Component {
public:
    static void Describe(TypeBuilder<TextMesh>& type);
    static constexpr float MetresPerPixel = 0.1f;  ///< size of a font pixel, if characterSize is 1

    std::string text;            ///< right-to-left text must be in drawing order, see BidiEngine
    std::shared_ptr<Font> font;  ///< if null, the default font is used
    /// In font pixels, see MetresPerPixel. If 0, LabelFitter::ReferenceFontSize is used.
    int32_t fontSize = 48;
    FontStyle fontStyle = FontStyle::Normal;
    float characterSize = 1;
    float lineSpacing = 1;
    TextAlign align = TextAlign::Center;  ///< relative to the object's position
    TextLevel level = TextLevel::Middle;
    Color color;
    bool supportRichText = true;  ///< tags such as <b> change the look and aren't shown

    std::shared_ptr<Font> ShownFont() const { return font ? font : Font::Default(); }
    int32_t ShownFontSize() const { return fontSize > 0 ? fontSize : LabelFitter::ReferenceFontSize; }
    void Update();  ///< rebuilds the mesh; call it after changing a member

    void OnEnable() override { Update(); }
};

}  // namespace Veltrane::Localization
