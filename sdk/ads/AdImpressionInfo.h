#pragma once

#include <string>
#include <utility>

namespace Veltrane::Advertisements {

/// One paid impression.
class IAdImpressionInfo {
public:
    virtual ~IAdImpressionInfo() = default;
    virtual std::string Mediation() const = 0;  ///< the platform that reported it
    virtual std::string AdNetwork() const = 0;  ///< who served it
    virtual std::string AdFormat() const = 0;   ///< in the platform's words
    virtual std::string AdUnitId() const = 0;
    virtual std::string Placement() const = 0;
    virtual double Revenue() const = 0;  ///< of this one impression, in US dollars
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
