#include "game/world/city/CityThings.h"

#include "game/base/Static.h"
#include "platform/resources/Resources.h"

namespace Game {

void CityKind::Describe(TypeBuilder<CityKind>& type) {
    type.Field<&CityKind::model>()
        .Field<&CityKind::boxes>()
        .Field<&CityKind::mesh>()
        .Field<&CityKind::alone>()
        .Field<&CityKind::airy>()
        .Field<&CityKind::loose>()
        .Field<&CityKind::rooted>()
        .Field<&CityKind::room>()
        .Field<&CityKind::lamps>()
        .Field<&CityKind::living>();
}

void CityThing::Describe(TypeBuilder<CityThing>& type) {
    type.Field<&CityThing::model>()
        .Field<&CityThing::name>()
        .Field<&CityThing::at>()
        .Field<&CityThing::turn>()
        .Field<&CityThing::size>()
        .Field<&CityThing::stretch>()
        .Field<&CityThing::slope>()
        .Field<&CityThing::colors>();
}

void CityThings::Describe(TypeBuilder<CityThings>& type) {
    type.Field<&CityThings::models>().Field<&CityThings::things>();
}

const CityThings* CityThings::Current() {
    static Static<std::shared_ptr<const CityThings>> read;
    if (!*read) read = Read();
    return read->get();
}

std::shared_ptr<const CityThings> CityThings::Read() {
    auto read = Resources::Current().LoadSettings<CityThings>("city/things");
    if (!read) return nullptr;
    for (size_t i = 0; i < read->models.size(); ++i) read->modelIndices[read->models[i].model] = i;
    return read;
}

}  // namespace Game
