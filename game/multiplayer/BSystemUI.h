#pragma once

#include "game/base/IBuildingMenu.h"
#include "game/multiplayer/UICategory.h"

namespace Game {

/// The menu of pieces to build, in the window "Build". It lists categories, their subcategories and pieces.
class BSystemUI : public Component, public IBuildingMenu {
public:
    static void Describe(TypeBuilder<BSystemUI>& type);

    /// Path of the category that is shown, for example "Garden/Plants". If empty, the top ones are shown.
    static inline Static<std::string> _currentCategoryPath;

    Ref<UICategory> _uICategory;
    Ref<Button> _clearPlaceableButton;
    Ref<Button> _resetUIButton;
    Vector2 _catPos;          ///< position to which ResetUI() moves the list
    Ref<SceneObject> chosen;  ///< shows the chosen piece in its parts "Name" and "Picture"

    bool Active() const override { return IsActive(); }
    void SetActive(bool active) override;

    void LoadDefault();
    void OnOptionSelect(const std::string& name);
    void PathReturn();
    void OnItemSelect(const PlaceableSO* placeable);
    void ResetUI();  ///< moves the list back to _catPos

    void OnCreate() override;
    void OnEnable() override { inMenu = true; }
    void OnDisable() override { inMenu = false; }

private:
    void ShowChosen();
    void ShowReturn(bool isThere);
};

}  // namespace Game
