#include "game/world/spare/DestroyAfter.h"

namespace Game {

void DestroyAfter::Describe(TypeBuilder<DestroyAfter>& type) { type.Field<&DestroyAfter::time>(); }

void DestroyAfter::OnStart() { Owner().DestroyAfter(time); }

void RegisterDestroyAfter(TypeRegistry& types) { AddComponent<DestroyAfter>(types, "Game.DestroyAfter"); }

}  // namespace Game
