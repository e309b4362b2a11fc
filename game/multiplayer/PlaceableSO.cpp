#include "game/multiplayer/PlaceableSO.h"

#include <algorithm>

#include "game/base/LayerMasks.h"
#include "platform/core/Errors.h"
#include "platform/physics/Collider.h"
#include "platform/physics/Physics.h"
#include "platform/pictures/Picture.h"
#include "platform/resources/Resources.h"
#include "sdk/log/Log.h"

namespace Game {
namespace {

struct PlaceableFile {
    static void Describe(TypeBuilder<PlaceableFile>& type) { type.Field<&PlaceableFile::placeables>(); }
    std::vector<PlaceableSO> placeables;
};
/// The contents of pieces.json, with an entry for each time it was read. Only the last entry is used. The
/// others are kept because components may still point to their pieces.
Static<std::vector<std::shared_ptr<PlaceableFile>>> _placeableSOs;

Static<bool> isLoaded{false};

bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n") == std::string_view::npos; }

}  // namespace

void DescribeType(TypeBuilder<PlaceableSO::Type>& type) {
    using enum PlaceableSO::Type;
    type.Row("Object", Object).Row("Floor", Floor).Row("Wall", Wall);
}

void PlaceableSO::Describe(TypeBuilder<PlaceableSO>& type) {
    type.Field<&PlaceableSO::uniqueName>()
        .Field<&PlaceableSO::category>()
        .Field<&PlaceableSO::type>()
        .Field<&PlaceableSO::size>()
        .Field<&PlaceableSO::isOutdoors>()
        .Field<&PlaceableSO::isRoof>()
        .Field<&PlaceableSO::isStairs>()
        .Field<&PlaceableSO::height>()
        .Field<&PlaceableSO::modelTemplate>()
        .Field<&PlaceableSO::sprite>()
        .Field<&PlaceableSO::price>()
        .Field<&PlaceableSO::sellPrice>();
}

Vector3 PlaceableSO::SizeOf(Type type) {
    switch (type) {
        case Type::Floor:
            return {Size, Thickness, Size};
        case Type::Wall:
            return {Size, Size, Thickness};
        default:
            throw ArgumentOutOfRangeError("type");
    }
}

Vector3 PlaceableSO::Scalar() const {
    constexpr float Adjustment = 0.18f;
    auto full = GetSize();
    auto adjust = [&](float length) {
        if (type != Type::Object) length = std::max(length - Thickness, Thickness);
        return length - Adjustment;
    };
    return {adjust(full.x), adjust(full.y), adjust(full.z)};
}

std::vector<Collider*> PlaceableSO::Obstacles(const Vector3& position, const Quaternion& rotation,
                                              LayerMask mask) const {
    auto room = Scalar();
    room = {std::abs(room.x), std::abs(room.y), std::abs(room.z)};
    return Physics::Current().WithinBox(position, room, rotation, mask);
}

bool PlaceableSO::HitsSomebody(const Vector3& position, const Quaternion& rotation,
                               const SceneObject* except) const {
    constexpr float Knees = 0.5f;
    auto model = Resources::Current().LoadTemplate(modelTemplate);
    if (!model) return false;
    for (auto solid : model->FindAllBelow<Collider>(true)) {
        if (solid->isZone) continue;
        auto& part = solid->Owner();
        auto turn = rotation * part.Rotation();
        auto middle = position + rotation * (part.Position() + part.Rotation() * solid->center);
        auto up = turn.Inverse() * Vector3{0, 1, 0};
        auto& size = solid->size;
        auto top =
            middle.y + (std::abs(up.x) * size.x + std::abs(up.y) * size.y + std::abs(up.z) * size.z) / 2;
        for (auto body : Physics::Current().WithinBox(middle, size, turn, MaskOf("Player"))) {
            auto& somebody = body->Owner();
            if (&somebody != except && top > somebody.Position().y + Knees) return true;
        }
    }
    return false;
}

Vector3 PlaceableSO::GetDirectionEulerAngleY(Direction direction) {
    if (direction < Direction::Backward || direction > Direction::Right)
        throw ArgumentOutOfRangeError("direction");
    return {0, 90 * static_cast<float>(direction), 0};
}

const PlaceableSO* PlaceableSO::Category::Sample() const {
    if (!placeableSOs.empty()) return placeableSOs.front();
    for (auto& below : subcategories) {
        if (auto sample = below.Sample()) return sample;
    }
    return nullptr;
}

PlaceableSO::Category& PlaceableSO::GetCreateCategory(std::vector<Category>& list, const std::string& name) {
    auto found = std::ranges::find(list, name, &Category::name);
    return found == list.end() ? list.emplace_back(Category{name, {}, {}}) : *found;
}

PlaceableSO::Category* PlaceableSO::GetCategory(const std::string& path) {
    if (path.empty()) return nullptr;
    LoadOnce();
    Category* category = nullptr;
    for (size_t from = 0; from <= path.size();) {
        auto to = std::min(path.find('/', from), path.size());
        auto& list = category ? category->subcategories : *globalCategories;
        category = &GetCreateCategory(list, path.substr(from, to - from));
        from = to + 1;
    }
    return category;
}

void PlaceableSO::LoadAll() {
    isLoaded = true;
    auto file = Resources::Current().LoadSettings<PlaceableFile>("Game/Multiplayer/pieces");
    if (!file) return;
    _placeableSOs->push_back(file);
    globalCategories->clear();
    for (auto& each : file->placeables) {
        if (!IsBlank(each.category)) GetCategory(each.category)->placeableSOs.push_back(&each);
    }
    Veltrane::Log::InfoFormat("{0} global categories have been loaded", globalCategories->size());
}

void PlaceableSO::LoadOnce() {
    if (!isLoaded) LoadAll();
}

const PlaceableSO* PlaceableSO::GetPlaceableSO(const std::string& uniqueName) {
    LoadOnce();
    if (_placeableSOs->empty()) return nullptr;
    auto& all = _placeableSOs->back()->placeables;
    auto found = std::ranges::find(all, uniqueName, &PlaceableSO::uniqueName);
    return found == all.end() ? nullptr : &*found;
}

}  // namespace Game
