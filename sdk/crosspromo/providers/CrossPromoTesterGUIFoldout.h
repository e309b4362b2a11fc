#pragma once

#include "sdk/core/TesterContract.h"
#include "sdk/crosspromo/pages/Banner.h"

namespace Veltrane::Advertisements::CrossPromoProvider {

/// Section of the tester overlay that shows our own campaigns directly, without the controllers in sdk/ads.
class CrossPromoTesterGUIFoldout : public TesterGUI::ITesterGUIFoldout {
public:
    std::string Name() const override { return "Cross-Promotion"; }
    void FillContent(TesterGUI::IElementFactory& factory) override;

private:
    using Tell = std::function<void(const std::string&)>;
    void ShowAd(CrossPromo::AdUnit unit, const Tell& tell) const;
    void ShowBanner(const Tell& tell);  ///< uses the default placement, not `placement`
    void HideBanner() const;
    void ReportAvailability(CrossPromo::AdUnit unit) const;

    std::string placement = "default";
    std::shared_ptr<CrossPromo::Banner> banner;  ///< the banner that ShowBanner() showed last
};

}  // namespace Veltrane::Advertisements::CrossPromoProvider
