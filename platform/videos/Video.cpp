#include "platform/videos/Video.h"

#include <algorithm>
#include <optional>
#include <vpx/vp8dx.h>
#include <vpx/vpx_decoder.h>
#include <webm/buffer_reader.h>
#include <webm/callback.h>
#include <webm/status.h>
#include <webm/webm_parser.h>

namespace platform {
namespace {

constexpr int LargestSide = 2048;  ///< a few bytes may ask for gigabytes

/// Of the colours that videos have, 16 to 235, in steps of 1/256.
uint8_t Limit(int value) { return static_cast<uint8_t>(std::clamp(value >> 8, 0, 255)); }

}  // namespace

/// Takes the pictures of the first track with pictures out of the file.
class Video::Reader : public webm::Callback {
public:
    std::vector<Frame> frames;

    webm::Status OnTrackEntry(const webm::ElementMetadata&, const webm::TrackEntry& entry) override {
        auto isPicture = entry.track_type.value() == webm::TrackType::kVideo;
        if (isPicture && !track && entry.codec_id.value() == "V_VP8") track = entry.track_number.value();
        return Done();
    }
    webm::Status OnClusterBegin(const webm::ElementMetadata&, const webm::Cluster& cluster,
                                webm::Action* action) override {
        start = cluster.timecode.value();
        *action = webm::Action::kRead;
        return Done();
    }
    webm::Status OnSimpleBlockBegin(const webm::ElementMetadata&, const webm::SimpleBlock& block,
                                    webm::Action* action) override {
        return Begin(block, action);
    }
    webm::Status OnBlockBegin(const webm::ElementMetadata&, const webm::Block& block,
                              webm::Action* action) override {
        return Begin(block, action);
    }
    /// May be called again for the same frame, with less left.
    webm::Status OnFrame(const webm::FrameMetadata&, webm::Reader* reader, uint64_t* left) override {
        constexpr uint64_t Largest = 4 << 20;
        if (frames.empty() || *left > Largest) return webm::Status(webm::Status::kInvalidElementSize);
        auto status = Done();
        while (*left > 0 && status.completed_ok()) {
            auto& data = frames.back().data;
            auto had = data.size();
            uint64_t read = 0;
            data.resize(had + *left);
            status = reader->Read(*left, data.data() + had, &read);
            data.resize(had + read);
            *left -= read;
        }
        return status;
    }

private:
    static webm::Status Done() { return webm::Status(webm::Status::kOkCompleted); }
    webm::Status Begin(const webm::Block& block, webm::Action* action) {
        auto isOurs = track && block.track_number == *track;
        *action = isOurs ? webm::Action::kRead : webm::Action::kSkip;
        if (isOurs) frames.push_back({start + static_cast<uint64_t>(std::max<int>(block.timecode, 0)), {}});
        return Done();
    }

    std::optional<uint64_t> track;
    uint64_t start = 0;
};

struct Video::Decoder {
    Decoder() {
        vpx_codec_dec_cfg_t setup{1, 0, 0};  // one thread
        isReady = vpx_codec_dec_init(&codec, vpx_codec_vp8_dx(), &setup, 0) == VPX_CODEC_OK;
    }
    ~Decoder() {
        if (isReady) vpx_codec_destroy(&codec);
    }
    /// Only the last picture counts, which lives until the next call; none for a damaged one.
    const vpx_image_t* Decode(const std::vector<uint8_t>& data) {
        vpx_codec_stream_info_t info{};
        info.sz = sizeof info;
        auto size = static_cast<unsigned>(data.size());
        auto isKnown = vpx_codec_peek_stream_info(vpx_codec_vp8_dx(), data.data(), size, &info);
        if (isKnown == VPX_CODEC_OK && (info.w > LargestSide || info.h > LargestSide)) return nullptr;
        if (!isReady || vpx_codec_decode(&codec, data.data(), size, nullptr, 0)) return nullptr;
        vpx_codec_iter_t next = nullptr;
        while (auto picture = vpx_codec_get_frame(&codec, &next)) shown = picture;
        return shown;
    }

    vpx_codec_ctx_t codec{};
    const vpx_image_t* shown = nullptr;
    bool isReady = false;
};

Video::Video() = default;
Video::~Video() = default;

std::unique_ptr<Video> Video::Open(std::span<const std::byte> file) {
    auto bytes = reinterpret_cast<const uint8_t*>(file.data());
    webm::BufferReader reader(std::vector<uint8_t>(bytes, bytes + file.size()));
    webm::WebmParser parser;
    Reader found;
    if (!parser.Feed(&found, &reader).completed_ok() || found.frames.empty()) return nullptr;

    std::unique_ptr<Video> video(new Video);
    video->frames = std::move(found.frames);
    vpx_codec_stream_info_t info{};
    info.sz = sizeof info;
    auto& first = video->frames.front().data;
    if (vpx_codec_peek_stream_info(vpx_codec_vp8_dx(), first.data(), static_cast<unsigned>(first.size()),
                                   &info))
        return nullptr;
    if (!info.is_kf || info.w == 0 || info.h == 0 || info.w > LargestSide || info.h > LargestSide)
        return nullptr;
    video->width = static_cast<int>(info.w);
    video->height = static_cast<int>(info.h);
    return video;
}

double Video::Length() const {
    auto last = frames.back().milliseconds;
    auto lastOne = frames.size() > 1 ? last / (frames.size() - 1) : 100;  // stays as long as the others
    return static_cast<double>(last + lastOne) / 1000;
}

bool Video::Show(double seconds, Picture& on) {
    size_t due = 1;
    while (due < frames.size() && static_cast<double>(frames[due].milliseconds) <= seconds * 1000) ++due;
    if (due == decoded) return true;
    if (due < decoded || !decoder) {
        decoder = std::make_unique<Decoder>();
        decoded = 0;
    }
    const vpx_image_t* picture = nullptr;
    while (decoded < due) {
        picture = decoder->Decode(frames[decoded++].data);
        if (!picture) return false;
    }

    // Brightness and colours lie apart, the latter in half the size.
    auto to = on.Change().data();
    columns.resize(static_cast<size_t>(on.Width()));
    for (size_t x = 0; x < columns.size(); ++x)
        columns[x] = static_cast<uint32_t>(x * picture->d_w / columns.size());
    for (int y = 0; y < on.Height(); ++y) {
        auto row = static_cast<int>(static_cast<int64_t>(y) * picture->d_h / on.Height());
        auto bright = picture->planes[VPX_PLANE_Y] + row * picture->stride[VPX_PLANE_Y];
        auto blue = picture->planes[VPX_PLANE_U] + row / 2 * picture->stride[VPX_PLANE_U];
        auto red = picture->planes[VPX_PLANE_V] + row / 2 * picture->stride[VPX_PLANE_V];
        for (auto x : columns) {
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
