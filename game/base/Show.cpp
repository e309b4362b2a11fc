/*
 * Shows numbers and translations in text boxes, treating a Label differently from other boxes.
 */
#include "game/base/Show.h"

#include "game/base/LocalizeString.h"
#include "platform/core/Text.h"
#include "sdk/localization/Label.h"

namespace Game {

using Veltrane::UI::Label;

void ShowNumber(const Ref<TextBox>& text, int32_t number) {
    auto label = dynamic_cast<Label*>(text.Get());
    // A number can only be a parameter if the label shows a translated text and has a key for it.
    // Otherwise the number itself becomes the text.
    if (label && !label->UseNonLocalizedTextInput() && !label->LocalizedStringKey().empty()) {
        label->SetParameter(0, NumberText(number));
    } else {
        ShowText(text, NumberText(number));
    }
}

void ShowTranslation(const Ref<TextBox>& text, const std::string& key) {
    if (auto label = dynamic_cast<Label*>(text.Get())) {
        // The label receives the key, not the translated text, so it can translate again later.
        label->SetText(key, {});
    } else if (text) {
        text->SetText(LocalizeString::GetLocalizeOrKey(key));
    }
}

}  // namespace Game
