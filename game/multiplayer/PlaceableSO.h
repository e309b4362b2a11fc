#pragma once

#include <string>
#include <vector>

#include "game/base/Static.h"
#include "platform/core/Math.h"
#include "platform/core/TypeOf.h"
#include "platform/scene/Layers.h"

namespace platform {
class Collider;
class Picture;
class SceneObject;
}  // namespace platform

namespace Game {

/// A kind of piece that players can build on the island. All kinds are defined in
/// assets/Game/Multiplayer/pieces.json, which is read when it is first needed.
struct PlaceableSO {
    enum class Type : uint8_t { Object, Floor, Wall };
    enum class Direction { Backward, Left, Forward, Right };

    struct Category {
        std::string name;
        std::vector<const PlaceableSO*> placeableSOs;
        std::vector<Category> subcategories;
        const PlaceableSO* Sample() const;  ///< a piece whose picture stands for the category; null if empty
    };

    static void Describe(TypeBuilder<PlaceableSO>& type);
    static constexpr float Size = 4, Thickness = 0.16f;  ///< metres; of floors and walls, which are square

    std::string uniqueName;  ///< never change it: stored islands would lose all pieces of this kind
    std::string category;    ///< path, for example "Garden/Plants"
    Type type = Type::Object;
    /// Metres. Only used for objects: all floors and walls have the size that SizeOf() returns.
    Vector3 size;
    bool isOutdoors = false;    ///< for floors: a lawn, to which walls turn their outside
    bool isRoof = false;        ///< for floors: lies above another floor, never on the ground
    bool isStairs = false;      ///< for floors: stairs have their own floor, so no other floor may lie there
    float height = Size;        ///< for walls; a fence or railing is lower, and nothing can lie on it
    std::string modelTemplate;  ///< path of the template for the piece's model
    std::shared_ptr<Picture> sprite;
    int32_t price = 0, sellPrice = 0;

    static Vector3 SizeOf(Type type);  ///< throws for objects: each has its own size
    Vector3 GetSize() const { return type == Type::Object ? size : SizeOf(type); }
    bool CanBePlacedOnGround() const { return type != Type::Wall; }
    /// Size of the space that must be free to build the piece. It is a little smaller than the piece,
    /// because neighbouring pieces overlap at their edges.
    Vector3 Scalar() const;
    /// Everything in the given layers that stands in the way.
    std::vector<Collider*> Obstacles(const Vector3& position, const Quaternion& rotation,
                                     LayerMask mask) const;
    /// True if something in the given layers stands in the way.
    bool CheckBox(const Vector3& position, const Quaternion& rotation, LayerMask mask) const {
        return !Obstacles(position, rotation, mask).empty();
    }
    /// True if the piece would be built into a player. Parts that are lower than his knees are allowed:
    /// he is lifted onto them. The player `except` isn't checked.
    bool HitsSomebody(const Vector3& position, const Quaternion& rotation,
                      const SceneObject* except = nullptr) const;
    static Vector3 GetDirectionEulerAngleY(Direction direction);

    static inline Static<std::vector<Category>> globalCategories;
    /// Reads the file again. What was read before stays in memory, so pointers to it remain valid.
    static void LoadAll();
    static void LoadOnce();  ///< does nothing if the file was read before
    static const PlaceableSO* GetPlaceableSO(const std::string& uniqueName);  ///< null if the name is unknown
    static Category& GetCreateCategory(std::vector<Category>& list, const std::string& name);
    static Category* GetCategory(const std::string& path);  ///< created if it is new; null for an empty path
};
void DescribeType(TypeBuilder<PlaceableSO::Type>& type);

}  // namespace Game
