#include "sdk/host/ApplicationMetadataFoldout.h"

#include "platform/core/TypeRegistry.h"
#include "platform/device/Device.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/host/ApplicationMetadataService.h"

namespace Veltrane::TesterGUI {

using Metadata::IApplicationMetadataService;
using Metadata::Configuration::ApplicationMetadataConfigNode;

void ApplicationMetadataFoldout::FillContent(IElementFactory& factory) {
    using Rows = ElementFactoryExtensions;
    Rows::AddCopiableValue(factory, "App identifier", Device::Current().program.packageId);

    auto metadata = Core::GetService<IApplicationMetadataService>();
    auto identifier = metadata ? metadata->StoreApplicationIdentifier() : "";
    if (identifier.empty()) {
        Rows::AddLabel(factory, "StoreApplicationIdentifier: No metadata service or value not set");
    } else {
        Rows::AddCopiableValue(factory, "StoreApplicationIdentifier", identifier);
    }

    auto& config = Core::Config;
    if (!config || !config->ContainsPropertyTreeKey(ApplicationMetadataConfigNode::ConfigKey)) return;
    auto node = config->GetConfigNode<ApplicationMetadataConfigNode>();
    Rows::AddCopiableValue(factory, "AppStore Id (meta)", node->appStoreId);
}

void RegisterApplicationMetadataFoldout(TypeRegistry& types) {
    types.AddInterface<ITesterGUIFoldout>("Veltrane.TesterGUI.ITesterGUIFoldout");
    types.Add<ApplicationMetadataFoldout, ITesterGUIFoldout>("Veltrane.TesterGUI.ApplicationMetadataFoldout");
}

}  // namespace Veltrane::TesterGUI
