/*
 * Registers the localization types as one group, "Core.Localization", from functions that are
 * defined beside the types themselves.
 */
#include "sdk/localization/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {
TypeSource RegisterLabel;
}
namespace Veltrane::Localization::Configuration {
TypeSource RegisterLocalizationConfigNode;
}

namespace Veltrane::Localization {

// TypeSource is a function type, so these lines declare functions. Each must stand in the
// namespace of its definition, and a new one must also be added to the list below.
TypeSource RegisterLocalizationService, RegisterLocalizationCommands, RegisterLocalizedText,
    RegisterLocalizedTextComponent, RegisterLocalizedLabelController, RegisterLocalizedTextMesh;

void RegisterLocalizationTypes(TypeRegistry& types) {
    AddTypes(types, "Core.Localization",
             {Configuration::RegisterLocalizationConfigNode, RegisterLocalizationService,
              RegisterLocalizationCommands, RegisterLocalizedText, RegisterLocalizedTextComponent,
              RegisterLocalizedLabelController, RegisterLocalizedTextMesh, UI::RegisterLabel});
}

}  // namespace Veltrane::Localization
