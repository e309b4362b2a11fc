#pragma once

#include <memory>
#include <string>

#include "platform/canvas/TextLayout.h"
#include "platform/scene/Component.h"
#include "sdk/localization/LabelFitter.h"

namespace Veltrane::Localization {

/// A text that stands in the world, read along the object's forward axis. Its letters are surfaces of the
/// mesh view beside it, which it adds when there is none. Texts arrive in visual order.
class TextMesh : public Component {
public:
    static void Describe(TypeBuilder<TextMesh>& type);
    static constexpr float MetresPerPixel = 0.1f;  ///< of the font, at character size 1

    std::string text;
    std::shared_ptr<Font> font;  ///< none: the default one
    int32_t fontSize = 48;       ///< pixels that letters are made of; 0: the font's own size
    FontStyle fontStyle = FontStyle::Normal;
    float characterSize = 1;
    float lineSpacing = 1;
    TextAlign align = TextAlign::Center;  ///< to the object's position
    TextLevel level = TextLevel::Middle;
    Color color;
    bool supportRichText = true;  ///< tags direct the look instead of being shown

    std::shared_ptr<Font> ShownFont() const { return font ? font : Font::Default(); }
    int32_t ShownFontSize() const { return fontSize > 0 ? fontSize : LabelFitter::FontOwnSize; }
    void Update();  ///< after changes

    void OnEnable() override { Update(); }
};

}  // namespace Veltrane::Localization
