// Compares our decoder for animated GIF icons with giflib. Both decode to pictures with 32 bits per pixel.
// The aim is to be faster.

#include <benchmark/benchmark.h>
#include <cstring>
#include <gif_lib.h>

#include "platform/files/Files.h"
#include "sdk/crosspromo/icons/GifDecoder.h"

namespace Veltrane::CrossPromo {
namespace {

const Bytes& Icon() {
    static const auto file = Files::ReadBytes("assets/Promo/tumblecab/icon.gif");
    return file;
}

void Read(benchmark::State& state) {
    for (auto _ : state) {
        GifDecoder decoder(Icon());
        while (auto image = decoder.NextImage()) benchmark::DoNotOptimize(image->rawImage->data());
    }
}
BENCHMARK(Read)->Name("Read a moving icon/ours");

int Feed(GifFileType* gif, GifByteType* to, int size) {
    auto& left = *static_cast<std::span<const std::byte>*>(gif->UserData);
    auto count = std::min(left.size(), static_cast<size_t>(size));
    std::memcpy(to, left.data(), count);
    left = left.subspan(count);
    return static_cast<int>(count);
}

void ReadWithGiflib(benchmark::State& state) {
    for (auto _ : state) {
        std::span<const std::byte> left = Icon();
        auto gif = DGifOpen(&left, Feed, nullptr);
        DGifSlurp(gif);
        std::vector<uint32_t> canvas(static_cast<size_t>(gif->SWidth) * static_cast<size_t>(gif->SHeight));
        for (int i = 0; i < gif->ImageCount; ++i) {
            auto& image = gif->SavedImages[i];
            auto& place = image.ImageDesc;
            auto map = place.ColorMap ? place.ColorMap : gif->SColorMap;
            GraphicsControlBlock control{};
            control.TransparentColor = NO_TRANSPARENT_COLOR;
            DGifSavedExtensionToGCB(gif, i, &control);
            for (int y = 0; y < place.Height; ++y) {
                for (int x = 0; x < place.Width; ++x) {
                    auto index = image.RasterBits[y * place.Width + x];
                    auto& color = map->Colors[index];
                    if (index == control.TransparentColor) continue;
                    canvas[static_cast<size_t>((place.Top + y) * gif->SWidth + place.Left + x)] =
                        uint32_t{color.Red} | uint32_t{color.Green} << 8 | uint32_t{color.Blue} << 16 |
                        0xFF000000u;
                }
            }
            benchmark::DoNotOptimize(canvas.data());
        }
        DGifCloseFile(gif, nullptr);
    }
}
BENCHMARK(ReadWithGiflib)->Name("Read a moving icon/giflib");

}  // namespace
}  // namespace Veltrane::CrossPromo
