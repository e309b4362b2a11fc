#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"

namespace Game {

struct LoadingScreenItem {
    static void Describe(TypeBuilder<LoadingScreenItem>& type);
    std::string Name;
    std::shared_ptr<Picture> loadingScreenSprite;
    std::string tip;
};

/// A screen for the way to the island. It shows a picture, a tip and one text after the other, and
/// destroys itself after the last text, even if it is hidden then.
class LoadingScreen : public Component {
public:
    static void Describe(TypeBuilder<LoadingScreen>& type);

    std::vector<LoadingScreenItem> loadingScreenItems;
    Ref<Image> loadingScreenPicture;
    std::vector<std::string> loadingTexts;  ///< shown in loadingText, one after the other
    Ref<TextBox> loadingText, tipText;
    Ref<SceneObject> loadingScreenContent;

    void OnStart() override;

private:
    static Routine TellAll(LoadingScreen& screen);
};

}  // namespace Game
