#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// Changes objects while the store reviews this build, see IAdvertisements::isInReview. After the start,
/// checks several times whether this is still so, because the remote values arrive later.
class InReviewObjectActivator : public Component {
public:
    struct ReviewTransform {
        static void Describe(TypeBuilder<ReviewTransform>& type);
        Ref<SceneObject> trans;
        Vector3 inReviewScale{1, 1, 1}, defaultScale{1, 1, 1};
    };
    static void Describe(TypeBuilder<InReviewObjectActivator>& type);

    std::vector<Ref<SceneObject>> objectsToEnableIfInReview, objectsToDisableIfInReview;
    std::vector<ReviewTransform> reviewTransform;
    AuthoredCalls OnReviewEnabled, OnReviewDisabled;
    float checkInterval = 1;  ///< seconds
    int32_t checkCount = 5;   ///< number of checks that are left

    void OnStart() override;
    void OnEnable() override;

private:
    static Routine Follow(InReviewObjectActivator& self);
    void SetReviewState(bool isInReview);

    bool isInited = false;
    int32_t checkState = -1;  ///< the state that is shown: 1 in review, 0 not, -1 not set yet
};

}  // namespace Game
