#pragma once

#include "sdk/core/TesterContract.h"

// Sections of the tester overlay that don't belong to a certain module.
namespace Veltrane::TesterGUI {

/// The versions of the SDK's modules.
class ModuleInfoFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "Core Module Versions"; }
    void FillContent(IElementFactory& factory) override;
};

/// Facts about the application and the device.
class BasicAppInfoFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "Basic App Info"; }
    void FillContent(IElementFactory& factory) override;
};

/// Buttons that delete stored data, restart the SDK, or end the application normally or by a crash.
class CleanupFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "Cleanup"; }
    void FillContent(IElementFactory& factory) override;
};

/// A slider for each component in the scenes that implements ICustomParameter.
class CustomParameters : public ITesterGUIFoldout {
public:
    static void Describe(TypeBuilder<CustomParameters>& type);
    std::string Name() const override { return "Custom Params"; }
    void FillContent(IElementFactory& factory) override;
};

/// Sliders for the time scale and the target frame rate.
class TimeFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "Time"; }
    void FillContent(IElementFactory& factory) override;
};

}  // namespace Veltrane::TesterGUI
