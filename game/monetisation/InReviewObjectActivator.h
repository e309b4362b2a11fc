#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// What looks different while a build is in review. It asks once a second, a few times.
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
    float checkInterval = 1;
    int32_t checkCount = 5;  ///< how often it still asks

    void OnStart() override;
    void OnEnable() override;

private:
    static Routine Follow(InReviewObjectActivator& self);
    void SetReviewState(bool isInReview);

    bool isInited = false;
    int32_t checkState = -1;  ///< what is seen now: 1 in review, 0 not, -1 as authored
};

}  // namespace Game
