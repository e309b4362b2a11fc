#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/json/TextUtility.h"
#include "sdk/localization/LabelFitter.h"
#include "sdk/localization/LanguageFollower.h"

namespace Veltrane::Localization {

/// Whether a text may be broken into more lines to be shown larger.
enum class WrapMode : int32_t { NotAllowed = 0, Allowed = 1 };
void DescribeType(TypeBuilder<WrapMode>& type);

/// What a label has to do with its text, however it draws it:
///
///     label.SetText("race_won", {"3", "250"});     // a translation with {0} and {1}
///     label.SetTextDirectly("Veltrane");           // as it stands
///
/// The text follows the language. It is translated, shrunk and wrapped to fit, and turned into visual order,
/// but only when something changed and the label is there to be seen. Without the SDK a literal text is
/// shown, a translation when the SDK is ready.
class LocalizedLabelController {
public:
    LocalizedLabelController(const LocalizedLabelController&) = delete;
    LocalizedLabelController& operator=(const LocalizedLabelController&) = delete;
    virtual ~LocalizedLabelController() = default;

    void SetText(const NullableString& localizedStringKey, const std::vector<std::string>& parameters = {});
    void SetTextDirectly(const NullableString& text, const std::vector<std::string>& parameters = {});

    void SetParameter(int32_t index, std::string value);        ///< fills up with empty ones before it
    void SetParameters(const std::vector<std::string>& first);  ///< further ones stay
    const std::vector<std::string>& Parameters() const { return parameters; }
    void ReplaceParameters(std::vector<std::string> all);

    const std::string& LocalizedStringKey() const { return localizedStringKey; }
    void SetLocalizedStringKey(const std::string& key) { Set(localizedStringKey, key); }  ///< stays literal
    bool UseNonLocalizedTextInput() const { return useNonLocalizedTextInput; }
    void SetUseNonLocalizedTextInput(bool value) { Set(useNonLocalizedTextInput, value); }
    bool UseLanguageFontForNonLocalized() const { return useLanguageFontForNonLocalized; }
    /// A literal text, too, is drawn with a font that has the letters of the language.
    void SetUseLanguageFontForNonLocalized(bool value) { Set(useLanguageFontForNonLocalized, value); }
    WrapMode Wrapping() const { return wrapMode; }
    void SetWrapping(WrapMode value) { Set(wrapMode, value); }
    int32_t MaxWrapLines() const { return maxWrapLines; }
    void SetMaxWrapLines(int32_t value) { Set(maxWrapLines, value); }  ///< 0: any number
    /// What finds no room in the most lines is left out, instead of making the text smaller.
    bool Abridges() const { return abridges; }
    void SetAbridges(bool value) { Set(abridges, value); }
    Utility::TextCaseFormat CaseFormat() const { return caseFormat; }
    void SetCaseFormat(Utility::TextCaseFormat value) { Set(caseFormat, value); }

    const std::shared_ptr<Font>& InitialFont() const { return initialFont; }
    bool UsingReplacementFont() const { return usingReplacementFont; }  ///< for letters that its own lacks
    bool RegisteredInLocalizationService() const { return language.RegisteredInLocalizationService(); }

    /// Older scenes and callers set it. Nothing reads it: every text is brought into drawing order.
    bool AlwaysApplyBiDi() const { return alwaysApplyBiDi; }
    void SetAlwaysApplyBiDi(bool value) { Set(alwaysApplyBiDi, value); }

    void MarkDirty();
    void UpdateIfDirty();

    Signal<LocalizedLabelController&> FontChanged;  ///< before it is replaced

protected:
    LocalizedLabelController() = default;
    template <class T>
    static void DescribeText(TypeBuilder<T>& type);

    void StartShowing(std::shared_ptr<Font> ownFont);  ///< once it has all it needs
    void StopShowing() { language.End(); }
    void SetInitialFont(std::shared_ptr<Font> font) { Set(initialFont, std::move(font)); }
    Vector2 PreferredSize() const { return preferredSize; }  ///< of the text at full size

    // The label as it is drawn
    virtual bool IsShown() const = 0;
    virtual LabelLook Look() const = 0;
    virtual std::shared_ptr<Font> DrawnFont() const = 0;
    virtual void DrawWithFont(std::shared_ptr<Font> font) = 0;
    virtual void ApplyScale(float scale) = 0;  ///< of the text's full size
    virtual void ShowVisualText(std::string text) = 0;
    virtual void UpdatedInternal() {}     ///< after each change of what is shown
    virtual Object* Context() const = 0;  ///< for messages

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
