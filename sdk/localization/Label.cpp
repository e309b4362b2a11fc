/*
 * Joins a text box, which draws, to LocalizedLabelController, which decides what to show. The
 * controller reads the box and style through Look() and answers through ShowVisualText(),
 * DrawWithFont() and ApplyScale(). Setters such as SetSupportRichText() store a value and mark the
 * label dirty. The first OnEnable() saves the scene's font size and wrapping before fitting
 * overwrites them.
 */
#include "sdk/localization/Label.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/core/Text.h"
#include "sdk/localization/DescribeTextForms.h"
#include "sdk/localization/RichText.h"
#include "sdk/util/ParseAmount.h"

namespace Veltrane::UI {

using Localization::RichText;

template <class T>
T LabelContent<T>::Content() const {
    if constexpr (std::is_same_v<T, std::string>) {
        return ContentText();
    } else if constexpr (std::is_integral_v<T>) {
        auto number = ParseInteger(ContentText());
        // Text that isn't a number or doesn't fit into T reads as 0: "3000000000" gives 0 as
        // int32_t.
        return number && std::in_range<T>(*number) ? T(*number) : 0;
    } else {
        return T(Utility::ParseAmount(ContentText()).value_or(0));
    }
}

template <class T>
void LabelContent<T>::SetContent(const T& content) {
    if constexpr (std::is_same_v<T, std::string>) {
        SetContentText(content);
    } else {
        SetContentText(NumberText(content));
    }
}

// The member functions are defined in this file, so each value type that Label inherits needs its
// instantiation here, or linking fails.
template class LabelContent<std::string>;
template class LabelContent<int32_t>;
template class LabelContent<float>;

Label::Label() { SetFeelsTouches(false); }

void Label::Describe(TypeBuilder<Label>& type) {
    DescribeText(type);
    Localization::DescribeTextForms<std::string>(type);
    type.Field<&Label::fitToTransform>()
        .Field<&Label::supportRichText>()
        .Field<&Label::defaultFontSize>()
        .Method("SetDefaultFontSize", &Label::SetDefaultFontSize)
        .Method("SetFont", &Label::SetFont);
}

void Label::OnEnable() {
    LiteralTextBox::OnEnable();
    if (!isInitialized) Initialize();
    UpdateIfDirty();
}

void Label::Initialize() {
    isInitialized = true;
    // Must happen before StartShowing(): once ApplyScale() has changed the font size, the full
    // size can't be read from the text box any more.
    if (defaultFontSize == 0) defaultFontSize = FontSize();
    size = Room().Size();
    // Read before DivideWork(), which turns wrapping off while fitToTransform is set. The setting
    // is needed again if fitToTransform is switched off later.
    wrapsByItself = Wraps();
    DivideWork();
    // The scene may have set only the text of the base class TextBox, and no translation key. Show that text
    // literally.
    auto isPlain = LocalizedStringKey().empty() && !UseNonLocalizedTextInput();
    if (isPlain && !Text().empty()) SetTextDirectly(Text());
    resizes = Place().Resized.Add([this] {
        size = Room().Size();
        MarkDirty();
    });
    StartShowing(ShownFont());
}

void Label::OnDestroy() {
    resizes.Disconnect();
    StopShowing();
}

void Label::SetDefaultFontSize(int32_t value) {
    if (defaultFontSize == value) return;
    defaultFontSize = value;
    MarkDirty();
}

void Label::SetFitToTransform(bool value) {
    if (fitToTransform == value) return;
    fitToTransform = value;
    // Before Initialize(), wrapsByItself doesn't hold the scene's setting yet, and DivideWork()
    // would overwrite that setting before it has been read.
    if (isInitialized) DivideWork();
    MarkDirty();
}

void Label::ShowAsTyped(std::string visualText) {
    isTypedInto = true;
    // Cleared first, so that DivideWork(), called by SetFitToTransform(), can't turn wrapping on
    // again. SetWraps() is still needed below, because SetFitToTransform() returns early if the
    // value doesn't change.
    wrapsByItself = false;
    SetFitToTransform(false);
    SetWraps(false);
    SetFitsSize(false);
    // Goes straight to the text box, because ShowVisualText() ignores its text once isTypedInto is
    // set.
    TextBox::SetText(std::move(visualText));
}

/// If fitToTransform is set, LabelFitter breaks lines and chooses the font size. The text box must not do it
/// too.
void Label::DivideWork() {
    SetWraps(wrapsByItself && !fitToTransform);
    if (fitToTransform) SetFitsSize(false);
}

void Label::SetSupportRichText(bool value) {
    if (supportRichText == value) return;
    supportRichText = value;
    MarkDirty();
}

void Label::SetFont(std::shared_ptr<Font> value) {
    // If the label's own font lacks letters, a replacement is shown. Setting the own font again must not
    // remove the replacement.
    auto isOwn = value && value == InitialFont();
    if (isOwn || value == ShownFont()) return;
    TextBox::SetFont(std::move(value));
    SetInitialFont(ShownFont());
}

void Label::Paint(Brush& brush) {
    if (!supportRichText) return TextBox::Paint(brush);
    auto font = ShownFont();
    TextLayout::Settings settings{.size = FontSize(),
                                  .style = Style(),
                                  .lineSpacing = LineSpacing(),
                                  .wraps = Wraps(),
                                  .align = ShownAlign(),
                                  .level = Level()};
    // How far the text is shrunk: 30 instead of 40 gives 0.75. The lower limit of 1 prevents a
    // division by zero.
    auto scale = float(FontSize()) / float(std::max(defaultFontSize, 1));
    auto letters = RichText::Layout(Text(), true, *font, settings, Room(), OwnColor(), scale);
    auto rim = static_cast<int>(std::round(Rim() * brush.PixelsPerUnit()));
    auto draw = [&](bool isRim) {
        for (auto& [character, pen, look] : letters) {
            auto pixels = std::max(1, int(std::round(float(look.size) * brush.PixelsPerUnit())));
            auto& glyph = isRim ? font->RimOf(character, pixels, look.style, rim)
                                : font->GlyphOf(character, pixels, look.style);
            brush.DrawLetter(pen, glyph, isRim ? RimColor() : look.color);
        }
    };
    if (rim > 0) draw(true);  // outlines first, below all letters
    draw(false);
}

float Label::PreferredWidth() {
    if (supportRichText) return PreferredSize().x;
    auto own = TextBox::PreferredWidth();
    return fitToTransform ? std::max(PreferredSize().x, own) : own;
}

float Label::PreferredHeight() {
    if (supportRichText) return PreferredSize().y;
    auto own = TextBox::PreferredHeight();
    return fitToTransform ? std::max(PreferredSize().y, own) : own;
}

Localization::LabelLook Label::Look() const {
    // Passes the full font size, not the current one, so that each fitting starts afresh.
    // Otherwise a text shrunk from 40 to 30 could never grow back.
    return {.maximumWidth = size.x,
            .maximumHeight = size.y,
            .fontSize = defaultFontSize,
            .fontStyle = Style(),
            .lineSpacing = LineSpacing(),
            .resize = fitToTransform,
            .wrapsAtWidth = Wraps(),
            .supportRichText = supportRichText};
}

void Label::ApplyScale(float scale) { SetFontSize(int(std::floor(float(defaultFontSize) * scale))); }

void RegisterLabel(TypeRegistry& types) { AddComponent<Label, TextBox>(types, "Veltrane.UI.Label"); }

}  // namespace Veltrane::UI
