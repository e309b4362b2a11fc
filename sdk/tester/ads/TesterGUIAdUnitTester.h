#pragma once

#include "sdk/ads/AdUnitAccess.h"
#include "sdk/tester/LogFoldout.h"

namespace Veltrane::Advertisements {

/// The events of a unit's controller and the calls to it, while its section is open.
class AdUnitControllerLogFoldout : public TesterGUI::LogFoldout {
public:
    AdUnitControllerLogFoldout(TesterGUI::IElementFactory& factory, AdUnitAccess& unit);
    void Log(const std::string& message) override;
    void Clear() override { RemoveLines(); }  ///< the count goes on

protected:
    std::string TimeText() const override;

private:
    std::weak_ptr<TesterGUI::Foldout> section;
    std::vector<ScopedConnection> events;
};

/// The keys that drive one ad unit, its log, and how its controller and providers are.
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

/// Every ad unit of the build, to drive by hand.
class AdvertisementsFoldout : public TesterGUI::ITesterGUIFoldout {
public:
    std::string Name() const override { return "Advertisements Tester"; }
    void FillContent(TesterGUI::IElementFactory& factory) override;
};

}  // namespace Veltrane::Advertisements
