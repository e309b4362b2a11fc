#pragma once

#include "game/base/IBuildingMenu.h"
#include "game/multiplayer/UICategory.h"

namespace Game {

/// The menu of things to build, on its window. Category by category one comes to the pieces.
class BSystemUI : public Component, public IBuildingMenu {
public:
    static void Describe(TypeBuilder<BSystemUI>& type);

    static inline Static<std::string> _currentCategoryPath;

    Ref<UICategory> _uICategory;
    Ref<Button> _clearPlaceableButton;
    Ref<Button> _resetUIButton;
    Vector2 _catPos;          ///< of the list, when nobody has dragged it away
    Ref<SceneObject> chosen;  ///< with a "Name" and a "Picture"

    bool Active() const override { return IsActive(); }
    void SetActive(bool active) override;

    void LoadDefault();
    void OnOptionSelect(const std::string& name);
    void PathReturn();
    void OnItemSelect(const PlaceableSO* placeable);
    void ResetUI();  ///< puts the list back

    void OnCreate() override;
    void OnEnable() override { inMenu = true; }
    void OnDisable() override { inMenu = false; }

private:
    void ShowChosen();
    void ShowReturn(bool isThere);
};

}  // namespace Game
