#pragma once

#include "sdk/core/TesterContract.h"
#include "sdk/crosspromo/pages/Banner.h"

namespace Veltrane::Advertisements::CrossPromoProvider {

/// Lets testers show our own campaigns without the advertising framework around them.
class CrossPromoTesterGUIFoldout : public TesterGUI::ITesterGUIFoldout {
public:
    std::string Name() const override { return "Cross-Promotion"; }
    void FillContent(TesterGUI::IElementFactory& factory) override;

private:
    using Tell = std::function<void(const std::string&)>;
    void ShowAd(CrossPromo::AdUnit unit, const Tell& tell) const;
    void ShowBanner(const Tell& tell);  ///< at its own default placement
    void HideBanner() const;
    void TellAvailability(CrossPromo::AdUnit unit) const;

    std::string placement = "default";
    std::shared_ptr<CrossPromo::Banner> banner;  ///< the last one of ShowBanner()
};

}  // namespace Veltrane::Advertisements::CrossPromoProvider
