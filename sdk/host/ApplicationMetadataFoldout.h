#pragma once

#include "sdk/core/TesterContract.h"

namespace Veltrane::TesterGUI {

/// A foldout of the testers' panel that shows the identifiers of the application.
class ApplicationMetadataFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "Application Metadata"; }
    void FillContent(IElementFactory& factory) override;
};

}  // namespace Veltrane::TesterGUI
