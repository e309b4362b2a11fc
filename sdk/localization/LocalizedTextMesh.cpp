/*
 * Connects a translated label to the TextMesh of the same object. The first OnEnable() looks up
 * the mesh, applies the authored defaults and hands the mesh's font to the label controller; later
 * calls only bring a dirty text up to date. The controller works through the overrides: Look()
 * supplies limits and font settings, and ShowVisualText() puts the finished text into the mesh.
 */
#include "sdk/localization/LocalizedTextMesh.h"

#include "platform/core/EngineLog.h"
#include "sdk/localization/DescribeTextForms.h"

namespace Veltrane::Localization {

void LocalizedTextMesh::Describe(TypeBuilder<LocalizedTextMesh>& type) {
    DescribeText(type);
    DescribeTextForms<std::string>(type);
    type.Field<&LocalizedTextMesh::maximumWidth>()
        .Field<&LocalizedTextMesh::maximumHeight>()
        .Field<&LocalizedTextMesh::defaultCharacterScale>()
        .Field<&LocalizedTextMesh::defaultFontSize>()
        .Field<&LocalizedTextMesh::defaultFontStyle>()
        .Method("SetMaxWidth", &LocalizedTextMesh::SetMaxWidth)
        .Method("SetMaxHeight", &LocalizedTextMesh::SetMaxHeight)
        .Method("SetFont", &LocalizedTextMesh::SetFont);
}

void LocalizedTextMesh::OnEnable() {
    // If no TextMesh was found, `mesh` stays null and the next OnEnable() tries again.
    if (mesh || Initialize()) UpdateIfDirty();
}

bool LocalizedTextMesh::Initialize() {
    mesh = Find<TextMesh>();
    if (!mesh) {
        EngineLog::Error("TextMesh is missing on LocalizedTextMesh!", &Owner());
        return false;
    }
    // Look() divides by this scale, so it must be above 0. It is taken from the mesh before
    // StartShowing(), because ApplyScale() later overwrites characterSize with a shrunk value.
    if (defaultCharacterScale <= 0) defaultCharacterScale = mesh->characterSize > 0 ? mesh->characterSize : 1;
    if (defaultFontSize > 1) mesh->fontSize = defaultFontSize;
    if (defaultFontStyle > FontStyle::Normal) mesh->fontStyle = defaultFontStyle;
    StartShowing(mesh->ShownFont());
    return true;
}

LabelLook LocalizedTextMesh::Look() const {
    // Converts the limits to a characterSize of 1, which fontPixelScale refers to, too. A maximum
    // width of 10 at scale 0.5 becomes 20.
    return {.maximumWidth = maximumWidth / defaultCharacterScale,
            .maximumHeight = maximumHeight / defaultCharacterScale,
            .fontSize = mesh->ShownFontSize(),
            .fontStyle = mesh->fontStyle,
            .lineSpacing = mesh->lineSpacing,
            .fontPixelScale = TextMesh::MetresPerPixel,
            .supportRichText = mesh->supportRichText};
}

void LocalizedTextMesh::ShowVisualText(std::string text) {
    mesh->text = std::move(text);
    // Assigning members doesn't change the picture. A font or scale that was set before also
    // becomes visible only with this rebuild.
    mesh->Update();
}

void LocalizedTextMesh::SetMaxWidth(float value) {
    if (maximumWidth == value) return;
    maximumWidth = value;
    MarkDirty();
}

void LocalizedTextMesh::SetMaxHeight(float value) {
    if (maximumHeight == value) return;
    maximumHeight = value;
    MarkDirty();
}

void LocalizedTextMesh::SetFont(std::shared_ptr<Font> font) {
    // If `font` is InitialFont() already, keep the font that is shown: it may be a replacement, because
    // InitialFont() lacks some letters.
    auto isOwn = font && font == InitialFont();
    if (!mesh || isOwn || font == mesh->ShownFont()) return;
    mesh->font = font;
    SetInitialFont(std::move(font));
}

void RegisterLocalizedTextMesh(TypeRegistry& types) {
    AddComponent<TextMesh>(types, "Veltrane.Localization.TextMesh");
    AddComponent<LocalizedTextMesh>(types, "Veltrane.Localization.LocalizedTextMesh");
}

}  // namespace Veltrane::Localization
