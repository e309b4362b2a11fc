#pragma once

#include "sdk/core/TesterContract.h"
#include "sdk/tester/FpsGraphDisplayer.h"

namespace Veltrane::TesterGUI {

/// Measures each frame, and shows the last ones as a graph when asked.
class FpsCounterService : public CoreService {
public:
    static void Describe(TypeBuilder<FpsCounterService>& type);
    FpsCounterService();

    bool IsVisible() const { return isVisible; }
    void SetVisbile(bool visible);  ///< only while the service runs
    void Show() { SetVisbile(true); }
    void Hide() { SetVisbile(false); }
    void PlaceFPSMarker(const std::string& /*description*/) { samples->Add(FrameTimeBuffer::Marker); }
    void Reset() { samples->Clear(); }
    float GetAverageOfLastFrameTimes(int frameCount) const {
        return samples->GetAverageOfLastFrameTimes(frameCount);
    }
    FpsGraphDisplayer& Displayer() { return *displayer; }
    const FrameTimeBuffer& Samples() const { return *samples; }

    void StartMeasurements();
    void StopMeasurements();

protected:
    void Initialize() override;
    void Deinitialize() override;

private:
    void OnFrame();

    std::unique_ptr<FrameTimeBuffer> samples;
    std::unique_ptr<FpsGraphDisplayer> displayer;
    bool isVisible = false, isMeasuring = false;
    ScopedConnection frames, overlay;
};

/// Shows the graph, and where.
class FpsCounterFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "FPS Counter"; }
    void FillContent(IElementFactory& factory) override;
};

}  // namespace Veltrane::TesterGUI
