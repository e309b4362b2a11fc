#pragma once

#include "sdk/core/TesterContract.h"
#include "sdk/tester/FpsGraphDisplayer.h"

namespace Veltrane::TesterGUI {

/// Measures how long each frame takes, and can show the latest frames as a graph.
class FpsCounterService : public CoreService {
public:
    static void Describe(TypeBuilder<FpsCounterService>& type);
    FpsCounterService();

    bool IsVisible() const { return isVisible; }
    void SetVisbile(bool visible);  ///< does nothing unless the service is initialized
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

/// Section that shows, hides and places the graph of frame times.
class FpsCounterFoldout : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "FPS Counter"; }
    void FillContent(IElementFactory& factory) override;
};

}  // namespace Veltrane::TesterGUI
