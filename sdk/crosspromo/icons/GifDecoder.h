#pragma once

#include <array>
#include <span>
#include <stdexcept>
#include <string>

#include "sdk/crosspromo/icons/GifImage.h"

namespace Veltrane::CrossPromo {

/// Thrown if a GIF file is damaged or has an unknown format. Pictures that were read before are valid.
class GifError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Reads a GIF's pictures one after the other.
///
///     GifDecoder decoder(file);
///     while (auto image = decoder.NextImage()) pictures.push_back(image->Clone());
///
/// A GIF file tells for each picture whether the canvas is cleared or restored after it was shown (its
/// disposal method). This class simplifies that: it clears or restores the canvas before it draws the
/// picture, and always the whole canvas, not only the picture's area.
class GifDecoder {
public:
    /// Limit for the size of the canvas. Icons are far smaller, but a damaged file of a few bytes could
    /// demand gigabytes.
    static constexpr size_t MaxPixels = 2048 * 2048;
    /// Limit for all canvases of a file together, because eight bytes in the file are enough to create
    /// another one.
    static constexpr size_t MaxPixelsInAll = 16 * MaxPixels;

    // The bytes of `file` aren't copied. They must outlive the decoder.
    explicit GifDecoder(std::span<const std::byte> file) : input(file) {}
    void Load(std::span<const std::byte> file) { *this = GifDecoder(file); }

    /// Returns the next picture, or null at the end of the file. Throws GifError. The next call overwrites
    /// the picture, so use Clone() to keep it.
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
    bool ReadImage();  ///< returns false if the image is empty
    void GatherSubBlocks();
    void Decompress(uint8_t minimumCodeSize);
    /// Paints the next symbols of the image. Returns false if the rest of the image is invisible.
    bool Paint(std::span<const uint8_t> symbols);
    size_t InterlacedRow(size_t position) const;
    std::shared_ptr<Pixels> MakeCanvas(const Pixels* like = nullptr);  ///< transparent, or a copy of `like`

    std::span<const std::byte> input;
    size_t pointer = 0;  ///< position in `input`; 0 before the header is read
    uint16_t width = 0, height = 0;
    size_t pixelsInAll = 0;  ///< size of all canvases so far
    ColorTable globalColorTable{}, localColorTable{};
    const ColorTable* activeColorTable = nullptr;
    uint16_t transparentIndex = NoTransparency;
    GifImage gifImage;
    /// The current canvas, and an earlier one, which is restored if the file demands it. Both may be the same
    /// object.
    std::shared_ptr<Pixels> output, previousImage;

    uint16_t imageLeft = 0, imageTop = 0, imageWidth = 0, imageHeight = 0;
    bool isInterlaced = false;     ///< the file doesn't have the image's rows from top to bottom
    size_t row = 0, column = 0;    ///< position of the next symbol, with the rows in the file's order
    std::vector<uint8_t> codes;    ///< compressed data of the image
    std::vector<uint8_t> symbols;  ///< colour indices, see Decompress()
};

}  // namespace Veltrane::CrossPromo
