#pragma once

/// Ids of SDK modules, to look them up in CoreModuleInfo.
namespace Veltrane::BusinessLogic::ModuleIds {

inline constexpr const char* PrimaryMediation = "medley";
inline constexpr const char* OtherMediation = "applovin_max";
inline constexpr const char* Attribution = "appsflyer_sdk";
inline constexpr const char* Facade = "razir_facade";

}  // namespace Veltrane::BusinessLogic::ModuleIds
