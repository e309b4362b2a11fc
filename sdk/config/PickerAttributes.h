#pragma once

#include <string>
#include <vector>

#include "sdk/config/FieldAttributes.h"

// On a configuration field whose text names something: the configuration editor offers a list to pick from.
// The running program has no such lists.

namespace Veltrane {

/// One of the configuration's own values: the field of each element below the path.
struct ConfigValueSelectorAttribute : SelectorAttribute {
    std::string Path, FieldName;
};
/// The same at any depth below the path.
struct ConfigNestedValueSelectorAttribute : ConfigValueSelectorAttribute {
    bool OnlyLeaves = false;
};
/// The same below several paths.
struct ConfigsMultipleValueSelectorAttribute : SelectorAttribute {
    std::vector<std::string> Paths, FieldNames;
};

struct StateSelectorAttribute : SelectorAttribute {};
struct SubStateSelectorAttribute : SelectorAttribute {};

namespace Store {
struct CurrencySelectorAttribute : SelectorAttribute {};
struct StoreItemSelectorAttribute : SelectorAttribute {};
}  // namespace Store

namespace Localization {
struct LanguageSelectorAttribute : SelectorAttribute {};
struct LocalizedStringIdentifierSelectorAttribute : SelectorAttribute {
    LocalizedStringIdentifierSelectorAttribute() { AllowManualInput = true; }
};
}  // namespace Localization

namespace Data {
struct DataContainerSelectorAttribute : SelectorAttribute {
    std::string NoDataLabel = "Data service is not installed. Module's parameters have to be saved manually.";
};
struct DataContainerUniqueDataIdentifierSelectorAttribute : SelectorAttribute {};
struct PropertySelectorAttribute : SelectorAttribute {};
}  // namespace Data

namespace Advertisements {
struct BannerSelectorAttribute : SelectorAttribute {};
struct InterstitialSelectorAttribute : SelectorAttribute {};
struct VideoSelectorAttribute : SelectorAttribute {};
}  // namespace Advertisements

}  // namespace Veltrane
