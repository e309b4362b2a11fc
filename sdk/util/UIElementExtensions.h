/*
 * Builds labels and spacers and styles elements that are held by shared_ptr. The setters return
 * the pointer they were given, with its own type, so a Label is still a Label after several nested
 * calls. Font size, opacity and colour are set on the element directly; radius, padding, margin
 * and border go through Change, which edits a copy of the element's frame and sets it again. The
 * parent may be null, but an element to be styled must not be.
 */
#pragma once

#include "platform/elements/Label.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Utility {

/// Functions that create and style UI elements. They return the element, so that calls can be nested:
///
///     using Looks = UIElementExtensions;
///     Looks::SetColor(Looks::AddLabelSmall(box, "Beta"), Orange);
class UIElementExtensions {
public:
    using Element = platform::Elements::Element;
    using Label = platform::Elements::Label;
    // The compiler sees through this alias, so it deduces T from a shared_ptr<Label> and callers
    // needn't name the type.
    template <class T>
    using Ref = std::shared_ptr<T>;

    // Create an element, add it to `content` and return it. If `content` is null, it is only returned.
    static Ref<Label> AddLabel(const Ref<Element>& content, const std::string& text) {
        return AddTo(content, std::make_shared<Label>(text));
    }
    static Ref<Label> AddLabelHeader(const Ref<Element>& content, const std::string& text) {
        return SetFontSize(AddLabel(content, text), 16);
    }
    static Ref<Label> AddLabelSmall(const Ref<Element>& content, const std::string& text) {
        // The label gets its whole style before AddTo puts it into `content`. Only the padding's x
        // is set; its y stays as it was in the frame.
        auto label = SetOpacity(SetFontSize(std::make_shared<Label>(text), 10), 0.65f);
        return AddTo(content, Change(label, [](auto& frame) { frame.padding.x = 4; }));
    }
    static Ref<Element> AddSpace(const Ref<Element>& content, float height) {
        auto space = std::make_shared<Element>();
        space->SetHeight(height);
        return AddTo(content, space);
    }

    template <class T>
    static Ref<T> SetFontSize(const Ref<T>& label, int size) {
        label->SetFontSize(size);
        return label;
    }
    template <class T>
    static Ref<T> SetOpacity(const Ref<T>& element, float opacity) {
        element->SetOpacity(opacity);
        return element;
    }
    template <class T>
    static Ref<T> SetColor(const Ref<T>& label, const Color& color) {
        label->SetColor(color);
        return label;
    }

    // Change the frame around an element. Each value applies to all four sides or corners.
    template <class T>
    static Ref<T> SetBorderRadius(const Ref<T>& element, float radius) {
        return Change(element, [&](auto& frame) { frame.radius = radius; });
    }
    template <class T>
    static Ref<T> SetPadding(const Ref<T>& element, float padding) {
        return Change(element, [&](auto& frame) { frame.padding = {padding, padding}; });
    }
    template <class T>
    static Ref<T> SetMargin(const Ref<T>& element, float margin) {
        return Change(element, [&](auto& frame) { frame.margin = margin; });
    }
    template <class T>
    static Ref<T> SetBorder(const Ref<T>& element, int width) {
        // Takes whole numbers and passes them on as float: 2 becomes a border of 2.0.
        return SetBorderWidth(element, static_cast<float>(width));
    }
    template <class T>
    static Ref<T> SetBorderWidth(const Ref<T>& element, float width) {
        return Change(element, [&](auto& frame) { frame.border = width; });
    }
    template <class T>
    static Ref<T> SetBorderColor(const Ref<T>& element, const Color& color) {
        return Change(element, [&](auto& frame) { frame.borderColor = color; });
    }
    template <class T>
    static Ref<T> MakeElementBubble(const Ref<T>& content) {
        // Replaces fill, radius, margin, padding and clipping in one step. Border width and colour
        // keep their values, because Change starts from the element's present frame.
        return Change(content, [](auto& frame) {
            frame.fill = {0.35f, 0.35f, 0.35f, 0.35f};
            frame.radius = frame.margin = 5;
            frame.padding = {4, 5};
            frame.isClipping = true;
        });
    }

private:
    // The child keeps its own type T, while the parent is a plain Element; so AddLabel can return
    // a Label that SetFontSize accepts.
    template <class T>
    static Ref<T> AddTo(const Ref<Element>& content, const Ref<T>& added) {
        if (content) content->Add(added);
        return added;
    }
    template <class T, class Call>
    static Ref<T> Change(const Ref<T>& element, const Call& change) {
        // An element without a frame of its own starts from a default one. `frame` is a copy, so
        // the change has no effect until SetFrame. Because the other fields are carried over,
        // SetPadding(SetMargin(e, 3), 8) results in margin 3 and padding 8.
        auto frame = element->OwnFrame().value_or(platform::Elements::Frame());
        change(frame);
        element->SetFrame(frame);
        return element;
    }
};

}  // namespace Veltrane::Utility
