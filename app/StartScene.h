#pragma once

#include "platform/core/Math.h"
#include "platform/scene/Component.h"

#include <vector>

/// The box of the start scene: it turns, and each press of the button gives it another colour.
class TurningBox : public platform::Component {
public:
    static void Describe(platform::TypeBuilder<TurningBox>& type);

    std::vector<platform::Color> colors;
    float speed = 30;  ///< degrees per second

    void ShowNextColor();
    void OnFrame() override;

private:
    static platform::Routine FadeTo(TurningBox& box, platform::Color target);

    size_t shown = 0;
    platform::Routine fading;
};

void RegisterStartTypes(platform::TypeRegistry& types);
