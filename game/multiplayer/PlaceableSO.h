#pragma once

#include <string>
#include <vector>

#include "game/base/Static.h"
#include "platform/core/Math.h"
#include "platform/core/TypeOf.h"
#include "platform/scene/Layers.h"

namespace platform {
class Picture;
}

namespace Game {

/// Something that one can build. All are defined in assets/Game/Multiplayer/pieces.json, which is read when
/// somebody first asks for one.
struct PlaceableSO {
    enum class Type : uint8_t { Object, Floor, Wall };
    enum class Direction { Backward, Left, Forward, Right };

    struct Category {
        std::string name;
        std::vector<const PlaceableSO*> placeableSOs;
        std::vector<Category> subcategories;
        const PlaceableSO* Sample() const;  ///< something that is in it
    };

    static void Describe(TypeBuilder<PlaceableSO>& type);
    static constexpr float Size = 4, Thickness = 0.16f;  ///< of floors and walls, in metres

    std::string uniqueName;
    std::string category;  ///< "Garden/Plants"
    Type type = Type::Object;
    Vector3 size;               ///< of objects
    std::string modelTemplate;  ///< its path
    std::shared_ptr<Picture> sprite;
    int32_t price = 0, sellPrice = 0;

    static Vector3 SizeOf(Type type);  ///< of a floor or a wall
    Vector3 GetSize() const { return type == Type::Object ? size : SizeOf(type); }
    bool CanBePlacedOnGround() const { return type != Type::Wall; }
    /// What must be free for it: less than it fills, for neighbours share their edges.
    Vector3 Scalar() const;
    bool CheckBox(const Vector3& position, const Quaternion& rotation, LayerMask mask) const;  ///< it isn't
    /// A part of it would stick in a player. What reaches only to his knees lifts him.
    bool HitsSomebody(const Vector3& position, const Quaternion& rotation) const;
    static Vector3 GetDirectionEulerAngleY(Direction direction);

    static inline Static<std::vector<Category>> globalCategories;
    /// Reads the file again. What was read before stays in memory, so pointers to it remain valid.
    static void LoadAll();
    static void LoadOnce();  ///< does nothing if the file was read before
    static const PlaceableSO* GetPlaceableSO(const std::string& uniqueName);  ///< none for an unknown one
    static Category& GetCreateCategory(std::vector<Category>& list, const std::string& name);
    static Category* GetCategory(const std::string& path);  ///< made when it is new; none for an empty path
};
void DescribeType(TypeBuilder<PlaceableSO::Type>& type);

}  // namespace Game
