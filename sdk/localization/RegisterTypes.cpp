#include "sdk/localization/RegisterTypes.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {
void RegisterLabel(TypeRegistry& types);
}

namespace Veltrane::Localization {

namespace Configuration {
void RegisterLocalizationConfigNode(TypeRegistry& types);
}
void RegisterLocalizationService(TypeRegistry& types);
void RegisterLocalizationCommands(TypeRegistry& types);
void RegisterLocalizedText(TypeRegistry& types);
void RegisterLocalizedTextComponent(TypeRegistry& types);
void RegisterLocalizedTextMesh(TypeRegistry& types);
void RegisterLocalizedLabelController(TypeRegistry& types);

void RegisterLocalizationTypes(TypeRegistry& types) {
    types.InAssembly("Core.Localization");
    Configuration::RegisterLocalizationConfigNode(types);
    RegisterLocalizationService(types);
    RegisterLocalizationCommands(types);
    RegisterLocalizedText(types);
    RegisterLocalizedTextComponent(types);
    RegisterLocalizedTextMesh(types);
    RegisterLocalizedLabelController(types);
    UI::RegisterLabel(types);
}

}  // namespace Veltrane::Localization
