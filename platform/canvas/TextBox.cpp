/*
 * Lays out a string in its rectangle, less the margins, and draws it letter by letter. Layout()
 * keeps its result until a setter calls Change() or the area or shown alignment differs from last
 * time, and Paint() draws from that result. LayoutSettings() serves the real layout as well as the
 * measuring methods, which switch some settings off for their trials. All of them take the font
 * from ShownFont().
 */
#include "platform/canvas/TextBox.h"

#include <algorithm>
#include <cmath>

#include "platform/core/TypeRegistry.h"

namespace platform {

void DescribeType(TypeBuilder<TextAlign>& type) {
    type.Row("Left", TextAlign::Left).Row("Center", TextAlign::Center).Row("Right", TextAlign::Right);
}

void DescribeType(TypeBuilder<TextLevel>& type) {
    type.Row("Top", TextLevel::Top).Row("Middle", TextLevel::Middle).Row("Bottom", TextLevel::Bottom);
}

void DescribeType(TypeBuilder<FontStyle>& type) {
    type.Row("Normal", FontStyle::Normal)
        .Row("Bold", FontStyle::Bold)
        .Row("Italic", FontStyle::Italic)
        .Row("BoldAndItalic", FontStyle::BoldAndItalic);
}

void TextBox::Describe(TypeBuilder<TextBox>& type) {
    type.Field<&TextBox::text>()
        .Field<&TextBox::font>()
        .Field<&TextBox::otherFonts>()
        .Field<&TextBox::fontSize>()
        .Field<&TextBox::smallestSize>()
        .Field<&TextBox::style>()
        .Field<&TextBox::lineSpacing>()
        .Field<&TextBox::align>()
        .Field<&TextBox::level>()
        .Field<&TextBox::margins>()
        .Field<&TextBox::rim>()
        .Field<&TextBox::rimColor>()
        .Field<&TextBox::wraps>()
        .Field<&TextBox::cutsOff>()
        .Field<&TextBox::fitsSize>()
        .Method("SetText", &TextBox::SetText);
}

// Layout() notices a new area or alignment by itself, but no other change. Whatever else affects
// the layout has to come through here, or the old letters stay.
void TextBox::Change() {
    isLaid = false;
    ChangeLook();
}

void TextBox::SetText(std::string value) {
    if (text == value) return;
    text = std::move(value);
    Change();
}

std::shared_ptr<Font> TextBox::ShownFont() const {
    auto first = font ? font : Font::Default();
    // The own font can be the joined font itself, which already contains the others. Joining it
    // again would add them twice.
    if (otherFonts.empty() || first == joined) return first;
    if (!joined) {
        auto all = otherFonts;
        all.insert(all.begin(), std::move(first));
        joined = Font::Join(std::move(all));
    }
    return joined;
}

void TextBox::SetFont(std::shared_ptr<Font> value) {
    if (font == value) return;
    font = std::move(value);
    // The joined font was built around the previous first font, so it is dropped, unless it is the
    // very font being set.
    if (font != joined) joined = nullptr;
    Change();
}

void TextBox::SetFontSize(int value) {
    if (fontSize == value) return;
    fontSize = value;
    Change();
}

TextAlign TextBox::ShownAlign() {
    if (align == TextAlign::Center || !Place().IsMirrored()) return align;
    return align == TextAlign::Left ? TextAlign::Right : TextAlign::Left;
}

Rect TextBox::Room() {
    auto area = Place().Area();
    auto& [left, bottom, right, top] = margins;
    // Mirroring exchanges the side margins, but the width stays the same. With an area from -100
    // to 100, left 10 and right 30, the text gets -90 to 70, or -70 to 90 if mirrored.
    return {area.x + (Place().IsMirrored() ? right : left), area.y + bottom, area.width - left - right,
            area.height - bottom - top};
}

void TextBox::SetWraps(bool value) {
    if (wraps == value) return;
    wraps = value;
    Change();
}

void TextBox::SetFitsSize(bool value, int smallest) {
    if (fitsSize == value && smallestSize == smallest) return;
    fitsSize = value;
    smallestSize = smallest;
    Change();
}

TextLayout::Settings TextBox::LayoutSettings(int size) {
    TextLayout::Settings settings;
    settings.size = std::max(size, 1);
    settings.style = style;
    settings.lineSpacing = lineSpacing;
    settings.wraps = wraps;
    settings.cutsOff = cutsOff;
    settings.align = ShownAlign();
    settings.level = level;
    return settings;
}

float TextBox::PreferredWidth() {
    auto settings = LayoutSettings(fontSize);
    // Without wrapping, the width doesn't depend on the rectangle, so an empty area will do. The
    // measure uses the full font size, even if fitsSize would shrink the text.
    settings.wraps = settings.cutsOff = false;
    return TextLayout::Of(text, *ShownFont(), settings, {}).width;
}

float TextBox::PreferredHeight() {
    auto settings = LayoutSettings(fontSize);
    // Text that is cut off would hide how much height is needed. The current width still counts,
    // because wrapping stays as it is set.
    settings.cutsOff = false;
    return TextLayout::Of(text, *ShownFont(), settings, Room()).height;
}

const TextLayout& TextBox::Layout() {
    auto area = Room();
    // The area is compared on each call, because the rectangle can change without a call of
    // Change().
    if (!isLaid || !(laidIn == area) || laidAlign != ShownAlign()) {
        laidSize = fitsSize ? FittingSize(area) : fontSize;
        layout = TextLayout::Of(text, *ShownFont(), LayoutSettings(laidSize), area);
        laidIn = area;
        laidAlign = ShownAlign();
        isLaid = true;
    }
    return layout;
}

int TextBox::FittingSize(const Rect& area) {
    auto fits = [&](int size) {
        auto settings = LayoutSettings(size);
        // A broken word or cut-off text could pass as fitting. This way, a word that is too long
        // makes the trial too wide, and a smaller size is tried.
        settings.breaksWords = settings.cutsOff = false;
        auto trial = TextLayout::Of(text, *ShownFont(), settings, area);
        return trial.width <= area.width && trial.height <= area.height;
    };
    // Binary search: sizes from tooLarge on are ruled out, and `smallest` is the best so far. From
    // 10 to 20, it tries 15 (fits), 18 (doesn't), 16 and 17 (both fit) and returns 17. The lower
    // limit itself is never tried, so it is returned even if the text doesn't fit.
    auto smallest = std::min(smallestSize, fontSize), tooLarge = fontSize + 1;
    while (tooLarge - smallest > 1) {
        auto middle = (smallest + tooLarge) / 2;
        (fits(middle) ? smallest : tooLarge) = middle;
    }
    return smallest;
}

void TextBox::Paint(Brush& brush) {
    auto& laid = Layout();
    auto shownFont = ShownFont();
    // Glyphs are requested in whole pixels of the screen, not in units: size 14 at 1.5 pixels per
    // unit gives 21. The lower limit of 1 covers sizes that round to 0.
    auto pixels =
        std::max(1, static_cast<int>(std::round(static_cast<float>(laidSize) * brush.PixelsPerUnit())));
    // A rim thinner than half a pixel rounds to 0 and isn't drawn.
    auto rimPixels = static_cast<int>(std::round(rim * brush.PixelsPerUnit()));
    for (auto& line : laid.lines) {
        // Skips lines that the brush doesn't reach. The strip extends one line height below and
        // above the baseline, to include the parts of letters that hang below it.
        if (!brush.Reaches({line.x, line.baseline - laid.lineHeight, line.width, 2 * laid.lineHeight}))
            continue;
        auto draw = [&](const Color& color, auto glyphOf) {
            for (auto i = line.first; i < line.end; ++i) {
                auto& letter = laid.letters[i];
                brush.DrawLetter({letter.x, line.baseline}, glyphOf(letter.character), color);
            }
        };
        // Draw all outlines before the letters, or they would cover neighbouring letters.
        if (rimPixels > 0) {
            draw(rimColor, [&](char32_t character) -> auto& {
                return shownFont->RimOf(character, pixels, style, rimPixels);
            });
        }
        draw(OwnColor(),
             [&](char32_t character) -> auto& { return shownFont->GlyphOf(character, pixels, style); });
    }
}

void RegisterTextBox(TypeRegistry& types) {
    types.Add<TextAlign>("Platform.TextAlign");
    types.Add<TextLevel>("Platform.TextLevel");
    types.Add<FontStyle>("Platform.FontStyle");
    AddComponent<TextBox, Graphic>(types, "Platform.TextBox");
}

}  // namespace platform
