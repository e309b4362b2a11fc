#include <algorithm>
#include <optional>
#include <stdexcept>
#include <string_view>
#include <wels/codec_api.h>

#include "platform/videos/Film.h"

// An MP4 file is a tree of boxes. Each box has a size and a name of four letters. The encoded pictures are
// called samples, and are stored in chunks:
//
//     moov ─ trak ─ mdia ─ mdhd   number of time units per second
//                       ├─ hdlr   "vide" for a track with pictures
//                       └─ minf ─ stbl ─ stsd   codec, width and height
//                                     ├─ stsz   size of each sample
//                                     ├─ stco   position of each chunk in the file; "co64" in large files
//                                     ├─ stsc   number of samples in each chunk
//                                     └─ stts   duration of each sample; "ctts": delay until it is shown

namespace platform {
namespace {

using Bytes = std::span<const uint8_t>;

/// Reads big-endian numbers. Throws std::out_of_range at the end of the data.
class Cursor {
public:
    explicit Cursor(Bytes bytes) : rest(bytes) {}

    Bytes Take(uint64_t count) {
        if (count > rest.size()) throw std::out_of_range("The film ends too early.");
        auto taken = rest.first(count);
        rest = rest.subspan(count);
        return taken;
    }
    uint64_t Number(size_t size) {
        uint64_t number = 0;
        for (auto byte : Take(size)) number = number << 8 | byte;
        return number;
    }
    uint32_t Int() { return static_cast<uint32_t>(Number(4)); }
    bool IsAtEnd() const { return rest.empty(); }
    Bytes Rest() const { return rest; }

private:
    Bytes rest;
};

struct Box {
    std::string_view name;
    Bytes content;
};

Box TakeBox(Cursor& from) {
    uint64_t size = from.Int(), header = 8;
    auto name = from.Take(4);
    if (size == 1) {
        size = from.Number(8);
        header = 16;
    }
    // The size includes the header. A size of 0 means that the box extends to the end of the data.
    auto content = size == 0 ? from.Rest().size() : size - std::min(size, header);
    return {{reinterpret_cast<const char*>(name.data()), name.size()}, from.Take(content)};
}

/// Returns the content of the first box with this name, or nullopt if there is none.
std::optional<Bytes> FindBox(Bytes among, std::string_view name) {
    for (Cursor boxes(among); !boxes.IsAtEnd();) {
        auto box = TakeBox(boxes);
        if (box.name == name) return box.content;
    }
    return {};
}

Bytes BoxIn(Bytes among, std::string_view name) {
    auto found = FindBox(among, name);
    if (!found) throw std::out_of_range("The film lacks a part.");
    return *found;
}

/// Returns the content of a box after its first four bytes, which are the version and flags.
Cursor TableIn(Bytes among, std::string_view name) {
    Cursor table(BoxIn(among, name));
    table.Take(4);
    return table;
}

/// A run-length encoded table with a value for each sample: each entry is a number of samples and their
/// common value.
class Runs {
public:
    explicit Runs(std::optional<Bytes> box) : table(box.value_or(Bytes())) {
        if (box) table.Take(8);  // version, flags and number of entries
    }
    /// Returns the value for the next sample, or 0 after the end of the table.
    uint32_t Next() {
        while (left == 0 && !table.IsAtEnd()) {
            left = table.Int();
            value = table.Int();
        }
        if (left == 0) return 0;
        --left;
        return value;
    }

private:
    Cursor table;
    uint32_t left = 0, value = 0;
};

/// The first track with pictures in an MP4 file. The constructor throws std::out_of_range if the track isn't
/// H.264 or the file is damaged.
class Mp4Film : public Film {
public:
    explicit Mp4Film(Bytes file);
    std::unique_ptr<FilmDecoder> Begin() const override;

private:
    friend class H264Decoder;
    static Bytes FindTrack(Bytes movie);
    void ReadSetup(Bytes sampleTable);
    void ReadSizes(Bytes sampleTable);
    void FindSamples(Bytes sampleTable);
    void ReadTimes(Bytes media);

    struct Sample {
        Bytes packed;
        size_t turn = 0;  ///< index in the order in which the pictures are shown
    };
    std::vector<uint8_t> bytes;
    std::vector<uint8_t> setup;   ///< H.264 parameter sets, which the decoder needs first
    std::vector<Sample> samples;  ///< in the order in which they are decoded
    size_t sizeOfLengths = 4;     ///< bytes of the length field before each H.264 unit in a sample
};

constexpr uint8_t StartOfUnit[] = {0, 0, 0, 1};

void AppendUnit(std::vector<uint8_t>& stream, Bytes unit) {
    stream.insert(stream.end(), std::begin(StartOfUnit), std::end(StartOfUnit));
    stream.insert(stream.end(), unit.begin(), unit.end());
}

Mp4Film::Mp4Film(Bytes file) : bytes(file.begin(), file.end()) {
    auto media = FindTrack(BoxIn(bytes, "moov"));
    auto sampleTable = BoxIn(BoxIn(media, "minf"), "stbl");
    ReadSetup(sampleTable);
    ReadSizes(sampleTable);
    FindSamples(sampleTable);
    ReadTimes(media);
}

Bytes Mp4Film::FindTrack(Bytes movie) {
    for (Cursor boxes(movie); !boxes.IsAtEnd();) {
        auto box = TakeBox(boxes);
        if (box.name != "trak") continue;
        auto media = BoxIn(box.content, "mdia");
        auto handler = TableIn(media, "hdlr");
        handler.Take(4);
        if (std::ranges::equal(handler.Take(4), std::string_view("vide"))) return media;
    }
    throw std::out_of_range("The film has no pictures.");
}

void Mp4Film::ReadSetup(Bytes sampleTable) {
    auto kinds = TableIn(sampleTable, "stsd");
    kinds.Take(4);  // number of entries
    auto kind = TakeBox(kinds);
    if (kind.name != "avc1" && kind.name != "avc3") throw std::out_of_range("The film is no H.264.");
    Cursor entry(kind.content);
    entry.Take(24);
    width = static_cast<int>(entry.Number(2));
    height = static_cast<int>(entry.Number(2));
    if (width == 0 || height == 0 || width > LargestSide || height > LargestSide)
        throw std::out_of_range("The film has no usable size.");
    entry.Take(50);
    Cursor record(BoxIn(entry.Rest(), "avcC"));
    record.Take(4);
    sizeOfLengths = record.Number(1) % 4 + 1;
    // First come the sequence parameter sets, whose number is in the low 5 bits of a byte. Then come the
    // picture parameter sets, whose number is a whole byte.
    for (auto mask : {31, 255}) {
        for (auto left = record.Number(1) & static_cast<uint64_t>(mask); left > 0; --left)
            AppendUnit(setup, record.Take(record.Number(2)));
    }
}

/// Reads the sizes of the samples. Throws if all samples together are larger than the file.
void Mp4Film::ReadSizes(Bytes sampleTable) {
    auto table = TableIn(sampleTable, "stsz");
    auto shared = table.Int();  // size of every sample; 0 if each has its own
    auto count = table.Int();
    constexpr uint32_t Most = 60 * 60 * 60;  // an hour with 60 pictures per second
    if (count == 0 || count > Most) throw std::out_of_range("The film has no usable number of pictures.");
    uint64_t sum = 0;
    for (uint32_t i = 0; i < count; ++i) {
        auto size = shared ? shared : table.Int();
        sum += size;
        if (size == 0 || size > LargestPicture || sum > bytes.size())
            throw std::out_of_range("The film has wrong sizes.");
        samples.push_back({Bytes(bytes).first(size)});
    }
}

void Mp4Film::FindSamples(Bytes sampleTable) {
    auto isLarge = !FindBox(sampleTable, "stco");
    auto chunks = TableIn(sampleTable, isLarge ? "co64" : "stco");
    auto counts = TableIn(sampleTable, "stsc");
    chunks.Take(4);
    counts.Take(4);
    uint64_t chunk = 0, perChunk = 0, nextRun = counts.Int();
    for (size_t at = 0; at < samples.size();) {
        ++chunk;
        if (chunk == nextRun) {
            perChunk = counts.Int();
            counts.Take(4);  // skips the index of the samples' codec in stsd
            nextRun = counts.IsAtEnd() ? 0 : counts.Int();
        }
        Cursor rest(bytes);
        rest.Take(chunks.Number(isLarge ? 8 : 4));
        for (auto left = perChunk; left > 0 && at < samples.size(); --left, ++at)
            samples[at].packed = rest.Take(samples[at].packed.size());
    }
}

void Mp4Film::ReadTimes(Bytes media) {
    auto header = BoxIn(media, "mdhd");
    Cursor about(header);
    about.Take(about.Number(1) == 1 ? 19 : 11);  // flags and dates, which are longer in version 1
    auto unitsPerSecond = about.Int();
    if (unitsPerSecond == 0) throw std::out_of_range("The film has no time.");

    auto sampleTable = BoxIn(BoxIn(media, "minf"), "stbl");
    Runs durations(BoxIn(sampleTable, "stts")), delays(FindBox(sampleTable, "ctts"));
    int64_t unpacked = 0;
    std::vector<std::pair<int64_t, Sample*>> seen;
    for (auto& sample : samples) {
        seen.emplace_back(unpacked + static_cast<int32_t>(delays.Next()), &sample);
        unpacked += durations.Next();
    }
    std::ranges::sort(seen);
    for (auto [time, sample] : seen) {
        sample->turn = times.size();
        times.push_back(static_cast<double>(time - seen.front().first) / unitsPerSecond);
    }
    length = std::max(static_cast<double>(unpacked) / unitsPerSecond, times.back());
}

/// The decoder of the library OpenH264. It may return a sample's picture only when later samples have been
/// decoded, or after Flush().
class H264Codec {
public:
    H264Codec() {
        SDecodingParam setup{};
        setup.sVideoProperty.size = sizeof setup.sVideoProperty;
        setup.sVideoProperty.eVideoBsType = VIDEO_BITSTREAM_AVC;
        setup.eEcActiveIdc = ERROR_CON_DISABLE;
        if (WelsCreateDecoder(&codec)) return;
        int quiet = WELS_LOG_QUIET;
        codec->SetOption(DECODER_OPTION_TRACE_LEVEL, &quiet);
        isReady = codec->Initialize(&setup) == 0;
    }
    ~H264Codec() {
        if (!codec) return;
        if (isReady) codec->Uninitialize();
        WelsDestroyDecoder(codec);
    }
    H264Codec(const H264Codec&) = delete;
    H264Codec& operator=(const H264Codec&) = delete;

    /// Decodes one sample; `sample` is its index. The picture may come out only after a later call: Sample()
    /// returns the index to which the current picture belongs. Returns false if the sample is damaged.
    bool Decode(const std::vector<uint8_t>& stream, size_t sample) {
        info = {};
        info.uiInBsTimeStamp = sample;
        return isReady && codec->DecodeFrameNoDelay(stream.data(), static_cast<int>(stream.size()), planes,
                                                    &info) == dsErrorFree;
    }
    /// Makes the decoder return the next picture that it still holds back. If there is none, HasPicture() is
    /// false.
    void Flush() {
        info = {};
        if (isReady) codec->FlushFrame(planes, &info);
    }

    /// Whether the last Decode() or Flush() returned a picture. The picture is valid until the next call.
    bool HasPicture() const { return info.iBufferStatus == 1; }
    size_t Sample() const { return info.uiOutYuvTimeStamp; }  ///< index of the picture's sample
    UnpackedPicture Picture() const {
        auto& buffer = info.UsrData.sSystemBuffer;
        return {planes[0],         planes[1],     planes[2],     buffer.iStride[0],
                buffer.iStride[1], buffer.iWidth, buffer.iHeight};
    }

private:
    ISVCDecoder* codec = nullptr;
    bool isReady = false;
    uint8_t* planes[3]{};
    SBufferInfo info{};
};

class H264Decoder : public FilmDecoder {
public:
    explicit H264Decoder(const Mp4Film& film) : film(film) {}

    /// The codec may return pictures in another order than they are shown. A picture that comes too early is
    /// copied to `early` until its turn.
    const UnpackedPicture* Next() override {
        constexpr size_t MostEarly = 16;
        auto turn = turns++;
        std::erase_if(early, [&](auto& one) { return one.turn < turn; });
        auto known = std::ranges::find(early, turn, &Early::turn);
        if (known != early.end()) return &known->picture;
        while (early.size() < MostEarly && Unpack()) {
            if (unpackedTurn == turn) return &unpacked;
            early.emplace_back(unpackedTurn, unpacked);
        }
        return nullptr;
    }

private:
    /// A copy of a picture that waits for its turn.
    struct Early {
        Early(size_t turn, const UnpackedPicture& from) : turn(turn), picture(from) {
            auto colourHeight = (from.height + 1) / 2;
            Keep(picture.bright, from.brightStride * from.height, bright);
            Keep(picture.blue, from.colourStride * colourHeight, blue);
            Keep(picture.red, from.colourStride * colourHeight, red);
        }
        static void Keep(const uint8_t*& plane, int size, std::vector<uint8_t>& in) {
            in.assign(plane, plane + size);
            plane = in.data();
        }
        size_t turn;
        UnpackedPicture picture;
        std::vector<uint8_t> bright, blue, red;
    };

    /// Decodes samples until the codec returns a picture. Returns false at the end of the film, or if it is
    /// damaged.
    ///
    /// Before each IDR picture (one that needs no earlier picture), flushes the codec and replaces it by a
    /// new one, because of two faults in OpenH264: version 2.3 mixes up the pictures before and after an IDR
    /// picture, and version 2.6 never frees the memory of flushed pictures.
    bool Unpack() {
        do {
            if (stream.empty() && next < film.samples.size() && !AppendSample(film.samples[next].packed))
                return false;
            if (codec && (stream.empty() || isFresh)) {
                codec->Flush();
                if (codec->HasPicture()) break;
                codec.reset();
            }
            if (stream.empty()) return false;
            if (!codec) {
                codec.emplace();
                stream.insert(stream.begin(), film.setup.begin(), film.setup.end());
            }
            auto isWhole = codec->Decode(stream, next++);
            stream.clear();
            if (!isWhole) return false;
        } while (!codec->HasPicture());
        if (codec->Sample() >= film.samples.size()) return false;
        unpackedTurn = film.samples[codec->Sample()].turn;
        unpacked = codec->Picture();
        // Refuse larger pictures than the file's header says: the film's limits were checked with that size.
        // Up to 15 pixels more are allowed, because H.264 encodes blocks of 16 x 16 pixels.
        return unpacked.width < film.width + 16 && unpacked.height < film.height + 16;
    }
    /// Appends a sample to `stream` in the codec's format: each H.264 unit begins with StartOfUnit instead of
    /// its length. Returns false if the sample is damaged.
    bool AppendSample(Bytes sample) try {
        constexpr uint8_t TypeMask = 31, IdrPicture = 5;
        isFresh = false;
        for (Cursor units(sample); !units.IsAtEnd();) {
            auto unit = units.Take(units.Number(film.sizeOfLengths));
            isFresh |= !unit.empty() && (unit[0] & TypeMask) == IdrPicture;
            AppendUnit(stream, unit);
        }
        return true;
    } catch (const std::out_of_range&) {
        return false;
    }

    const Mp4Film& film;
    std::optional<H264Codec> codec;
    size_t next = 0;              ///< index of the next sample to decode
    std::vector<uint8_t> stream;  ///< the next sample in the codec's format, or empty
    bool isFresh = false;         ///< the next sample is an IDR picture, see Unpack()
    size_t turns = 0;             ///< index of the picture that the next call of Next() returns
    UnpackedPicture unpacked;
    size_t unpackedTurn = 0;
    std::vector<Early> early;
};

std::unique_ptr<FilmDecoder> Mp4Film::Begin() const { return std::make_unique<H264Decoder>(*this); }

}  // namespace

std::unique_ptr<Film> ReadMp4(std::span<const uint8_t> file) {
    try {
        return std::make_unique<Mp4Film>(file);
    } catch (const std::out_of_range&) {
        return nullptr;
    }
}

}  // namespace platform
