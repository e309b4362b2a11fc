#pragma once

#include "platform/canvas/TextBox.h"
#include "sdk/json/ContentContainer.h"
#include "sdk/localization/LocalizedLabelController.h"

namespace Veltrane::UI {

/// Makes TextBox::SetText() show its text without translating it, because code that uses a label as a TextBox
/// doesn't know translation keys.
class LiteralTextBox : public TextBox {
public:
    void SetText(std::string value) final { SetLiteralText(std::move(value)); }

protected:
    virtual void SetLiteralText(std::string value) = 0;
};

/// Reads and writes the text of a label as a value of type T.
template <class T>
class LabelContent : public IContentContainer<T> {
public:
    T Content() const final;
    void SetContent(const T& content) final;

protected:
    virtual const std::string& ContentText() const = 0;
    virtual void SetContentText(std::string text) = 0;
};

/// The text element of windows: a text box that is translated and made to fit by LocalizedLabelController.
class Label : public LiteralTextBox,
              public Localization::LocalizedLabelController,
              public LabelContent<std::string>,
              public LabelContent<int32_t>,
              public LabelContent<float> {
public:
    static void Describe(TypeBuilder<Label>& type);
    Label();

    using LocalizedLabelController::SetText;  ///< takes a translation key

    /// For input fields, which draw a caret between the letters: shows exactly this text, without
    /// translating, wrapping or shrinking it. The text must be in drawing order. From then on, only this
    /// method changes the text that the label shows.
    void ShowAsTyped(std::string visualText);

    int32_t DefaultFontSize() const { return defaultFontSize; }  ///< font size of a text that isn't shrunk
    void SetDefaultFontSize(int32_t value);
    void SetFont(std::shared_ptr<Font> value) override;
    /// Whether a text that is too large is shrunk until it fits. If not, its lines are only wrapped.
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
    int32_t defaultFontSize = 0;  ///< if 0, the text box's own font size is used
    bool isInitialized = false;
    bool wrapsByItself = false;  ///< whether the text box wraps lines if fitToTransform is off
    bool isTypedInto = false;    ///< true after ShowAsTyped(): only that method may change the text
    Vector2 size;
    ScopedConnection resizes;
};

}  // namespace Veltrane::UI
