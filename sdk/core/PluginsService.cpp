#include "sdk/core/PluginsService.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/core/ServiceAttributes.h"

namespace Veltrane::Native {

void Push::Describe(TypeBuilder<Push>& type) {
    type.Field<&Push::text>().Field<&Push::additionalData>().Field<&Push::when>().Field<&Push::type>();
}

void FacebookAccessToken::Describe(TypeBuilder<FacebookAccessToken>& type) {
    type.Field<&FacebookAccessToken::tokenString>()
        .Field<&FacebookAccessToken::userId>()
        .Field<&FacebookAccessToken::expirationTime>()
        .Field<&FacebookAccessToken::permissions>();
}

void FacebookLoginResult::Describe(TypeBuilder<FacebookLoginResult>& type) {
    type.Field<&FacebookLoginResult::accessToken>();
}

}  // namespace Veltrane::Native

namespace Veltrane::Plugins {

void IPluginsService::Describe(TypeBuilder<IPluginsService>& type) {
    type.With(ServiceTypeKeyAttribute{"servicesFacade/servicesConfig/pluginsServiceType",
                                      "Veltrane.TestPlugins.TestPluginsService"});
}

void RegisterPluginsService(TypeRegistry& types) {
    types.AddInterface<IPluginsService, ICoreService>("Veltrane.Plugins.IPluginsService");
    types.Add<Native::Push>("Veltrane.Native.Push");
    types.Add<Native::FacebookAccessToken>("Veltrane.Native.FacebookAccessToken");
    types.Add<Native::FacebookLoginResult>("Veltrane.Native.FacebookLoginResult");
}

}  // namespace Veltrane::Plugins
