#pragma once

#include <memory>
#include <string>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Advertisements {

/// How an advertisement ended. Each kind of advertisement (an ad unit) is known by an interface of its own
/// that extends this one: it chooses the unit's controller, its providers and its selector.
class IAdResult {
public:
    IAdResult() = default;
    IAdResult(const IAdResult&) = delete;
    IAdResult& operator=(const IAdResult&) = delete;
    virtual ~IAdResult() = default;
    virtual std::string ToString() const = 0;

    bool WasSuccess = false;
    std::string ErrorDescription;  ///< empty without an error
    std::string Placement;         ///< where in the game it was asked for
    bool WasClicked = false;
    const Type* ProviderType = nullptr;  ///< who showed it; none when nobody did
};

/// On a result interface: the unit's name for people and in the configuration.
struct AdUnitNameAttribute {
    std::string adUnitName;
};
/// The interface's simple name when it has no such attribute.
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

/// What providers make their results of.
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
