#include "game/multiplayer/spare/BSystemDebug.h"

#include "platform/core/TypeSource.h"

namespace Game {

void BSystemDebug::Describe(TypeBuilder<BSystemDebug>& type) {
    type.Field<&BSystemDebug::_digit1PlaceableSO>()
        .Field<&BSystemDebug::_digit2PlaceableSO>()
        .Field<&BSystemDebug::_digit3PlaceableSO>()
        .Field<&BSystemDebug::_digit4PlaceableSO>()
        .Field<&BSystemDebug::_digit5PlaceableSO>()
        .Field<&BSystemDebug::_digit6PlaceableSO>()
        .Field<&BSystemDebug::_digit7PlaceableSO>()
        .Field<&BSystemDebug::_digit8PlaceableSO>()
        .Field<&BSystemDebug::_digit9PlaceableSO>()
        .Method(
            "Choose",
            +[](const std::string& uniqueName) { Choose(PlaceableSO::GetPlaceableSO(uniqueName)); });
}

void RegisterBSystemDebug(TypeRegistry& types) { AddComponent<BSystemDebug>(types, "Game.BSystemDebug"); }

}  // namespace Game
