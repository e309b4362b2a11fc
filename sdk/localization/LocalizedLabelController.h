#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/json/TextUtility.h"
#include "sdk/localization/LabelFitter.h"
#include "sdk/localization/LanguageFollower.h"

namespace Veltrane::Localization {

/// Whether a text that is too wide may be wrapped into several lines, so that it has to be shrunk less.
enum class WrapMode : int32_t { NotAllowed = 0, Allowed = 1 };
void DescribeType(TypeBuilder<WrapMode>& type);

/// Prepares the text of a label. Derived classes draw it, for example Label and LocalizedTextMesh:
///
///     label.SetText("race_won", {"3", "250"});     // a translation with {0} and {1}
///     label.SetTextDirectly("Veltrane");           // a literal text
///
/// The text is translated again when the language changes. It is shrunk and wrapped to fit into the label.
/// Right-to-left text is converted to drawing order, see BidiEngine. All this is only done when something has
/// changed and the label is visible. Literal texts are always shown, translations only after the SDK has
/// started.
class LocalizedLabelController {
public:
    LocalizedLabelController(const LocalizedLabelController&) = delete;
    LocalizedLabelController& operator=(const LocalizedLabelController&) = delete;
    virtual ~LocalizedLabelController() = default;

    void SetText(const NullableString& localizedStringKey, const std::vector<std::string>& parameters = {});
    void SetTextDirectly(const NullableString& text, const std::vector<std::string>& parameters = {});

    /// Replaces one parameter. If there are fewer than `index`, the missing ones before it become empty.
    void SetParameter(int32_t index, std::string value);
    /// Replaces the first parameters and keeps the others.
    void SetParameters(const std::vector<std::string>& first);
    const std::vector<std::string>& Parameters() const { return parameters; }
    void ReplaceParameters(std::vector<std::string> all);

    const std::string& LocalizedStringKey() const { return localizedStringKey; }
    /// Sets the key for translated texts. A label that shows a literal text continues to show it.
    void SetLocalizedStringKey(const std::string& key) { Set(localizedStringKey, key); }
    /// LocaleKey() and SetLocaleKey() are older names of the functions above.
    const std::string& LocaleKey() const { return LocalizedStringKey(); }
    void SetLocaleKey(const std::string& key) { SetLocalizedStringKey(key); }
    bool UseNonLocalizedTextInput() const { return useNonLocalizedTextInput; }
    void SetUseNonLocalizedTextInput(bool value) { Set(useNonLocalizedTextInput, value); }
    bool UseLanguageFontForNonLocalized() const { return useLanguageFontForNonLocalized; }
    /// If set, a literal text is drawn with a font that supports the whole active language, like
    /// translations. Otherwise, the font only needs to have the characters of this text.
    void SetUseLanguageFontForNonLocalized(bool value) { Set(useLanguageFontForNonLocalized, value); }
    WrapMode Wrapping() const { return wrapMode; }
    void SetWrapping(WrapMode value) { Set(wrapMode, value); }
    int32_t MaxWrapLines() const { return maxWrapLines; }
    void SetMaxWrapLines(int32_t value) { Set(maxWrapLines, value); }  ///< 0 allows any number of lines
    /// Whether a text that doesn't fit is cut off after MaxWrapLines(), instead of being shrunk.
    bool Abridges() const { return abridges; }
    void SetAbridges(bool value) { Set(abridges, value); }
    Utility::TextCaseFormat CaseFormat() const { return caseFormat; }
    void SetCaseFormat(Utility::TextCaseFormat value) { Set(caseFormat, value); }

    const std::shared_ptr<Font>& InitialFont() const { return initialFont; }
    /// True if the text is drawn with another font, because InitialFont() lacks letters of the text or of the
    /// active language.
    bool UsingReplacementFont() const { return usingReplacementFont; }
    bool RegisteredInLocalizationService() const { return language.RegisteredInLocalizationService(); }

    /// Has no effect, because right-to-left text is always converted to drawing order. It only remains
    /// because older scenes and callers set it.
    bool AlwaysApplyBiDi() const { return alwaysApplyBiDi; }
    void SetAlwaysApplyBiDi(bool value) { Set(alwaysApplyBiDi, value); }

    void MarkDirty();
    void UpdateIfDirty();

    /// Raised just before the text is drawn with another font.
    Signal<LocalizedLabelController&> FontChanged;

protected:
    LocalizedLabelController() = default;
    template <class T>
    static void DescribeText(TypeBuilder<T>& type);

    /// Derived classes call it once, when they are ready to draw. `ownFont` becomes InitialFont().
    void StartShowing(std::shared_ptr<Font> ownFont);
    void StopShowing() { language.End(); }
    void SetInitialFont(std::shared_ptr<Font> font) { Set(initialFont, std::move(font)); }
    Vector2 PreferredSize() const { return preferredSize; }  ///< size of the text before it is shrunk

    // Derived classes implement these methods to draw the text
    virtual bool IsShown() const = 0;
    virtual LabelLook Look() const = 0;
    virtual std::shared_ptr<Font> DrawnFont() const = 0;
    virtual void DrawWithFont(std::shared_ptr<Font> font) = 0;
    virtual void ApplyScale(float scale) = 0;  ///< 1 is the full size, smaller values shrink the text
    virtual void ShowVisualText(std::string text) = 0;
    virtual void UpdatedInternal() {}     ///< called after each update of the shown text
    virtual Object* Context() const = 0;  ///< the object to which log messages refer

private:
    template <class T, class Value>
    void Set(T& field, Value&& value) {
        if (field == value) return;
        field = std::forward<Value>(value);
        MarkDirty();
    }
    std::string TextOrEmpty(const NullableString& text, std::string_view kind) const;
    std::string TranslatedText(ILocalizationService* service) const;
    void ChooseFont(const std::string& text, ILocalizationService* service);

    WrapMode wrapMode = WrapMode::NotAllowed;
    bool useNonLocalizedTextInput = false;
    std::string nonLocalizedText;
    bool useLanguageFontForNonLocalized = false;
    bool alwaysApplyBiDi = false;
    std::string localizedStringKey;
    std::vector<std::string> parameters;
    int32_t maxWrapLines = 0;
    bool abridges = false;
    Utility::TextCaseFormat caseFormat = Utility::TextCaseFormat::Raw;

    std::shared_ptr<Font> initialFont;
    bool usingReplacementFont = false;
    Vector2 preferredSize;
    bool isDirty = true;
    LanguageFollower language{Action<>(this, &LocalizedLabelController::MarkDirty)};
};

template <class T>
void LocalizedLabelController::DescribeText(TypeBuilder<T>& type) {
    using Text = LocalizedLabelController;
    type.template Field<&Text::wrapMode>()
        .template Field<&Text::useNonLocalizedTextInput>()
        .template Field<&Text::nonLocalizedText>()
        .template Field<&Text::useLanguageFontForNonLocalized>()
        .template Field<&Text::localizedStringKey>(FormerName{"localeKey"})
        .template Field<&Text::parameters>()
        .template Field<&Text::maxWrapLines>()
        .template Field<&Text::abridges>()
        .template Field<&Text::caseFormat>()
        .Method("SetText", [](Text& text, const std::string& key) { text.SetText(key); })
        .Method("SetText", [](Text& text, const std::string& key,
                              const std::vector<std::string>& parameters) { text.SetText(key, parameters); })
        .Method("SetTextDirectly", [](Text& text, const std::string& value) { text.SetTextDirectly(value); })
        .Method("SetTextDirectly",
                [](Text& text, const std::string& value, const std::vector<std::string>& parameters) {
                    text.SetTextDirectly(value, parameters);
                })
        .Method("SetParameter", &Text::SetParameter)
        .Method("SetParameters", &Text::SetParameters)
        .Method("SetLocalizedStringKey", &Text::SetLocalizedStringKey)
        .Method("SetUseNonLocalizedTextInput", &Text::SetUseNonLocalizedTextInput)
        .Method("SetAlwaysApplyBiDi", &Text::SetAlwaysApplyBiDi)
        .Method("SetWrapping", &Text::SetWrapping)
        .Method("SetCaseFormat", &Text::SetCaseFormat);
}

}  // namespace Veltrane::Localization
