/*
 * Turns a label's key or literal text into what is drawn, and does so again after changes. The
 * setters store their values and end in MarkDirty(), which calls UpdateIfDirty(). That method
 * translates the text, changes its case, chooses a font, fits the text to the label and hands the
 * result to the drawing methods of the derived class. While there is no initial font or the label
 * isn't shown, the dirty flag stays set, and a later UpdateIfDirty() does the work.
 */
#include "sdk/localization/LocalizedLabelController.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/json/Exceptions.h"
#include "sdk/localization/BidiEngine.h"
#include "sdk/localization/CompositeText.h"
#include "sdk/localization/LocalizationConfigNode.h"
#include "sdk/log/Log.h"
#include "sdk/util/FontUtility.h"

namespace Veltrane::Localization {
namespace {

/// The font's line height at LabelFitter::ReferenceFontSize, plus its offset from the configuration. Fonts
/// without a configuration get one additional pixel as a reserve, so that their texts don't become too large
/// for the label's box.
float RealLineHeight(const Font& font) {
    // A height of 40 becomes 41 without a configuration entry, and 38 with an entry whose offset
    // is -2.
    auto height = font.LineHeight(LabelFitter::ReferenceFontSize);
    if (!Core::Config) return height + 1;
    using Node = Configuration::LocalizationConfigNode;
    auto node = Core::Config->GetConfigNode<Node>();
    auto configured =
        std::ranges::find(node->fontsConfiguration, font.Name(), &Configuration::FontConfiguration::fontName);
    return height + (configured == node->fontsConfiguration.end() ? 1 : configured->lineHeightOffset);
}

/// Returns the characters that are drawn for the text, to check whether a font has them. They differ from the
/// text if it has Arabic letters, which are replaced by their joined forms.
std::string AsDrawn(const std::string& text) {
    return Utility::TextUtility::IsAnyCharacterRightToLeft(text) ? Bidi::BidiEngine::LogicalToVisual(text)
                                                                 : text;
}

}  // namespace

void DescribeType(TypeBuilder<WrapMode>& type) {
    type.Row("NotAllowed", WrapMode::NotAllowed).Row("Allowed", WrapMode::Allowed);
}

// The font has to be there before the language is followed, because updates are skipped while
// initialFont is null.
void LocalizedLabelController::StartShowing(std::shared_ptr<Font> ownFont) {
    initialFont = std::move(ownFont);
    usingReplacementFont = false;
    language.Begin();
}

// Setting the text and its parameters

std::string LocalizedLabelController::TextOrEmpty(const NullableString& text, std::string_view kind) const {
    if (!text) {
        Log::WriteFormat(Severity::Warning, 0, Context(),
                         "Setting null reference as a {0}. Make sure this was intended!", kind);
    }
    return text.value_or("");
}

// Key and mode are set before SetParameters(), whose MarkDirty() then runs one update that sees
// all the new values. Called without parameters, it keeps the previous ones; ReplaceParameters({})
// removes them.
void LocalizedLabelController::SetText(const NullableString& key,
                                       const std::vector<std::string>& newParameters) {
    localizedStringKey = TextOrEmpty(key, "key");
    useNonLocalizedTextInput = false;
    SetParameters(newParameters);
}

void LocalizedLabelController::SetTextDirectly(const NullableString& text,
                                               const std::vector<std::string>& newParameters) {
    nonLocalizedText = TextOrEmpty(text, "text");
    useNonLocalizedTextInput = true;
    SetParameters(newParameters);
}

void LocalizedLabelController::SetParameter(int32_t index, std::string value) {
    if (index < 0) {
        Exceptions::Throw(ArgumentError("Index has to be greater than 0"));
        return;
    }
    // Setting index 2 in a list of one grows it to three, with an empty text at index 1.
    if (size_t(index) >= parameters.size()) parameters.resize(size_t(index) + 1);
    parameters[size_t(index)] = std::move(value);
    MarkDirty();
}

// Setting {"x"} over {"a", "b", "c"} gives {"x", "b", "c"}. The list must be grown before the
// copy, which doesn't add elements itself.
void LocalizedLabelController::SetParameters(const std::vector<std::string>& first) {
    if (parameters.size() < first.size()) parameters.resize(first.size());
    std::ranges::copy(first, parameters.begin());
    MarkDirty();
}

void LocalizedLabelController::ReplaceParameters(std::vector<std::string> all) {
    parameters = std::move(all);
    MarkDirty();
}

// Without parameters, the text isn't treated as a format, so a literal with braces is returned
// unchanged. Literals don't need the service.
std::string LocalizedLabelController::TranslatedText(ILocalizationService* service) const {
    if (useNonLocalizedTextInput) {
        return parameters.empty() ? nonLocalizedText : ComposeText(nonLocalizedText, parameters);
    }
    if (!service)
        return Core::IsInitialized() ? localizedStringKey : "";  // the key isn't shown while the SDK starts
    return parameters.empty() ? service->GetString(localizedStringKey)
                              : service->GetStringFormat(localizedStringKey, parameters);
}

// Updating the shown text

void LocalizedLabelController::MarkDirty() {
    isDirty = true;
    UpdateIfDirty();
}

void LocalizedLabelController::UpdateIfDirty() {
    // Returning here keeps isDirty, so no change is forgotten while the label is hidden.
    if (!isDirty || !initialFont || !IsShown()) return;
    isDirty = false;
    auto service = LanguageFollower::ReadyService();
    auto active = service ? service->ActiveLanguage() : nullptr;
    auto culture = active ? active->CultureInfo() : Utility::TextUtility::CurrentCulture();
    // The case is changed after the parameters are inserted, so it applies to them too. It comes
    // before the font choice, because other letters may need another font.
    auto text = Utility::TextUtility::ToCase(TranslatedText(service), caseFormat, culture);
    ChooseFont(text, service);

    // Read after ChooseFont(), which may have switched the font: measuring with the previous one
    // would give wrong sizes.
    auto look = Look();
    auto font = DrawnFont();
    LabelFitter fitter(text, *font, look, RealLineHeight(*font));
    float scale = 1;
    // Abridging takes precedence over resizing, and the scale then stays 1.
    if (abridges) {
        fitter.Abridge(maxWrapLines);
    } else if (look.resize) {
        scale = fitter.Fit(wrapMode == WrapMode::Allowed, maxWrapLines);
    } else if (look.wrapsAtWidth) {
        fitter.WrapRightToLeftAtWidth();
    }
    // Stored before the drawing methods are called, so they can already use PreferredSize().
    preferredSize = fitter.Size();
    ApplyScale(scale);
    ShowVisualText(fitter.VisualText());
    UpdatedInternal();
}

void LocalizedLabelController::ChooseFont(const std::string& text, ILocalizationService* service) {
    // An empty text needs no letters, so the current font stays.
    if (text.empty()) return;
    auto active = service ? service->ActiveLanguage() : nullptr;
    auto followsLanguage = active && (!useNonLocalizedTextInput || useLanguageFontForNonLocalized);
    // Both checks start from initialFont and not from the drawn font, so the label can return to
    // its own font once that one suffices.
    auto font = followsLanguage ? service->ValidateFontForCurrentLanguage(initialFont)
                                : Utility::FontUtility::ValidateText(initialFont, AsDrawn(text));
    if (font == DrawnFont()) return;
    // Set before the signal, so handlers see the new state, while DrawnFont() is still the
    // previous font.
    usingReplacementFont = font != initialFont;
    FontChanged.Raise(*this);
    DrawWithFont(std::move(font));
}

void RegisterLocalizedLabelController(TypeRegistry& types) {
    types.Add<WrapMode>("Veltrane.Localization.WrapMode");
}

}  // namespace Veltrane::Localization
