/*
 * Switches objects and scales between a review state and a normal one. OnStart() remembers the
 * normal scales and starts Follow(), which shows the review state at once and then polls until the
 * review flag falls or the checks run out. Both ways of changing the state, the routine and the
 * methods registered in Describe(), go through SetReviewState().
 */
#include "game/monetisation/InReviewObjectActivator.h"

#include "game/base/IAdvertisements.h"
#include "game/base/Show.h"

namespace Game {

void InReviewObjectActivator::ReviewTransform::Describe(TypeBuilder<ReviewTransform>& type) {
    type.Field<&ReviewTransform::trans>().Field<&ReviewTransform::inReviewScale>();
}

void InReviewObjectActivator::Describe(TypeBuilder<InReviewObjectActivator>& type) {
    using T = InReviewObjectActivator;
    type.Field<&T::objectsToEnableIfInReview>()
        .Field<&T::objectsToDisableIfInReview>()
        .Field<&T::reviewTransform>()
        .Field<&T::OnReviewEnabled>()
        .Field<&T::OnReviewDisabled>()
        .Field<&T::checkInterval>()
        .Field<&T::checkCount>()
        .Method("CheckInReview", [](T& self) { self.SetReviewState(IAdvertisements::isInReview); })
        .Method("SetReviewState", &T::SetReviewState);
}

void InReviewObjectActivator::OnStart() {
    // Must come before Follow() starts, because SetReviewState() overwrites the scales that are
    // read here.
    for (auto& scaled : reviewTransform) {
        if (scaled.trans) scaled.defaultScale = scaled.trans->LocalScale();
    }
    isInited = true;
    StartRoutine(Follow(*this));  // sets the state once even if checkCount is 0
}

void InReviewObjectActivator::OnEnable() {
    // Before OnStart() the normal scales are still unknown, so nothing is started. Later, only the
    // checks that are left are made.
    if (isInited && checkCount > 0) StartRoutine(Follow(*this));
}

Routine InReviewObjectActivator::Follow(InReviewObjectActivator& self) {
    if (IAdvertisements::isInReview) self.SetReviewState(true);
    while (IAdvertisements::isInReview) {
        // With the defaults of 5 checks and 1 second, the flag is read at about 0, 1, 2, 3 and 4
        // seconds. The fifth check ends the routine and leaves the review state on.
        if (--self.checkCount <= 0) co_return;
        co_yield Seconds(self.checkInterval);
    }
    self.checkCount = 0;
    self.SetReviewState(false);
}

void InReviewObjectActivator::SetReviewState(bool isInReview) {
    // The initial -1 equals neither 0 nor 1, so the first call takes effect for either state.
    // Repeating a state doesn't run the authored calls again.
    if (std::exchange(checkState, isInReview) == static_cast<int32_t>(isInReview)) return;
    for (auto& scaled : reviewTransform) {
        if (scaled.trans)
            scaled.trans->SetLocalScale(isInReview ? scaled.inReviewScale : scaled.defaultScale);
    }
    SetAllActive(objectsToDisableIfInReview, !isInReview);
    SetAllActive(objectsToEnableIfInReview, isInReview);
    (isInReview ? OnReviewEnabled : OnReviewDisabled).Run();
}

void RegisterInReviewObjectActivator(TypeRegistry& types) {
    types.Add<InReviewObjectActivator::ReviewTransform>("Game.ReviewTransform");
    AddComponent<InReviewObjectActivator>(types, "Game.InReviewObjectActivator");
}

}  // namespace Game
