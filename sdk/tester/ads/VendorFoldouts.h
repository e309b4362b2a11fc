#pragma once

#include "sdk/core/TesterContract.h"

// Sections for the vendors' libraries for advertisements and analytics.
namespace Veltrane::TesterGUI {

/// Shows the keys and adapter versions of the mediation, the library that chooses between ad networks. Its
/// buttons start the library's own test tools.
class MediationFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override;
    void FillContent(IElementFactory& factory) override;
};

/// Shows the user id that is sent to the vendors.
class UserJourneyFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "User Journey"; }
    void FillContent(IElementFactory& factory) override;
};

/// Shows advertisements through RAZIR, the SDK's older programming interface.
class RAZIRAdsTesterGUI : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "Advertisements RAZIR"; }
    void FillContent(IElementFactory& factory) override;
};

/// Tests the analytics and the remote configuration.
class FirebaseFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "Firebase"; }
    void FillContent(IElementFactory& factory) override;
};

}  // namespace Veltrane::TesterGUI
