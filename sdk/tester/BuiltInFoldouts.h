#pragma once

#include "sdk/core/TesterContract.h"

// Sections that lean on no other module.
namespace Veltrane::TesterGUI {

/// The versions of the SDK's modules.
class ModuleInfoFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "Core Module Versions"; }
    void FillContent(IElementFactory& factory) override;
};

/// The application and the device.
class BasicAppInfoFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "Basic App Info"; }
    void FillContent(IElementFactory& factory) override;
};

/// What a tester wants to begin anew, or to end.
class CleanupFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "Cleanup"; }
    void FillContent(IElementFactory& factory) override;
};

/// A slider for each number that a component offers.
class CustomParameters : public ITesterGUIFoldout {
public:
    static void Describe(TypeBuilder<CustomParameters>& type);
    std::string Name() const override { return "Custom Params"; }
    void FillContent(IElementFactory& factory) override;
};

/// How fast the game runs, and how often it is drawn.
class TimeFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "Time"; }
    void FillContent(IElementFactory& factory) override;
};

}  // namespace Veltrane::TesterGUI
