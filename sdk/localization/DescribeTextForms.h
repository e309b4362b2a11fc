#pragma once

#include <string>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Localization {

/// Registers overloads of a label's methods that take one to three parameters instead of a list, so that
/// calls in scene files can use them: SetText(key, "3", "250").
template <class... Parameters, class Label>
void DescribeTextForms(TypeBuilder<Label>& type) {
    using List = std::vector<std::string>;
    type.Method("SetText", [](Label& label, const std::string& key,
                              const Parameters&... given) { label.SetText(key, List{given...}); })
        .Method("SetTextDirectly",
                [](Label& label, const std::string& text, const Parameters&... given) {
                    label.SetTextDirectly(text, List{given...});
                })
        .Method("SetParameters",
                [](Label& label, const Parameters&... given) { label.SetParameters(List{given...}); });
    if constexpr (sizeof...(Parameters) < 3) DescribeTextForms<Parameters..., std::string>(type);
}

}  // namespace Veltrane::Localization
