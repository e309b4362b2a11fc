#include "sdk/crosspromo/AdFilter.h"

#include "platform/android/Android.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/json/Json.h"
#include "sdk/log/Log.h"

namespace Veltrane::CrossPromo {
namespace {

/// Asks the device whether an app is installed. Throws JavaError if that fails.
bool IsInstalled(const std::string& package) {
    auto packages = platform::Android::Current().CurrentActivity()->Get<JavaRef>("getPackageManager");
    auto intent = packages->Call("getLaunchIntentForPackage", {package});
    auto found = std::get_if<JavaRef>(&intent);
    return found && *found;
}

/// Returns true if the app isn't installed, and also if the device can't tell: an unnecessary advertisement
/// is better than none.
bool IsMissing(const AdFilterArgs& args, const char* filterName) {
    try {
        auto isInstalled = IsInstalled(args.bundleId);
        Log::Info([&] {
            return Format("AdFilter {0} isInstalled={1}", Serialization::Json::SerializeToString(args),
                          isInstalled);
        });
        return !isInstalled;
    } catch (const std::exception& error) {
        Log::WarningFormat(
            "Caught exception in {0} while attempting to check if an app is installed! Exception {1}",
            filterName, error.what());
        return true;
    }
}

}  // namespace

int32_t AdFilterArgs::GetHashCode() const {
    auto hash = [](const std::string& text) { return static_cast<uint32_t>(std::hash<std::string>()(text)); };
    return static_cast<int32_t>(hash(bundleId) * hash(numericId) * 19343);
}

void AdFilterArgs::Describe(TypeBuilder<AdFilterArgs>& type) {
    using Args = AdFilterArgs;
    type.Field<&Args::bundleId>()
        .Field<&Args::numericId>()
        .Field<&Args::advertisingIdentifier>()
        .Field<&Args::idfv>()
        .Field<&Args::name>();
}

bool Android::AdFilterAndroid::IsTargetAppNotInstalled(const AdFilterArgs& args) {
    return IsMissing(args, "AdFilterAndroid") && !AdditionalFilter.contains(args);
}

bool LocalAdFilter::IsTargetAppNotInstalled(const AdFilterArgs& args) const {
    return IsMissing(args, "LocalAdFilter");
}

void LocalAdFilter::AddToFilter(const AdFilterArgs&) {
    throw NotSupportedError("This filter knows only what is installed.");
}

void RegisterAdFilter(TypeRegistry& types) {
    types.AddInterface<IAdFilter>("Veltrane.CrossPromo.IAdFilter");
    types.Add<Android::AdFilterAndroid, IAdFilter>("Veltrane.CrossPromo.Android.AdFilterAndroid");
}

}  // namespace Veltrane::CrossPromo
