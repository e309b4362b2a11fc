#pragma once

#include <string>
#include <vector>

#include "sdk/config/ConfigNode.h"
#include "sdk/services/IConsentService.h"

namespace Veltrane::Privacy::Configuration {

/// The screen that asks for a type of consent.
struct ConsentTypeViewConfiguration {
    ConsentType consentType = ConsentType::None;
    /// Name of a class derived from IConsentView. If empty, the user is never asked.
    std::string consentViewTypeName;
    bool askForConsentAutomatically = false;  ///< ask when the service starts

    static void Describe(TypeBuilder<ConsentTypeViewConfiguration>& type);
};

class ConsentConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "consent";
    std::string_view Key() const override { return ConfigKey; }

    std::vector<ConsentTypeViewConfiguration> consentTypeViewConfigurations;

    static void Describe(TypeBuilder<ConsentConfigNode>& type);
};

}  // namespace Veltrane::Privacy::Configuration
