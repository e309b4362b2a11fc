#include "game/world/effects/WorldText.h"

#include <algorithm>

#include "platform/canvas/TextBox.h"
#include "platform/core/Text.h"
#include "platform/core/TypeSource.h"
#include "platform/fonts/Font.h"
#include "platform/render/PictureView.h"
#include "platform/scene/SceneObject.h"
#include "sdk/localization/TextMesh.h"

namespace Game {
namespace {

constexpr int FontSize = 64, Rim = 5;  // pixels: size of the letters, width of their outline

/// Blends a colour over an RGBA pixel. `share` is the colour's opacity, 0 to 1.
void Cover(std::span<uint8_t> pixel, const Color& color, float share) {
    auto below = static_cast<float>(pixel[3]) / 255 * (1 - share), all = share + below;
    if (all <= 0) return;
    auto mix = [&](uint8_t& part, float own) {
        part = static_cast<uint8_t>((own * 255 * share + static_cast<float>(part) * below) / all);
    };
    mix(pixel[0], color.red);
    mix(pixel[1], color.green);
    mix(pixel[2], color.blue);
    pixel[3] = static_cast<uint8_t>(all * 255);
}

/// Draws a letter over the picture. `pen` is the x position at which the letter begins, and `baseline` the
/// distance of the text's baseline from the top of the picture, both in pixels. If the glyph in the atlas has
/// another size than the letter, it is stretched.
void Stamp(Picture& picture, const Glyph& glyph, float pen, float baseline, const Color& color) {
    if (!glyph.atlas) return;
    auto& atlas = *glyph.atlas;
    auto whole = [](float value) { return static_cast<int>(std::round(value)); };
    auto fromX = whole(glyph.inAtlas.x * static_cast<float>(atlas.Width()));
    auto fromY = whole(glyph.inAtlas.y * static_cast<float>(atlas.Height()));
    auto left = whole(pen + glyph.box.x), top = whole(baseline - glyph.box.Top());
    auto columns = whole(glyph.inAtlas.width * static_cast<float>(atlas.Width()));
    auto rows = whole(glyph.inAtlas.height * static_cast<float>(atlas.Height()));
    auto width = whole(glyph.box.width), height = whole(glyph.box.height);
    auto pixels = picture.Change();
    for (int y = std::max(0, -top); y < std::min(height, picture.Height() - top); ++y) {
        for (int x = std::max(0, -left); x < std::min(width, picture.Width() - left); ++x) {
            auto column = fromX + x * columns / width, row = fromY + y * rows / height;
            auto from = static_cast<size_t>(row * atlas.Width() + column) * 4;
            auto to = static_cast<size_t>((top + y) * picture.Width() + left + x) * 4;
            auto inked = static_cast<float>(atlas.Pixels()[from + 3]) / 255;
            Cover(pixels.subspan(to, 4), color, inked * color.alpha);
        }
    }
}

}  // namespace

void WorldText::Describe(TypeBuilder<WorldText>& type) {
    type.Field<&WorldText::text>()
        .Field<&WorldText::height>()
        .Field<&WorldText::color>()
        .Field<&WorldText::rimColor>()
        .Method("SetText", &WorldText::SetText);
}

void WorldText::SetText(std::string value) {
    if (value == text) return;
    text = std::move(value);
    if (IsActive()) Show();
}

void WorldText::Show() {
    auto view = Find<PictureView>();
    if (!view) return;
    view->picture = Draw();
    auto metres = height / static_cast<float>(view->picture->Height());
    view->size = {static_cast<float>(view->picture->Width()) * metres, height};
}

std::shared_ptr<Picture> WorldText::Draw() const {
    auto font = Font::Default();
    auto width = static_cast<int>(font->WidthOf(text, FontSize));
    auto picture =
        std::make_shared<Picture>(width + 2 * Rim, static_cast<int>(font->LineHeight(FontSize)) + 2 * Rim);
    auto baseline = font->Ascent(FontSize) + Rim;
    auto write = [&](const Color& ink, auto glyphOf) {
        float pen = Rim;
        for (size_t at = 0; at < text.size();) {
            auto letter = NextCodePoint(text, at);
            Stamp(*picture, glyphOf(letter), pen, baseline, ink);
            pen += font->Advance(letter, FontSize);
        }
    };
    write(rimColor,
          [&](char32_t letter) -> auto& { return font->RimOf(letter, FontSize, FontStyle::Normal, Rim); });
    write(color, [&](char32_t letter) -> auto& { return font->GlyphOf(letter, FontSize); });
    return picture;
}

void ShowTextOn(const Ref<SceneObject>& object, const std::string& text) {
    if (!object) return;
    if (auto box = object->Find<TextBox>()) box->SetText(text);
    if (auto standing = object->Find<WorldText>()) standing->SetText(text);
    if (auto mesh = object->Find<Veltrane::Localization::TextMesh>()) {
        mesh->text = text;
        mesh->Update();
    }
}

void RegisterWorldText(TypeRegistry& types) { AddComponent<WorldText>(types, "Game.WorldText"); }

}  // namespace Game
