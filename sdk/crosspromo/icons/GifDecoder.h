#pragma once

#include <array>
#include <span>
#include <stdexcept>
#include <string>

#include "sdk/crosspromo/icons/GifImage.h"

namespace Veltrane::CrossPromo {

/// Why a GIF can't be read, or not any further.
class GifError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Reads a GIF's pictures one after the other.
///
///     GifDecoder decoder(file);
///     while (auto image = decoder.NextImage()) pictures.push_back(image->Clone());
///
/// Its canvas is simpler than the format's: the way in which a picture is to go acts on the whole canvas, and
/// before that picture is drawn.
class GifDecoder {
public:
    /// Icons are far smaller. A file of a few bytes may ask for gigabytes.
    static constexpr size_t MaxPixels = 2048 * 2048;
    /// On all canvases together: eight bytes are enough to ask for another one.
    static constexpr size_t MaxPixelsInAll = 16 * MaxPixels;

    explicit GifDecoder(std::span<const std::byte> file) : input(file) {}
    void Load(std::span<const std::byte> file) { *this = GifDecoder(file); }  ///< has to outlive the decoder

    /// None at the end; throws GifError. It is drawn over by the next one: clone it.
    const GifImage* NextImage();

private:
    using Pixels = GifImage::Pixels;
    using ColorTable = std::array<uint32_t, 256>;
    static constexpr uint16_t NoTransparency = 65535;

    uint8_t ReadByte();
    uint16_t ReadShort();
    std::span<const std::byte> Take(size_t count);
    void SkipSubBlocks();
    void ReadColorTable(ColorTable& table, uint8_t flags);
    void ReadHeader();
    void ReadGraphicControl();
    bool ReadImage();  ///< false when there is nothing to see
    void GatherSubBlocks();
    void Decompress(uint8_t minimumCodeSize);
    bool Paint(std::span<const uint8_t> symbols);  ///< false below the last row
    void SortInterlacedRows();
    std::shared_ptr<Pixels> MakeCanvas(const Pixels* like = nullptr);  ///< empty, or a copy

    std::span<const std::byte> input;
    size_t pointer = 0;  ///< 0: the header comes next
    uint16_t width = 0, height = 0;
    size_t pixelsInAll = 0;
    ColorTable globalColorTable{}, localColorTable{};
    const ColorTable* activeColorTable = nullptr;
    uint16_t transparentIndex = NoTransparency;
    GifImage gifImage;
    std::shared_ptr<Pixels> output, previousImage;  ///< may be the same

    uint16_t imageLeft = 0, imageTop = 0, imageWidth = 0;
    size_t row = 0, column = 0;    ///< of the image, where painting goes on
    std::vector<uint8_t> codes;    ///< of the image, without the lengths between them
    std::vector<uint8_t> symbols;  ///< see Decompress()
};

}  // namespace Veltrane::CrossPromo
