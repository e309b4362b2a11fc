#pragma once

#include "platform/core/Errors.h"
#include "sdk/tester/ElementFactory.h"
#include "sdk/tester/ValueBox.h"

/// A section of the tester overlay, filled without an overlay: reads it and works it as a tester does.
///
///     FilledSection section(foldout);
///     section.Press("Prepare()");
///     EXPECT_THAT(section.Texts(), Contains("Ready"));
class FilledSection {
public:
    using Element = Veltrane::TesterGUI::VisualElement;

    explicit FilledSection(Veltrane::TesterGUI::ITesterGUIFoldout& section)
        : factory(Veltrane::TesterGUI::ElementFactory::ForSection(section.Name())) {
        factory->SetExpanded(true);
        section.FillContent(*factory);
    }

    /// Everything that can be read, from above: "name = value" for values, titles of foldouts and what is in
    /// them, open or not.
    std::vector<std::string> Texts() const {
        std::vector<std::string> texts;
        Visit(*factory->Content(), [&](Element& element) {
            auto text = TextOf(element);
            if (!text.empty() && &element != factory->Content().get()) texts.push_back(text);
            return false;
        });
        return texts;
    }

    /// The first element of type T with this text, below `within` if that is given. Throws if there is none.
    template <class T>
    T& Find(const std::string& text, Element* within = nullptr) const {
        T* found = nullptr;
        Visit(within ? *within : *factory->Content(), [&](Element& element) {
            auto candidate = dynamic_cast<T*>(&element);
            if (candidate && TextOf(element) == text) found = candidate;
            return found != nullptr;
        });
        if (!found) throw platform::ArgumentError("The section has no \"" + text + "\".");
        return *found;
    }
    void Press(const std::string& text, Element* within = nullptr) const {
        Find<Veltrane::TesterGUI::Button>(text, within).Click();
    }

    const std::shared_ptr<Veltrane::TesterGUI::ElementFactory> factory;

private:
    template <class Look>
    static bool Visit(Element& element, const Look& look) {
        if (look(element)) return true;
        for (auto& child : element.Children()) {
            if (Visit(*child, look)) return true;
        }
        return false;
    }

    static std::string TextOf(const Element& element) {
        using namespace Veltrane::TesterGUI;
        if (auto textElement = dynamic_cast<const platform::Elements::TextElement*>(&element))
            return textElement->Text();
        if (auto slider = dynamic_cast<const Slider*>(&element)) return slider->Text();
        if (auto choice = dynamic_cast<const DropDown*>(&element)) return choice->Text();
        if (auto field = dynamic_cast<const TextField*>(&element)) return field->Label();
        auto value = dynamic_cast<const ValueBox*>(&element);
        return value ? value->Name() + " = " + value->Value().value_or("no value") : "";
    }
};
