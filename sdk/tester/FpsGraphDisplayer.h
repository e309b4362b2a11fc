#pragma once

#include <array>

#include "platform/pictures/Picture.h"
#include "platform/scene/SceneObject.h"
#include "sdk/tester/FrameTimeBuffer.h"
#include "sdk/tester/TesterGUIConfigNode.h"

namespace Veltrane::TesterGUI {

/// A graph of frame times in front of everything else, with one column per frame and two lines of statistics.
class FpsGraphDisplayer {
public:
    FpsGraphDisplayer(const FPSCounterSettings& settings, const FrameTimeBuffer& buffer);
    ~FpsGraphDisplayer() { SetVisible(false); }

    void SetVisible(bool value);  ///< creates or destroys the graph's scene objects
    /// The graph's edges as shares of the screen, 0 to 1, measured from the upper left corner.
    void SetXStart(float value) { SetCorner(xStart, value); }
    void SetXEnd(float value) { SetCorner(xEnd, value); }
    void SetYStart(float value) { SetCorner(yStart, value); }
    void SetYEnd(float value) { SetCorner(yEnd, value); }
    /// `rect` is in shares of the screen if `normalized` is set, otherwise in pixels.
    void SetRect(const Rect& rect, bool normalized);
    Rect CurrentRect() const;  ///< left, top, width and height in pixels
    float Opacity() const { return settings.opacity; }
    void SetOpacity(float value);

    void RedrawTexture();  ///< redraws at most once per textureRefreshInterval
    const std::shared_ptr<platform::Picture>& Texture() const { return texture; }
    const std::array<std::string, 2>& Stats() const { return stats; }

private:
    void SetCorner(float& corner, float value);
    void RecaluclateRect();
    void PrepareTexture();
    void UpdateStats();
    void FillColumn(std::span<Color32> pixels, int column, int rows, Color32 color) const;

    FPSCounterSettings settings;
    const FrameTimeBuffer& buffer;
    std::shared_ptr<platform::Picture> texture;
    std::vector<Color32> background;  ///< pixels of an empty graph, without frame times; top row first
    Color32 plotColor, markerColor;
    float xStart = 0, xEnd = 1, yStart = 0, yEnd = 1;
    float timeToPixelRatio = 1, averageTime = 0;
    double lastRefresh = -1;
    std::array<std::string, 2> stats;
    Ref<SceneObject> canvas;
};

}  // namespace Veltrane::TesterGUI
