/*
 * Draws the buffer of frame times into a texture, one column per sample, and shows it with two
 * lines of statistics on a canvas of its own. PrepareTexture renders the fixed parts into
 * `background`; RedrawTexture copies that into the texture and paints the columns over it. Corners
 * are kept as shares of the screen, with Y counted from the top, and RecaluclateRect turns them
 * into anchors. The canvas exists just while the graph is visible, but corners, texture and
 * colours outlive it.
 */
#include "sdk/tester/FpsGraphDisplayer.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "platform/canvas/Canvas.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "platform/device/Screen.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"

namespace Veltrane::TesterGUI {
namespace {

constexpr float MaxFrameTime = 0.1f;  // seconds; the column of such a frame fills the graph's height
// Seconds. The column of such a frame is 3 pixels high. Shorter frames have a lower column, or none.
constexpr float MinFrameTime = 1 / 90.0f;

// `opacity` must lie between 0 and 1, or the product may not fit into the 8-bit channel. The
// fraction is cut off: alpha 128 at opacity 0.8 gives 102.
Color32 Faded(Color32 color, float opacity) {
    color.a = static_cast<uint8_t>(static_cast<float>(color.a) * opacity);
    return color;
}

// Rounds up, so 0.0163 seconds read "17ms". Zero stands for a missing value.
std::string Ms(float time) { return time == 0 ? "NaN" : NumberText(std::ceil(time * 1000)) + "ms"; }

// Rounds to one decimal: 0.03 seconds give 333.3, then 333, then 33.3 FPS. The test for zero also
// prevents a division by zero.
std::string Fps(float time) {
    return time == 0 ? "NaN" : NumberText(std::nearbyint(10 / time) / 10) + " FPS";
}

}  // namespace

FpsGraphDisplayer::FpsGraphDisplayer(const FPSCounterSettings& settings, const FrameTimeBuffer& buffer)
    : settings(settings), buffer(buffer) {
    auto& place = settings.initialRectNormalized;
    SetRect({place.x, place.y, place.width, place.height}, true);
    PrepareTexture();
}

// Placing the graph on the screen

void FpsGraphDisplayer::SetVisible(bool value) {
    if (value == bool(canvas)) return;
    if (!value) {
        // `canvas` doubles as the visibility flag, so it is cleared before the object is
        // destroyed.
        auto object = std::exchange(canvas, nullptr);
        return object->Destroy();
    }
    constexpr int OverEverything = 32000;
    canvas = World::Current().Create("Frame times");
    canvas->KeepThroughLoads();
    canvas->Add<Canvas>()->SetOrder(OverEverything);
    if (auto look = Resources::Current().LoadTemplate("UI/Tester/FpsGraph")) {
        auto graph = World::Current().Copy(*look, canvas);
        graph->Find<Image>()->SetPicture(texture);
        if (auto text = graph->FindBelow<TextBox>()) text->SetFontSize(settings.fontSize);
    }
    // A negative time makes the next RedrawTexture draw at once instead of waiting for the refresh
    // interval.
    lastRefresh = -1;
    RecaluclateRect();
}

void FpsGraphDisplayer::SetCorner(float& corner, float value) {
    corner = value;
    RecaluclateRect();
}

void FpsGraphDisplayer::SetRect(const Rect& rect, bool normalized) {
    // Pixels become shares of the screen: on a screen 1920 wide, x = 192 and width = 960 give
    // xStart 0.1 and xEnd 0.6.
    auto unit = normalized ? Vector2{1, 1} : Screen::Current().Size();
    xStart = rect.x / unit.x;
    xEnd = (rect.x + rect.width) / unit.x;
    yStart = rect.y / unit.y;
    yEnd = (rect.y + rect.height) / unit.y;
    RecaluclateRect();
}

Rect FpsGraphDisplayer::CurrentRect() const {
    auto screen = Screen::Current().Size();
    return {std::min(xStart, xEnd) * screen.x, std::min(yStart, yEnd) * screen.y,
            std::abs(xEnd - xStart) * screen.x, std::abs(yEnd - yStart) * screen.y};
}

void FpsGraphDisplayer::RecaluclateRect() {
    auto graph = canvas ? canvas->FindBelow<Image>() : nullptr;
    if (!graph) return;
    // The sliders can move a start past its end, so the corners are sorted here and in
    // CurrentRect.
    auto [left, right] = std::minmax(xStart, xEnd);
    auto [top, bottom] = std::minmax(yStart, yEnd);
    // Anchors count Y from the bottom, hence the flip: corners at 0.86 and 0.95 become anchors
    // from 0.05 to 0.14.
    graph->Place().SetAnchors({left, 1 - bottom}, {right, 1 - top});
}

// Drawing the graph

void FpsGraphDisplayer::SetOpacity(float value) {
    settings.opacity = value;
    PrepareTexture();
}

void FpsGraphDisplayer::PrepareTexture() {
    constexpr Color32 Grey{128, 128, 128, 128};
    // The minimums keep the column `width - 2` and the limit `height - 3` in RedrawTexture inside
    // the picture.
    auto width = std::max(buffer.Length(), 3), height = std::max(settings.textureHeight, 4);
    // Created once and then reused with its first size. It must exist before the FillColumn calls
    // below, which read its width and height.
    if (!texture) texture = std::make_shared<platform::Picture>(width, height);
    timeToPixelRatio = static_cast<float>(height) / MaxFrameTime;
    plotColor = Faded(settings.plotColor, settings.opacity);
    markerColor = Faded(settings.markerColor, settings.opacity);

    background.assign(static_cast<size_t>(width * height), Faded(settings.bgColor, settings.opacity));
    // A width of 160 gives a stripe every 10 columns. Below 16 the division yields 0, and the loop
    // would never end without the minimum of 1.
    for (int column = 0; column < width; column += std::max(width / 16, 1)) {
        FillColumn(background, column, height, Faded(settings.bgColorAlt, settings.opacity));
    }
    FillColumn(background, width - 2, height, Grey);
    for (auto share : {0.3f, 0.6f}) {
        // At height 100, the guides lie in rows 69 and 39, counted from the top.
        auto row = height - 1 - static_cast<int>(static_cast<float>(height) * share);
        std::fill_n(background.begin() + row * width, width, Faded(settings.guidesColor, settings.opacity));
    }
}

/// Colours the lowest `rows` pixels of a column.
void FpsGraphDisplayer::FillColumn(std::span<Color32> pixels, int column, int rows, Color32 color) const {
    // The picture's memory starts with the top row, so rows are counted back from the last one. A
    // negative `rows` paints nothing, and a value above the height is cut off.
    auto width = texture->Width(), height = texture->Height();
    for (int row = 0; row < std::min(rows, height); ++row) {
        pixels[static_cast<size_t>((height - 1 - row) * width + column)] = color;
    }
}

void FpsGraphDisplayer::RedrawTexture() {
    auto now = Clock::Current().UnscaledTime();
    // The interval limits UpdateStats as well, so the running average advances once per redraw,
    // not once per frame.
    if (lastRefresh >= 0 && now - lastRefresh < settings.textureRefreshInterval) return;
    lastRefresh = now;
    UpdateStats();

    auto bytes = texture->Change();
    std::span pixels(reinterpret_cast<Color32*>(bytes.data()), background.size());
    // Erases the columns of the previous redraw. `background` has one entry per pixel of the
    // texture.
    std::ranges::copy(background, pixels.begin());
    auto height = texture->Height();
    for (int column = 0; column < texture->Width(); ++column) {
        auto time = buffer[column];
        // Tested before the arithmetic below, since a marker is not a duration.
        if (time == FrameTimeBuffer::Marker) {
            FillColumn(pixels, column, height - 1, markerColor);
            continue;
        }
        // At height 100, there are 1000 pixels per second: 0.05 seconds give 39 + 1 = 40 and paint
        // 42 rows. For 0.2 seconds the result of 190 exceeds 97, so `top` becomes 98 and the
        // column fills all 100 rows. A time of 0 gives -10 and paints nothing.
        auto bar = std::ceil((time - MinFrameTime) * timeToPixelRatio) + 1;
        auto top = bar > static_cast<float>(height - 3) ? height - 2 : static_cast<int>(bar);
        FillColumn(pixels, column, top + 2, plotColor);
    }

    auto graph = canvas ? canvas->FindBelow<Image>() : nullptr;
    if (!graph) return;
    graph->SetPicture(nullptr);  // setting it again makes the changed pixels visible
    graph->SetPicture(texture);
    if (auto text = graph->Owner().FindBelow<TextBox>()) text->SetText(stats[0] + "\n" + stats[1]);
}

void FpsGraphDisplayer::UpdateStats() {
    constexpr float Newest = 0.1f;
    auto last = buffer.GetLastValue();
    // Each update moves the average a tenth of the way to the last value: 0.02 and a new 0.03 give
    // 0.021. While the average is still 0, the last value is taken whole, so it doesn't have to
    // climb from zero.
    averageTime = last * Newest + (averageTime == 0 ? last : averageTime) * (1 - Newest);
    auto [shortest, longest] = buffer.GetMinMaxFromRange();
    // The longest frame is the lowest frame rate, so "Low" shows `longest`.
    stats[0] = "Low: " + Ms(longest) + "/" + Fps(longest) + " High: " + Ms(shortest) + "/" + Fps(shortest);
    stats[1] = "Current average  " + Fps(averageTime) + " last time " + Ms(last) + " ";
}

}  // namespace Veltrane::TesterGUI
