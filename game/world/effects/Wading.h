#pragma once

#include "game/base/Namespaces.h"
#include "platform/render/PictureView.h"

namespace Game {

/// Rings that spread on the sea around whoever stands in it: the picture beside it, on a child of his.
class Wading : public Component {
public:
    static void Describe(TypeBuilder<Wading>& type);

    float seconds = 1.6f;  ///< until a ring has gone and the next one begins
    float growth = 2.2f;   ///< its width in the end, as a multiple of that at first
    float start = 0;       ///< share of its time that is over at first, so that several follow each other

    void OnStart() override;
    void OnLateFrame() override;

private:
    WeakRef<PictureView> ring;
    Vector2 size;
    float alpha = 1;
};

}  // namespace Game
