#include "sdk/crosspromo/icons/GifDecoder.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace Veltrane::CrossPromo {
namespace {

enum Block : uint8_t { Extension = 0x21, Image = 0x2C, End = 0x3B };
constexpr uint8_t GraphicControl = 0xF9;
enum ImageFlag : uint8_t { TableSizeMask = 7, Interlaced = 64, HasColorTable = 128 };
enum ControlFlag : uint8_t { HasTransparency = 1, DisposalMask = 12 };
enum Disposal : uint8_t { RestoreBackground = 8, ReturnToPrevious = 12 };

uint32_t ColorOf(std::byte red, std::byte green, std::byte blue) {
    return std::bit_cast<uint32_t>(std::array{red, green, blue, std::byte{255}});
}

/// Returns the LZW code that begins at the bit `firstBit`. Always reads four bytes, so `codes` needs four
/// spare bytes at its end.
uint32_t CodeAt(const uint8_t* codes, size_t firstBit, uint32_t bits) {
    uint32_t word;
    std::memcpy(&word, codes + firstBit / 8, sizeof word);
    if constexpr (std::endian::native == std::endian::big) word = __builtin_bswap32(word);
    return word >> (firstBit % 8) & ((1u << bits) - 1);
}

/// Repeat() copies this many symbols at a time, so it may write up to 7 symbols more than it was asked for.
/// The target must have room for them.
constexpr size_t Slack = 8;

/// Copies `length` symbols from `from` to `to`, which lies behind it. If `length` is larger than the distance
/// between them, the symbols between them are repeated.
void Repeat(const uint8_t* from, uint8_t* to, size_t length) {
    if (to - from >= static_cast<ptrdiff_t>(Slack)) {
        for (size_t i = 0; i < length; i += Slack) std::memcpy(to + i, from + i, Slack);
    } else {
        for (size_t i = 0; i < length; ++i) to[i] = from[i];
    }
}

}  // namespace

std::span<const std::byte> GifDecoder::Take(size_t count) {
    if (count > input.size() - pointer) throw GifError("Invalid data");
    pointer += count;
    return input.subspan(pointer - count, count);
}

uint8_t GifDecoder::ReadByte() { return static_cast<uint8_t>(Take(1)[0]); }

uint16_t GifDecoder::ReadShort() {
    auto bytes = Take(2);
    return static_cast<uint16_t>(static_cast<int>(bytes[0]) | static_cast<int>(bytes[1]) << 8);
}

void GifDecoder::SkipSubBlocks() {
    while (auto size = ReadByte()) Take(size);
}

void GifDecoder::ReadColorTable(ColorTable& table, uint8_t flags) {
    auto size = size_t{2} << (flags & TableSizeMask);
    auto bytes = Take(size * 3);
    for (size_t i = 0; i < size; ++i) table[i] = ColorOf(bytes[i * 3], bytes[i * 3 + 1], bytes[i * 3 + 2]);
}

void GifDecoder::ReadHeader() {
    constexpr size_t HeaderSize = 13, VersionSize = 6;
    if (input.size() < HeaderSize) throw GifError("Invalid data");
    std::string_view version(reinterpret_cast<const char*>(Take(VersionSize).data()), VersionSize);
    if (version != "GIF87a" && version != "GIF89a") throw GifError("Unsupported GIF version");
    width = ReadShort();
    height = ReadShort();
    if (width == 0 || height == 0 || size_t{width} * height > MaxPixels) throw GifError("Invalid data");
    auto flags = ReadByte();
    Take(2);  // background colour and pixel aspect ratio, both unused
    if (flags & HasColorTable) ReadColorTable(globalColorTable, flags);
    gifImage.width = width;
    gifImage.height = height;
}

const GifImage* GifDecoder::NextImage() {
    if (pointer == 0) ReadHeader();
    while (true) {
        switch (ReadByte()) {
            case Extension:
                if (ReadByte() == GraphicControl) {
                    ReadGraphicControl();
                } else {
                    SkipSubBlocks();
                }
                break;
            case Image:
                if (ReadImage()) return &gifImage;
                break;
            case End:
                return nullptr;
            default:
                throw GifError("Unexpected block type");
        }
    }
}

std::shared_ptr<GifImage::Pixels> GifDecoder::MakeCanvas(const Pixels* like) {
    auto size = size_t{width} * height;
    pixelsInAll += size;
    if (pixelsInAll > MaxPixelsInAll) throw GifError("Too many pictures");
    return like ? std::make_shared<Pixels>(*like) : std::make_shared<Pixels>(size);
}

void GifDecoder::ReadGraphicControl() {
    ReadByte();  // size of the block, always 4
    auto flags = ReadByte();
    gifImage.delayInMilliseconds = ReadShort() * 10;
    auto index = ReadByte();
    transparentIndex = flags & HasTransparency ? index : NoTransparency;
    ReadByte();  // end of the block
    switch (flags & DisposalMask) {
        case RestoreBackground:
            output = MakeCanvas();
            break;
        case ReturnToPrevious:
            output = MakeCanvas(previousImage.get());
            break;
        default:
            previousImage = output;
    }
}

bool GifDecoder::ReadImage() {
    imageLeft = ReadShort();
    imageTop = ReadShort();
    imageWidth = ReadShort();
    imageHeight = ReadShort();
    auto flags = ReadByte();
    isInterlaced = flags & Interlaced;
    if (flags & HasColorTable) ReadColorTable(localColorTable, flags);
    activeColorTable = flags & HasColorTable ? &localColorTable : &globalColorTable;
    auto minimumCodeSize = ReadByte();
    if (imageWidth == 0 || imageHeight == 0) {
        SkipSubBlocks();
        return false;
    }
    if (imageTop >= height) throw GifError("Invalid data");
    if (!output) output = previousImage = MakeCanvas();
    GatherSubBlocks();
    Decompress(minimumCodeSize);
    gifImage.rawImage = output;
    return true;
}

/// Copies the data of an image's sub-blocks into `codes`, without gaps, so that Decompress() can read four
/// bytes at a time.
void GifDecoder::GatherSubBlocks() {
    codes.clear();
    while (auto size = ReadByte()) {
        auto bytes = Take(size);
        auto data = reinterpret_cast<const uint8_t*>(bytes.data());
        codes.insert(codes.end(), data, data + size);
    }
}

/// Decodes the image's LZW data and paints it. Each code stands for a "text", a sequence of colour indices.
/// All decoded texts are written to `symbols`, one after the other. The table of codes doesn't copy them: it
/// only has the position and length of each code's text in `symbols`:
///
///     symbols:  0 1 2 … 255    │ texts since the last clear code │ texts after the table became full
///               codes 0 to 255 │ the other codes refer to these  │ no code refers to these: they are
///                              │                                 │ overwritten after they were painted
void GifDecoder::Decompress(uint8_t minimumCodeSize) {
    constexpr size_t MostCodes = 4096, Singles = 256;
    constexpr uint32_t LargestCodeSize = 11, WidestCode = 12;
    constexpr size_t Chunk = 1 << 16;
    struct Text {
        uint32_t start, length;
    };
    std::array<Text, MostCodes> table;
    for (uint32_t i = 0; i < Singles; ++i) table[i] = {i, 1};

    const auto size = std::min<uint32_t>(minimumCodeSize, LargestCodeSize);
    const uint32_t clear = 1u << size, end = clear + 1;
    uint32_t bits = size + 1, count = clear + 2;
    Text previous{0, 0};  // text of the previous code; empty after a clear code
    // Positions in `symbols`. All symbols before `written` are decoded, and all before `painted` are painted.
    // Symbols before `kept` must not be overwritten, because the table of codes refers to them.
    size_t written = Singles, painted = Singles, kept = Singles;
    if (symbols.size() < Chunk) symbols.resize(Chunk);
    for (size_t i = 0; i < Singles; ++i) symbols[i] = static_cast<uint8_t>(i);
    row = column = 0;

    auto paint = [&] {
        auto goesOn = Paint(std::span(symbols).subspan(painted, written - painted));
        painted = written;
        return goesOn;
    };

    const size_t lastBit = codes.size() * 8;
    codes.resize(codes.size() + sizeof(uint32_t));  // CodeAt() reads four bytes, even for the last code
    for (size_t at = 0; at + bits <= lastBit;) {
        auto code = CodeAt(codes.data(), at, bits);
        at += bits;
        if (code == clear) {
            if (!paint()) return;
            bits = size + 1;
            count = clear + 2;
            previous = {0, 0};
            written = painted = kept = Singles;
            continue;
        }
        if (code == end) break;

        Text text;
        if (code < count) {
            if (code < clear && code >= Singles) throw GifError("Invalid data");
            text = table[code];
        } else if (previous.length > 0) {
            // This code isn't in the table yet. It stands for the previous text, followed by the first symbol
            // of that text. Repeat() below adds this symbol, because it copies one symbol more than the
            // previous text has.
            text = {previous.start, previous.length + 1};
        } else {
            continue;
        }
        if (written + text.length + Slack > symbols.size())
            symbols.resize(std::max(symbols.size() * 2, written + text.length + Slack));
        Repeat(symbols.data() + text.start, symbols.data() + written, text.length);
        if (previous.length > 0 && count < MostCodes) {
            table[count++] = {previous.start, previous.length + 1};
            kept = written + 1;
        }
        previous = {static_cast<uint32_t>(written), text.length};
        written += text.length;
        if (count >= 1u << bits && bits < WidestCode) ++bits;

        if (written - painted < Chunk) continue;
        if (!paint()) return;
        if (count == MostCodes) written = painted = kept;
    }
    paint();
}

/// Returns which row of an interlaced image the file has at `position`. First comes every 8th row, then every
/// 8th from row 4 on, every 4th from row 2 on, and every 2nd from row 1 on.
size_t GifDecoder::InterlacedRow(size_t position) const {
    struct Group {
        size_t first, distance;
    };
    for (auto [first, distance] : {Group{0, 8}, Group{4, 8}, Group{2, 4}}) {
        auto count = (imageHeight + distance - 1 - first) / distance;
        if (position < count) return first + position * distance;
        position -= count;
    }
    return 1 + position * 2;
}

bool GifDecoder::Paint(std::span<const uint8_t> from) {
    auto& colors = *activeColorTable;
    const size_t rows = height - imageTop;  // from the image's upper edge to the canvas's lower edge
    const size_t columns = imageLeft < width ? std::min<size_t>(imageWidth, width - imageLeft) : 0;
    while (!from.empty()) {
        if (row >= (isInterlaced ? imageHeight : rows)) return false;
        auto y = isInterlaced ? InterlacedRow(row) : row;
        auto some = from.first(std::min(from.size(), imageWidth - column));
        from = from.subspan(some.size());
        auto shown = y < rows && column < columns ? std::min(some.size(), columns - column) : 0;
        auto to = shown ? output->data() + (rows - 1 - y) * width + imageLeft + column : nullptr;
        if (transparentIndex == NoTransparency) {
            for (size_t i = 0; i < shown; ++i) to[i] = colors[some[i]];
        } else {
            for (size_t i = 0; i < shown; ++i) {
                if (some[i] != transparentIndex) to[i] = colors[some[i]];
            }
        }
        column += some.size();
        if (column == imageWidth) {
            column = 0;
            ++row;
        }
    }
    return true;
}

}  // namespace Veltrane::CrossPromo
