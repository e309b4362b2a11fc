#pragma once

#include <string>
#include <vector>

#include "sdk/config/FieldAttributes.h"

// Markers for configuration fields that contain a name. The configuration editor shows a list of names to
// choose from. The program itself doesn't use these markers.

namespace Veltrane {

/// The names come from the configuration: the field `FieldName` of each element directly below `Path`.
struct ConfigValueSelectorAttribute : SelectorAttribute {
    std::string Path, FieldName;
};
/// Like ConfigValueSelectorAttribute, but for elements at all levels below `Path`.
struct ConfigNestedValueSelectorAttribute : ConfigValueSelectorAttribute {
    bool OnlyLeaves = false;
};
/// Like ConfigValueSelectorAttribute, but for several paths.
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
