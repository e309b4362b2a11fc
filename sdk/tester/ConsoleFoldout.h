#pragma once

#include "sdk/core/TesterContract.h"

namespace Veltrane::TesterGUI {

class OutputPanel;
class StringFilter;
class TesterGUIService;

/// Section with the console's settings, for example its filters.
class ConsoleFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "Console"; }
    void FillContent(IElementFactory& factory) override;

private:
    void AddClearing(IElementFactory& factory, TesterGUIService& service);
    void AddFilters(IElementFactory& factory, OutputPanel& console);
    void AddZoom(IElementFactory& factory, OutputPanel& console);
    static void UpdateFilters(OutputPanel& console, const StringFilter& texts);
};

/// Section that records the console into files, and shows recorded files in the console.
class ConsoleLogReplayFoldout : public ITesterGUIFoldout {
public:
    static void Describe(TypeBuilder<ConsoleLogReplayFoldout>& type);
    std::string Name() const override { return "Console Log Files"; }
    void FillContent(IElementFactory& factory) override;
};

}  // namespace Veltrane::TesterGUI
