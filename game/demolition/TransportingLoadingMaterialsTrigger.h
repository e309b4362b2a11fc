#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "game/demolition/Pace.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/Layers.h"

namespace Game {

/// Belongs on an object with a DemolitionBuilding and a zone. Loads the rubble of the house onto trucks in
/// the zone.
class TransportingLoadingMaterialsTrigger : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<TransportingLoadingMaterialsTrigger>& type);

    std::string materialName;  ///< must be "rubble", otherwise nothing is loaded
    LayerMask triggerLayerMask = Layers::All;
    float loadingInterval = 0.1f;  ///< seconds between two portions

    void OnInside(Collider& other) override;

private:
    Pace lastLoadTime;
};

}  // namespace Game
