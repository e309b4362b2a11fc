#pragma once

#include <string>
#include <unordered_set>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

/// The app that an advertisement promotes. Its package and number alone make it the same one.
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

/// Nobody needs an advertisement for what he has.
class IAdFilter {
public:
    virtual ~IAdFilter() = default;
    virtual void Initialize() = 0;
    virtual void Deinitialize() = 0;
    virtual bool CanShowAd(const AdFilterArgs& args) = 0;
    virtual std::string GetIosSchema(const AdFilterArgs& args) = 0;
    virtual bool IsTargetAppNotInstalled(const AdFilterArgs& args) = 0;
    virtual void AddToFilter(const AdFilterArgs& args) = 0;  ///< counts as installed from now on
};

namespace Android {

/// Asks the device's package manager, anew each time.
class AdFilterAndroid : public IAdFilter {
public:
    void Initialize() override {}
    void Deinitialize() override {}
    bool CanShowAd(const AdFilterArgs&) override { return false; }  ///< nobody asks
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

/// The same question for whoever has no service; it isn't found as a filter.
class LocalAdFilter {
public:
    bool CanShowAd(const AdFilterArgs& args) const { return IsTargetAppNotInstalled(args); }
    bool IsTargetAppNotInstalled(const AdFilterArgs& args) const;
    void AddToFilter(const AdFilterArgs& args);  ///< not supported: throws
};

}  // namespace Veltrane::CrossPromo
