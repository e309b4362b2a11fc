#pragma once

#include <string>

#include "platform/canvas/Graphic.h"
#include "platform/canvas/TextLayout.h"

namespace platform {

/// Shows a text on a canvas. For scripts like Arabic, the text must already be in visual order, with the
/// right form of each letter.
class TextBox : public Graphic {
public:
    static void Describe(TypeBuilder<TextBox>& type);

    const std::string& Text() const { return text; }
    virtual void SetText(std::string value);
    /// The text box's own font or, if it has none, the default font. Letters that this font lacks come from
    /// `otherFonts`.
    std::shared_ptr<Font> ShownFont() const;
    virtual void SetFont(std::shared_ptr<Font> value);

    int FontSize() const { return fontSize; }  ///< in the canvas's units
    void SetFontSize(int value);
    FontStyle Style() const { return style; }
    float LineSpacing() const { return lineSpacing; }  ///< as a factor of the font's line height
    TextAlign Align() const { return align; }
    TextLevel Level() const { return level; }
    TextAlign ShownAlign();  ///< like Align(), but on a mirrored screen left and right are exchanged
    /// The part of its rectangle that lies within the margins.
    Rect Room();
    float Rim() const { return rim; }  ///< width of the outline around each letter, in the canvas's units
    const Color& RimColor() const { return rimColor; }

    bool Wraps() const { return wraps; }
    void SetWraps(bool value);
    /// If set, a text that is too large is drawn smaller: in the largest size from `smallest` to FontSize()
    /// that fits into Room().
    void SetFitsSize(bool value, int smallest = 10);

    virtual float PreferredWidth();   ///< width of the widest line, without wrapping
    virtual float PreferredHeight();  ///< height of all lines at the current width
    const TextLayout& Layout();       ///< place of each letter relative to the pivot, for example for a caret

    void Paint(Brush& brush) override;

private:
    TextLayout::Settings LayoutSettings(int size);
    int FittingSize(const Rect& area);
    void Change();

    std::string text;
    std::shared_ptr<Font> font;
    std::vector<std::shared_ptr<Font>> otherFonts;
    mutable std::shared_ptr<Font> joined;  ///< the font together with `otherFonts`; made on first use
    int fontSize = 24, smallestSize = 10;
    FontStyle style = FontStyle::Normal;
    float lineSpacing = 1;
    TextAlign align = TextAlign::Left;
    TextLevel level = TextLevel::Top;
    Vector4 margins;  ///< left, bottom, right, top, in the canvas's units
    float rim = 0;
    Color rimColor{0, 0, 0, 1};
    bool wraps = true, fitsSize = false;
    bool cutsOff = false;  ///< lines that don't fit into the height are left out

    TextLayout layout;
    Rect laidIn;  ///< Room() when `layout` was made; after a change, `layout` is made again
    TextAlign laidAlign = TextAlign::Left;
    int laidSize = 0;
    bool isLaid = false;
};

}  // namespace platform
