#pragma once

#include <string>

#include "platform/canvas/Graphic.h"
#include "platform/canvas/TextLayout.h"

namespace platform {

/// A text on a canvas. Texts arrive already shaped and in visual order.
class TextBox : public Graphic {
public:
    static void Describe(TypeBuilder<TextBox>& type);

    const std::string& Text() const { return text; }
    virtual void SetText(std::string value);
    /// The default one without one of its own; with others that are asked for letters that it lacks.
    std::shared_ptr<Font> ShownFont() const;
    virtual void SetFont(std::shared_ptr<Font> value);

    int FontSize() const { return fontSize; }  ///< in the canvas's units
    void SetFontSize(int value);
    FontStyle Style() const { return style; }
    float LineSpacing() const { return lineSpacing; }  ///< of the font's line height
    TextAlign Align() const { return align; }
    TextLevel Level() const { return level; }
    TextAlign ShownAlign();  ///< the other way round on a mirrored screen
    /// The part of its rectangle that lies within the margins.
    Rect Room();
    float Rim() const { return rim; }  ///< around each letter, in the canvas's units
    const Color& RimColor() const { return rimColor; }

    bool Wraps() const { return wraps; }
    void SetWraps(bool value);
    /// Takes the largest size from the smallest one up to the font size with which everything finds room.
    void SetFitsSize(bool value, int smallest = 10);

    virtual float PreferredWidth();   ///< of its widest line, when nothing is wrapped
    virtual float PreferredHeight();  ///< in its present width
    const TextLayout& Layout();       ///< seen from the pivot; for carets and selections

    void Paint(Brush& brush) override;

private:
    TextLayout::Manner Manner(int size);
    int FittingSize(const Rect& area);
    void Change();

    std::string text;
    std::shared_ptr<Font> font;
    std::vector<std::shared_ptr<Font>> otherFonts;
    mutable std::shared_ptr<Font> joined;  ///< of them all, made when it is first asked for
    int fontSize = 24, smallestSize = 10;
    FontStyle style = FontStyle::Normal;
    float lineSpacing = 1;
    TextAlign align = TextAlign::Left;
    TextLevel level = TextLevel::Top;
    Vector4 margins;  ///< left, bottom, right, top
    float rim = 0;
    Color rimColor{0, 0, 0, 1};
    bool wraps = true, fitsSize = false;
    bool cutsOff = false;  ///< lines that find no room in the height are left out

    TextLayout layout;
    Rect laidIn;  ///< the area that the layout is for
    TextAlign laidAlign = TextAlign::Left;
    int laidSize = 0;
    bool isLaid = false;
};

}  // namespace platform
