#include <algorithm>
#include <optional>
#include <vpx/vp8dx.h>
#include <vpx/vpx_decoder.h>
#include <webm/buffer_reader.h>
#include <webm/callback.h>
#include <webm/status.h>
#include <webm/webm_parser.h>

#include "platform/videos/Film.h"

namespace platform {
namespace {

struct Frame {
    uint64_t milliseconds = 0;
    std::vector<uint8_t> data;
};

/// Collects the encoded pictures of the file's first VP8 track.
class FrameReader : public webm::Callback {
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
    /// Reads the data of a frame. The parser may call it several times for one frame; `left` is the number of
    /// bytes that are still missing.
    webm::Status OnFrame(const webm::FrameMetadata&, webm::Reader* reader, uint64_t* left) override {
        if (frames.empty() || *left > Film::LargestPicture)
            return webm::Status(webm::Status::kInvalidElementSize);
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

vpx_codec_err_t Peek(const std::vector<uint8_t>& data, vpx_codec_stream_info_t& info) {
    info = {};
    info.sz = sizeof info;
    return vpx_codec_peek_stream_info(vpx_codec_vp8_dx(), data.data(), static_cast<unsigned>(data.size()),
                                      &info);
}

class Vp8Decoder : public FilmDecoder {
public:
    explicit Vp8Decoder(const std::vector<Frame>& frames) : frames(frames) {
        vpx_codec_dec_cfg_t setup{1, 0, 0};  // one thread
        isReady = vpx_codec_dec_init(&codec, vpx_codec_vp8_dx(), &setup, 0) == VPX_CODEC_OK;
    }
    ~Vp8Decoder() override {
        if (isReady) vpx_codec_destroy(&codec);
    }
    /// VP8 has invisible frames, which only help to decode later ones. For these, returns the last visible
    /// picture again.
    const UnpackedPicture* Next() override {
        if (!isReady || next == frames.size()) return nullptr;
        auto& data = frames[next++].data;
        if (vpx_codec_decode(&codec, data.data(), static_cast<unsigned>(data.size()), nullptr, 0))
            return nullptr;
        vpx_codec_iter_t iterator = nullptr;
        while (auto picture = vpx_codec_get_frame(&codec, &iterator)) Take(*picture);
        return shown.bright ? &shown : nullptr;
    }

private:
    void Take(const vpx_image_t& picture) {
        auto& planes = picture.planes;
        shown = {planes[VPX_PLANE_Y],          planes[VPX_PLANE_U],         planes[VPX_PLANE_V],
                 picture.stride[VPX_PLANE_Y],  picture.stride[VPX_PLANE_U], static_cast<int>(picture.d_w),
                 static_cast<int>(picture.d_h)};
    }

    const std::vector<Frame>& frames;
    size_t next = 0;
    vpx_codec_ctx_t codec{};
    UnpackedPicture shown;
    bool isReady = false;
};

class WebmFilm : public Film {
public:
    explicit WebmFilm(std::vector<Frame> read) : frames(std::move(read)) {
        for (double last = 0; auto& frame : frames)
            times.push_back(last = std::max(last, static_cast<double>(frame.milliseconds) / 1000));
        // The file doesn't tell how long the last picture is shown: assume the average of the others.
        length =
            frames.size() > 1 ? times.back() + times.back() / static_cast<double>(frames.size() - 1) : 0.1;
    }
    std::unique_ptr<FilmDecoder> Begin() const override { return std::make_unique<Vp8Decoder>(frames); }

private:
    std::vector<Frame> frames;
};

}  // namespace

std::unique_ptr<Film> ReadWebm(std::span<const uint8_t> file) {
    webm::BufferReader reader(std::vector<uint8_t>(file.begin(), file.end()));
    webm::WebmParser parser;
    FrameReader found;
    if (!parser.Feed(&found, &reader).completed_ok() || found.frames.empty()) return nullptr;
    // Each key frame may have another size. Use the largest.
    unsigned width = 0, height = 0;
    for (auto& frame : found.frames) {
        vpx_codec_stream_info_t info;
        auto isKeyFrame = Peek(frame.data, info) == VPX_CODEC_OK && info.is_kf;
        if (isKeyFrame) width = std::max(width, info.w), height = std::max(height, info.h);
        if (width == 0 || height == 0) return nullptr;  // the film doesn't begin with a key frame
    }
    if (width > Film::LargestSide || height > Film::LargestSide) return nullptr;
    auto film = std::make_unique<WebmFilm>(std::move(found.frames));
    film->width = static_cast<int>(width);
    film->height = static_cast<int>(height);
    return film;
}

}  // namespace platform
