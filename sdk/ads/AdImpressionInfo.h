#pragma once

#include <string>
#include <utility>

namespace Veltrane::Advertisements {

/// An impression: an advertisement that was shown once and paid for.
class IAdImpressionInfo {
public:
    virtual ~IAdImpressionInfo() = default;
    /// Name of the mediation library that reported the impression.
    virtual std::string Mediation() const = 0;
    virtual std::string AdNetwork() const = 0;  ///< the advertising network that delivered the advertisement
    /// The format's name in the mediation library, for example "rewarded_video".
    virtual std::string AdFormat() const = 0;
    virtual std::string AdUnitId() const = 0;
    virtual std::string Placement() const = 0;
    virtual double Revenue() const = 0;  ///< US dollars, for this one impression
};

class AdImpressionInfo : public IAdImpressionInfo {
public:
    AdImpressionInfo(std::string mediation, std::string placement, double revenue, std::string adNetwork,
                     std::string adFormat, std::string adUnitId)
        : mediation(std::move(mediation)),
          adNetwork(std::move(adNetwork)),
          adFormat(std::move(adFormat)),
          adUnitId(std::move(adUnitId)),
          placement(std::move(placement)),
          revenue(revenue) {}

    std::string Mediation() const override { return mediation; }
    std::string AdNetwork() const override { return adNetwork; }
    std::string AdFormat() const override { return adFormat; }
    std::string AdUnitId() const override { return adUnitId; }
    std::string Placement() const override { return placement; }
    double Revenue() const override { return revenue; }

private:
    std::string mediation, adNetwork, adFormat, adUnitId, placement;
    double revenue;
};

}  // namespace Veltrane::Advertisements
