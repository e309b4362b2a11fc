#pragma once

// How any module adds a section to the tester overlay without knowing the overlay:
//
//     class AudioFoldout : public ITesterGUIFoldout {
//         std::string Name() const override { return "Audio"; }
//         void FillContent(IElementFactory& factory) override {
//             ElementFactoryExtensions::AddLabel(factory, "No sound is playing");
//         }
//     };
//
// The overlay makes one of every registered class that implements it.

#include <memory>
#include <string>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane::TesterGUI {

/// Something to see in the overlay. Only the overlay knows more of it.
class VisualElement;
using VisualElementRef = std::shared_ptr<VisualElement>;

/// Makes the rows of one section. What it gets for somebody is seen once it is added.
class IElementFactory {
public:
    virtual ~IElementFactory() = default;
    virtual void Add(const VisualElementRef& element) = 0;
    virtual VisualElementRef GetLabel(std::string_view label) = 0;
    virtual VisualElementRef GetCopiableValue(std::string_view label, const NullableString& value) = 0;
};

class ITesterGUIFoldout {
public:
    virtual ~ITesterGUIFoldout() = default;
    virtual std::string Name() const = 0;  ///< the section's title
    virtual void FillContent(IElementFactory& factory) = 0;
};

/// Makes a row and adds it.
struct ElementFactoryExtensions {
    static VisualElementRef AddLabel(IElementFactory& factory, std::string_view label) {
        return Add(factory, factory.GetLabel(label));
    }
    static VisualElementRef AddCopiableValue(IElementFactory& factory, std::string_view label,
                                             const NullableString& value) {
        return Add(factory, factory.GetCopiableValue(label, value));
    }

private:
    static VisualElementRef Add(IElementFactory& factory, VisualElementRef element) {
        factory.Add(element);
        return element;
    }
};

}  // namespace Veltrane::TesterGUI
