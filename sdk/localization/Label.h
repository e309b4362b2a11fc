#pragma once

#include "platform/canvas/TextBox.h"
#include "sdk/json/ContentContainer.h"
#include "sdk/localization/LocalizedLabelController.h"

namespace Veltrane::UI {

/// What whoever takes a label for a plain text box sets is shown as it stands.
class LiteralTextBox : public TextBox {
public:
    void SetText(std::string value) final { SetLiteralText(std::move(value)); }

protected:
    virtual void SetLiteralText(std::string value) = 0;
};

/// A label shows a value of one of these types.
template <class T>
class LabelContent : public IContentContainer<T> {
public:
    T Content() const final;
    void SetContent(const T& content) final;

protected:
    virtual const std::string& ContentText() const = 0;
    virtual void SetContentText(std::string text) = 0;
};

/// The text of windows: a text box with what LocalizedLabelController tells.
class Label : public LiteralTextBox,
              public Localization::LocalizedLabelController,
              public LabelContent<std::string>,
              public LabelContent<int32_t>,
              public LabelContent<float> {
public:
    static void Describe(TypeBuilder<Label>& type);
    Label();

    using LocalizedLabelController::SetText;  ///< by key

    /// Shows a text in visual order as it stands, every blank of it, from now on whatever else the label is
    /// told: for fields that set a caret between its letters.
    void ShowAsTyped(std::string visualText);

    int32_t DefaultFontSize() const { return defaultFontSize; }  ///< that of a text that finds room
    void SetDefaultFontSize(int32_t value);
    void SetFont(std::shared_ptr<Font> value) override;
    /// The text is shrunk and wrapped to find room, not only wrapped.
    bool FitToTransform() const { return fitToTransform; }
    void SetFitToTransform(bool value);
    bool SupportRichText() const { return supportRichText; }
    void SetSupportRichText(bool value);

    float PreferredWidth() override;
    float PreferredHeight() override;

    void Paint(Brush& brush) override;

    void OnEnable() override;
    void OnDestroy() override;

private:
    void Initialize();
    void DivideWork();

    void SetLiteralText(std::string value) override { SetTextDirectly(std::move(value)); }
    const std::string& ContentText() const override { return Text(); }
    void SetContentText(std::string text) override { SetTextDirectly(std::move(text)); }

    bool IsShown() const override { return IsActive(); }
    Localization::LabelLook Look() const override;
    std::shared_ptr<Font> DrawnFont() const override { return ShownFont(); }
    void DrawWithFont(std::shared_ptr<Font> font) override { TextBox::SetFont(std::move(font)); }
    void ApplyScale(float scale) override;
    void ShowVisualText(std::string text) override {
        if (!isTypedInto) TextBox::SetText(std::move(text));
    }
    Object* Context() const override { return &Owner(); }

    bool fitToTransform = true;
    bool supportRichText = false;
    int32_t defaultFontSize = 0;  ///< 0: the font size it was made with
    bool isInitialized = false;
    bool wrapsByItself = false;  ///< when nobody fits it
    bool isTypedInto = false;
    Vector2 size;
    ScopedConnection resizes;
};

}  // namespace Veltrane::UI
