#pragma once

#include "platform/elements/Element.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::TesterGUI {

/// A name with a value below it and, if `isCopyable`, a button that copies the value.
class ValueBox : public platform::Elements::Element {
public:
    ValueBox(std::string name, NullableString value, bool isCopyable);

    const std::string& Name() const { return name; }
    const NullableString& Value() const { return value; }
    bool IsCopyable() const { return isCopyable && value; }
    void Copy() const;  ///< copies the value to the system's clipboard

protected:
    void Connect(SceneObject& body) override;
    void Renew(SceneObject& body) override;

private:
    std::string name;
    NullableString value;
    bool isCopyable;
};

}  // namespace Veltrane::TesterGUI
