#include "sdk/dialogs/MessageDialogContent.h"

#include <utility>

#include "platform/core/TypeRegistry.h"

namespace Veltrane::UI {

using Localization::LocalizedEntry;
using Localization::LocalizedText;

namespace {

/// Moves a translation key and its parameters from fields of older data into `content`. If `key` is empty,
/// `content` keeps its present key.
void Fill(LocalizedText& content, std::string& key, std::vector<std::string>& parameters) {
    if (!key.empty()) content.SetLocalizedStringKey(std::exchange(key, {}));
    for (size_t i = 0; i < parameters.size(); ++i) {
        content.SetRawStringParameter(static_cast<int32_t>(i), parameters[i]);
    }
    parameters.clear();
}

}  // namespace

void MessageDialogContent::Describe(TypeBuilder<MessageDialogContent>& type) {
    type.Field<&MessageDialogContent::titleContent>()
        .Field<&MessageDialogContent::textContent>()
        .Field<&MessageDialogContent::buttonsContent>()
        .Field<&MessageDialogContent::buttonToPressWhenHiding>()
        .Field<&MessageDialogContent::title>()
        .Field<&MessageDialogContent::titleParams>()
        .Field<&MessageDialogContent::text>()
        .Field<&MessageDialogContent::textParams>()
        .Field<&MessageDialogContent::buttons>()
        .Field<&MessageDialogContent::buttonParams>()
        .FormerlyKnownAs("Veltrane.UI.DefinedWindows.MessageDialogContent");
}

void MessageDialogContent::MigrateLegacyContent() {
    Fill(titleContent, title, titleParams);
    Fill(textContent, text, textParams);
    if (buttons.empty()) return;
    buttonsContent.emplace(buttons.size());
    buttonParams.resize(buttons.size());
    for (size_t i = 0; i < buttons.size(); ++i) Fill((*buttonsContent)[i], buttons[i], buttonParams[i]);
    buttons.clear();
    buttonParams.clear();
}

void RegisterMessageDialogContent(TypeRegistry& types) {
    types.Add<MessageDialogContent>("Veltrane.UI.PredefinedWindows.MessageDialogContent");
}

}  // namespace Veltrane::UI
