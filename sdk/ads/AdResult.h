#pragma once

#include <memory>
#include <string>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Advertisements {

/// The result of showing an advertisement. Each kind of advertisement (an ad unit, for example rewarded
/// videos) has its own interface that extends this one, for example IRewardedAdResult. Templates use that
/// interface to name the ad unit: IAdUnitController<IRewardedAdResult> is the controller of rewarded videos.
class IAdResult {
public:
    IAdResult() = default;
    IAdResult(const IAdResult&) = delete;
    IAdResult& operator=(const IAdResult&) = delete;
    virtual ~IAdResult() = default;
    virtual std::string ToString() const = 0;

    bool WasSuccess = false;
    std::string ErrorDescription;  ///< empty if there was no error
    std::string Placement;         ///< the place in the game, for example "shop"
    bool WasClicked = false;
    const Type* ProviderType = nullptr;  ///< class of the provider that showed the advertisement, or null
};

/// An attribute of result interfaces: the ad unit's name, for example "Rewarded". It is used in logs, in the
/// configuration, and in the keys of the remote configuration, for example "CPRewardedInterval".
struct AdUnitNameAttribute {
    std::string adUnitName;
};
/// The name in the AdUnitNameAttribute. Without this attribute, the name of the interface.
std::string AdUnitNameOf(const Type& resultType);

class IInterstitialAdResult : public virtual IAdResult {
public:
    static void Describe(TypeBuilder<IInterstitialAdResult>& type);
};

class IRewardedAdResult : public virtual IAdResult {
public:
    static void Describe(TypeBuilder<IRewardedAdResult>& type);
    bool WasRewarded = false;
};

class IBannerAdResult : public virtual IAdResult {
public:
    static void Describe(TypeBuilder<IBannerAdResult>& type);
};

/// Base class of all results.
class AdResultBase : public virtual IAdResult {
public:
    explicit AdResultBase(std::string placement) { Placement = std::move(placement); }
    std::string ToString() const override;
};

class InterstitialAdResult : public AdResultBase, public IInterstitialAdResult {
public:
    using AdResultBase::AdResultBase;
};

class BannerAdResult : public AdResultBase, public IBannerAdResult {
public:
    using AdResultBase::AdResultBase;
};

class RewardedAdResult : public AdResultBase, public IRewardedAdResult {
public:
    using AdResultBase::AdResultBase;
    std::string ToString() const override;
};

}  // namespace Veltrane::Advertisements
