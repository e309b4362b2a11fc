#pragma once

#include "platform/scene/Component.h"
#include "sdk/core/TesterContract.h"

namespace Veltrane::TesterGUI {

/// Section of the tester overlay that lists all objects of the loaded scenes with the fields of their
/// components. The tester can change numbers and flags, and call methods without parameters. The entry of an
/// object is filled when it is first opened.
class BasicInspectorFoldout : public ITesterGUIFoldout {
public:
    static void Describe(TypeBuilder<BasicInspectorFoldout>& type);
    std::string Name() const override { return "Basic Inspector"; }
    void FillContent(IElementFactory& factory) override;

private:
    static void AddObject(IElementFactory& factory, SceneObject& object, const std::string& format);
    static void AddChildren(IElementFactory& factory, SceneObject& object);
    static void AddLazily(IElementFactory& factory, const std::string& title, SceneObject& object,
                          std::function<void(IElementFactory&, SceneObject&)> fill);
    static void FillObject(IElementFactory& factory, SceneObject& object);
    static void FillComponent(IElementFactory& factory, const Ref<Component>& component);
    static void AddField(IElementFactory& factory, const Ref<Component>& component, const Field& field);
};

}  // namespace Veltrane::TesterGUI
