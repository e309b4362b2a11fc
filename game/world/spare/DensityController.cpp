#include "game/world/spare/DensityController.h"

#include "game/base/Show.h"
#include "game/world/bots/TrafficController.h"
#include "platform/canvas/TextBox.h"
#include "platform/core/Text.h"
#include "sdk/controls/Slider.h"

namespace Game {

void DensityController::Describe(TypeBuilder<DensityController>& type) {
    type.Field<&DensityController::poolSizeText>()
        .Field<&DensityController::densityText>()
        .Field<&DensityController::activeText>()
        .Field<&DensityController::densitySlider>()
        .Method("SetDensity", &DensityController::SetDensity);
}

void DensityController::OnEnable() { StartRoutine(UpdateText(*this)); }

void DensityController::OnStart() {
    auto traffic = TrafficController::Instance->Get();
    if (!traffic) return;
    ShowText(poolSizeText, Format("Cars In Pool: {0}", traffic->poolSize));
    if (densitySlider) {
        densitySlider->SetMaxValue(static_cast<float>(traffic->poolSize));
        densitySlider->SetValue(static_cast<float>(traffic->count));
    }
    SetDensity();
}

void DensityController::SetDensity() {
    auto traffic = TrafficController::Instance->Get();
    if (!traffic || !densitySlider) return;
    traffic->count = static_cast<int32_t>(densitySlider->Value());
    ShowText(densityText, Format("Target Density: {0}", densitySlider->Value()));
}

Routine DensityController::UpdateText(DensityController& self) {
    while (true) {
        co_yield Seconds(1);
        if (auto traffic = TrafficController::Instance->Get())
            ShowText(self.activeText, Format("Cars Active: {0}", traffic->CurrentDensity()));
    }
}

void RegisterDensityController(TypeRegistry& types) {
    AddComponent<DensityController>(types, "Game.DensityController");
}

}  // namespace Game
