#include "platform/videos/Video.h"

#include <algorithm>

#include "platform/videos/Film.h"

namespace platform {
namespace {

/// Converts a result of the integer calculation in Video::Show() to a colour byte. Divides it by 256, because
/// that calculation uses factors multiplied by 256.
uint8_t Limit(int value) { return static_cast<uint8_t>(std::clamp(value >> 8, 0, 255)); }

/// Whether the film has more than 300 pictures within a second, or more pixels than 66 pictures in full HD.
/// Telephones record 60 of these a second, but not at regular times. All pictures that are due are decoded in
/// one frame: a small file with many pictures at one moment would stop the game for seconds.
bool HasTooManyAtOnce(const Film& film) {
    constexpr int MostPictures = 300, MostPixels = 66 * 1920 * 1080;
    constexpr double Second = 0.999;  // slightly less than 1, because the times are rounded
    auto& times = film.times;
    auto most = static_cast<size_t>(std::min(MostPictures, MostPixels / (film.width * film.height)));
    for (size_t i = most; i < times.size(); ++i) {
        if (times[i] - times[i - most] < Second) return true;
    }
    return false;
}

}  // namespace

Video::Video(std::unique_ptr<Film> film) : film(std::move(film)) {}
Video::~Video() = default;

std::unique_ptr<Video> Video::Open(std::span<const std::byte> file) {
    std::span bytes(reinterpret_cast<const uint8_t*>(file.data()), file.size());
    auto film = ReadMp4(bytes);
    if (!film) film = ReadWebm(bytes);
    if (!film || HasTooManyAtOnce(*film)) return nullptr;
    return std::unique_ptr<Video>(new Video(std::move(film)));
}

int Video::Width() const { return film->width; }
int Video::Height() const { return film->height; }
double Video::Length() const { return film->length; }

bool Video::Show(double seconds, Picture& on) {
    auto& times = film->times;
    auto later = std::upper_bound(times.begin() + 1, times.end(), seconds);
    auto due = static_cast<size_t>(later - times.begin());
    if (due == shown) return true;
    if (due < shown || !decoder) {
        decoder = film->Begin();
        shown = 0;
    }
    const UnpackedPicture* picture = nullptr;
    for (; shown < due; ++shown) {
        picture = decoder->Next();
        if (!picture) return false;
    }

    auto to = on.Change().data();
    columns.resize(static_cast<size_t>(on.Width()));
    for (size_t x = 0; x < columns.size(); ++x)
        columns[x] = static_cast<uint32_t>(x * static_cast<size_t>(picture->width) / columns.size());
    for (int y = 0; y < on.Height(); ++y) {
        auto row = static_cast<int>(static_cast<int64_t>(y) * picture->height / on.Height());
        auto bright = picture->bright + row * picture->brightStride;
        auto blue = picture->blue + row / 2 * picture->colourStride;
        auto red = picture->red + row / 2 * picture->colourStride;
        for (auto x : columns) {
            // From YUV to RGB. The brightness of films ranges from 16 (black) to 235 (white).
            auto light = 298 * (bright[x] - 16) + 128, b = blue[x / 2] - 128, r = red[x / 2] - 128;
            *to++ = Limit(light + 409 * r);
            *to++ = Limit(light - 100 * b - 208 * r);
            *to++ = Limit(light + 516 * b);
            *to++ = 255;
        }
    }
    return true;
}

}  // namespace platform
