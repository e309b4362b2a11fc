#pragma once

#include "sdk/ads/AdUnitAccess.h"
#include "sdk/tester/LogFoldout.h"

namespace Veltrane::Advertisements {

/// Log of an ad unit's events and of the calls to its controller. Messages are dropped while its section is
/// closed.
class AdUnitControllerLogFoldout : public TesterGUI::LogFoldout {
public:
    AdUnitControllerLogFoldout(TesterGUI::IElementFactory& factory, AdUnitAccess& unit);
    void Log(const std::string& message) override;
    void Clear() override { RemoveLines(); }  ///< removes the messages, but keeps their number in the title

protected:
    std::string TimeText() const override;

private:
    std::weak_ptr<TesterGUI::Foldout> section;
    std::vector<ScopedConnection> events;
};

/// Adds a foldout for one ad unit: buttons that call its controller, a log, and the state of its controller
/// and providers.
class TesterGUIAdUnitTester {
public:
    TesterGUIAdUnitTester(TesterGUI::IElementFactory& factory, const Type& unit, std::string name);

private:
    void AddKeys(TesterGUI::IElementFactory& section, bool preparesItself);
    void AddStatus(TesterGUI::IElementFactory& section, const Type& unit) const;

    std::shared_ptr<AdUnitAccess> access;
    std::string name;
    std::shared_ptr<AdUnitControllerLogFoldout> log;
};

/// Section for testing all ad units of the build by hand.
class AdvertisementsFoldout : public TesterGUI::ITesterGUIFoldout {
public:
    std::string Name() const override { return "Advertisements Tester"; }
    void FillContent(TesterGUI::IElementFactory& factory) override;
};

}  // namespace Veltrane::Advertisements
