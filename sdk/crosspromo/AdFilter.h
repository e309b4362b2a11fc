#pragma once

#include <string>
#include <unordered_set>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

/// The app that an advertisement promotes. Two objects are equal if `bundleId` and `numericId` are equal.
struct AdFilterArgs {
    AdFilterArgs() = default;
    explicit AdFilterArgs(const std::string& appId, std::string name = "")
        : bundleId(appId), numericId(appId), name(std::move(name)) {}
    static void Describe(TypeBuilder<AdFilterArgs>& type);

    std::string bundleId, numericId, advertisingIdentifier, idfv, name;

    int32_t GetHashCode() const;
    friend bool operator==(const AdFilterArgs& a, const AdFilterArgs& b) {
        return a.bundleId == b.bundleId && a.numericId == b.numericId;
    }
};

/// Finds out whether the app that an advertisement promotes is already installed. CrossPromoService uses the
/// first registered class that implements this interface.
class IAdFilter {
public:
    virtual ~IAdFilter() = default;
    virtual void Initialize() = 0;
    virtual void Deinitialize() = 0;
    virtual bool CanShowAd(const AdFilterArgs& args) = 0;
    virtual std::string GetIosSchema(const AdFilterArgs& args) = 0;
    virtual bool IsTargetAppNotInstalled(const AdFilterArgs& args) = 0;
    virtual void AddToFilter(const AdFilterArgs& args) = 0;  ///< treats the app as installed from now on
};

namespace Android {

/// Asks the device's package manager on each call, so it notices apps that were installed while the game
/// runs.
class AdFilterAndroid : public IAdFilter {
public:
    void Initialize() override {}
    void Deinitialize() override {}
    bool CanShowAd(const AdFilterArgs&) override { return false; }  ///< not used: always returns false
    std::string GetIosSchema(const AdFilterArgs&) override { return ""; }
    bool IsTargetAppNotInstalled(const AdFilterArgs& args) override;
    void AddToFilter(const AdFilterArgs& args) override { AdditionalFilter.insert(args); }

private:
    struct Hash {
        size_t operator()(const AdFilterArgs& args) const { return static_cast<size_t>(args.GetHashCode()); }
    };
    std::unordered_set<AdFilterArgs, Hash> AdditionalFilter;
};

}  // namespace Android

/// Checks whether an app is installed, for code that doesn't use CrossPromoService. The service itself only
/// uses classes that implement IAdFilter.
class LocalAdFilter {
public:
    bool CanShowAd(const AdFilterArgs& args) const { return IsTargetAppNotInstalled(args); }
    bool IsTargetAppNotInstalled(const AdFilterArgs& args) const;
    void AddToFilter(const AdFilterArgs& args);  ///< not supported: always throws NotSupportedError
};

}  // namespace Veltrane::CrossPromo
