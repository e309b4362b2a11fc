#pragma once

/// Keys of the vendors' kits in the list of modules of this build, see CoreModuleInfo.
namespace Veltrane::BusinessLogic::ModuleIds {

inline constexpr const char* PrimaryMediation = "medley";
inline constexpr const char* OtherMediation = "applovin_max";
inline constexpr const char* Attribution = "appsflyer_sdk";
inline constexpr const char* Facade = "razir_facade";

}  // namespace Veltrane::BusinessLogic::ModuleIds
