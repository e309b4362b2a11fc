/*
 * Fills the template of a named value, with the copy button active only while there is a value
 * that may be copied.
 */
#include "sdk/tester/ValueBox.h"

#include "platform/canvas/Button.h"
#include "platform/elements/Bodies.h"
#include "platform/input/Input.h"
#include "sdk/tester/UIStyles.h"

namespace Veltrane::TesterGUI {

using namespace platform::Elements;

ValueBox::ValueBox(std::string name, NullableString value, bool isCopyable)
    : Element(UIStyles::valueBoxClass),
      name(std::move(name)),
      value(std::move(value)),
      isCopyable(isCopyable) {}

void ValueBox::Copy() const {
    // IsCopyable() is false for an empty value, so it also protects the dereference here.
    if (IsCopyable()) Input::Current().SetClipboardText(*value);
}

void ValueBox::Connect(SceneObject& body) {
    if (auto key = ButtonAt(body, "Head/Copy"))
        connections.push_back(key->Clicked.Add(this, &ValueBox::Copy));
}

void ValueBox::Renew(SceneObject& body) {
    Element::Renew(body);
    ShowText(body, "Head/Name", name);
    ShowText(body, "Text", value.value_or("no value"));
    // Evaluated on each renewal, because the template's button may be active by default.
    if (auto key = body.FindChild("Head/Copy")) key->SetActive(IsCopyable());
}

}  // namespace Veltrane::TesterGUI
