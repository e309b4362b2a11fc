#pragma once

#include "sdk/core/TesterContract.h"

namespace Veltrane::TesterGUI {

/// Shows testers which application this is.
class ApplicationMetadataFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "Application Metadata"; }
    void FillContent(IElementFactory& factory) override;
};

}  // namespace Veltrane::TesterGUI
