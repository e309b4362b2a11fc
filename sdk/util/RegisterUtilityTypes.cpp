/*
 * Enters the behaviour host's types and a few utility types in a type registry, each under a fixed
 * text name.
 */
#include "sdk/util/RegisterUtilityTypes.h"

#include "sdk/util/BehaviourHostService.h"
#include "sdk/util/CoreModuleInfo.h"
#include "sdk/util/FileUtility.h"
#include "sdk/util/TextUtility.h"

namespace Veltrane {

void RegisterUtilityTypes(TypeRegistry& types) {
    using namespace Host;
    types.InAssembly("Core");
    // The names are written out by hand, so renaming a C++ type doesn't change them.
    // Configurations and stored data that name a type depend on its text staying the same.
    types.AddInterface<IBehaviourHostService, ICoreService>("Veltrane.Host.IBehaviourHostService");
    types.AddInterface<BehaviourHost, IBehaviourHostService>("Veltrane.Host.BehaviourHost");
    types.Add<BehaviourHostService, CoreService, BehaviourHost>("Veltrane.Host.BehaviourHostService");
    AddComponent<HostComponent>(types, "Veltrane.Host.HostComponent");

    types.Add<ModuleInfo::Data::CoreModuleData>("Veltrane.ModuleInfo.Data.CoreModuleData");
    types.Add<Utility::TargetDirectory>("Veltrane.Utility.TargetDirectory");
    types.Add<Utility::TextCaseFormat>("Veltrane.Utility.TextCaseFormat");
}

}  // namespace Veltrane
