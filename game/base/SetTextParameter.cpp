/*
 * Shows values in text boxes and formats numbers with commas. Both SetValueTxt() overloads check
 * at run time whether the box is a Label: a Label gets the value as parameter 0 of its text and
 * ignores the prefix and suffix, while another box gets the three joined. A null box is skipped,
 * since dynamic_cast turns null into null.
 */
#include "game/base/SetTextParameter.h"

#include "platform/core/Text.h"
#include "sdk/localization/Label.h"

namespace Game {
namespace {

using Veltrane::UI::Label;

void SetParameter(Label& label, std::string value) {
    label.SetUseNonLocalizedTextInput(false);
    label.SetParameter(0, std::move(value));
}

std::string Around(std::string_view value, std::string_view prefix, std::string_view suffix) {
    return std::string(prefix).append(value).append(suffix);
}

}  // namespace

std::string WithThousands(int64_t value) {
    auto digits = std::to_string(value);
    std::string text;
    for (size_t i = 0; i < digits.size(); ++i) {
        auto left = digits.size() - i;
        // `left` counts the characters still to be written, so a comma goes before each full group
        // of three. The check for the minus sign keeps -123456 from becoming "-,123,456"; it gives
        // "-123,456".
        if (left % 3 == 0 && i > 0 && digits[i - 1] != '-') text += ',';
        text += digits[i];
    }
    return text;
}

void SetTextParameter::ClearValueTxt(TextBox* text) {
    if (text) text->SetText("");
}

void SetTextParameter::SetValueTxt(TextBox* text, int32_t value, std::string_view defaultPrefix,
                                   std::string_view defaultSuffix) {
    if (auto label = dynamic_cast<Label*>(text)) {
        // Only a Label gets the commas from WithThousands() here; other boxes use NumberText().
        SetParameter(*label, WithThousands(value));
    } else if (text) {
        text->SetText(Around(NumberText(value), defaultPrefix, defaultSuffix));
    }
}

void SetTextParameter::SetValueTxt(TextBox* text, std::string_view value, std::string_view defaultPrefix,
                                   std::string_view defaultSuffix) {
    if (auto label = dynamic_cast<Label*>(text)) {
        SetParameter(*label, std::string(value));
    } else if (text) {
        text->SetText(Around(value, defaultPrefix, defaultSuffix));
    }
}

}  // namespace Game
