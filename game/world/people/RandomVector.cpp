#include "game/world/people/RandomVector.h"

#include "game/base/Pick.h"
#include "game/world/people/Extensions.h"
#include "platform/core/TypeRegistry.h"
#include "platform/core/TypeSource.h"

namespace Game {

void RandomVector2::Describe(TypeBuilder<RandomVector2>& type) {
    type.Field<&RandomVector2::minRange>().Field<&RandomVector2::maxRange>();
}
void RandomVector3::Describe(TypeBuilder<RandomVector3>& type) {
    type.Field<&RandomVector3::minRange>().Field<&RandomVector3::maxRange>();
}
void RandomListVector3::Describe(TypeBuilder<RandomListVector3>& type) {
    type.Field<&RandomListVector3::randoms>();
}

Vector2 RandomVector2::Range() const { return Extensions::Random(minRange, maxRange); }
Vector3 RandomVector3::Random() const { return Extensions::Random(minRange, maxRange); }

Vector3 RandomListVector3::Random() const { return randoms.empty() ? Vector3() : Pick(randoms).Random(); }

Vector2 RandomListVector3::RandomVec2() const {
    auto drawn = Random();
    return {drawn.x, drawn.y};
}

void RegisterRandomVector(TypeRegistry& types) {
    types.Add<RandomVector2>("Game.RandomVector2");
    types.Add<RandomVector3>("Game.RandomVector3");
    types.Add<RandomListVector3>("Game.RandomListVector3");
}

}  // namespace Game
