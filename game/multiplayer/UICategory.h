#pragma once

#include <map>
#include <string>

#include "game/multiplayer/PlaceableSO.h"
#include "platform/canvas/Button.h"
#include "platform/canvas/TextBox.h"

namespace MasterServer {
struct InstanceInfo;
}

namespace Game {

/// A list of which the player chooses one entry. It can contain categories, pieces to build, or islands.
class UICategory : public Component {
public:
    static void Describe(TypeBuilder<UICategory>& type);

    struct Option {
        Ref<SceneObject> gO;
        bool item = false;  ///< true for a piece, false for a category or an island
    };

    Ref<SceneObject> _categoryOptionTemplate, _categoryItemTemplate;  ///< inactive; copied for each entry
    Ref<SceneObject> _content, _itemContent;
    Color _color{1, 1, 1}, _selectedColor{1, 0.85, 0.4};
    Ref<TextBox> headerText;
    Ref<Button> returnButton;
    std::map<std::string, Option> _options;
    Signal<const std::string&> onOptionSelect;
    Signal<const PlaceableSO*> onItemSelect;  ///< null if SelectOption() got an unknown name

    void AddOption(const MasterServer::InstanceInfo& instance);
    void AddOption(const PlaceableSO& placeable);
    void AddOption(const PlaceableSO::Category& category);
    void ClearOptions();
    void SelectOption(const std::string& name);  ///< an empty name removes the selection
    /// Shows a piece or category in an entry's parts "Name" (translated) and "Picture".
    static void ShowPiece(SceneObject& entry, const std::string& name,
                          const std::shared_ptr<Picture>& picture);
    static std::string EmptySpace(size_t length) { return std::string(length, ' '); }

private:
    SceneObject* Add(const std::string& name, const Ref<SceneObject>& original,
                     const Ref<SceneObject>& parent, bool isItem);
};

}  // namespace Game
