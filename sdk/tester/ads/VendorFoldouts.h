#pragma once

#include "sdk/core/TesterContract.h"

// Sections for the vendors' kits behind advertisements and analytics.
namespace Veltrane::TesterGUI {

/// The mediation kit: its keys, its networks, its own tools.
class MediationFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override;
    void FillContent(IElementFactory& factory) override;
};

/// Under which id the vendors know this device.
class UserJourneyFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "User Journey"; }
    void FillContent(IElementFactory& factory) override;
};

/// Advertisements by the SDK's older programming interface.
class RAZIRAdsTesterGUI : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "Advertisements RAZIR"; }
    void FillContent(IElementFactory& factory) override;
};

/// Analytics and remote values.
class FirebaseFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "Firebase"; }
    void FillContent(IElementFactory& factory) override;
};

}  // namespace Veltrane::TesterGUI
