#pragma once

#include "platform/physics/Physics.h"
#include "sdk/core/Core.h"
#include "sdk/localization/ILocalizationService.h"
#include "tests/game/town/TownTest.h"

namespace Game {

/// Looks through a scene and reports what is missing.
class NeedsTest : public TownTest {
protected:
    void Need(bool isThere, const std::string& otherwise) {
        if (!isThere) missing.push_back(otherwise);
    }
    template <class T>
    void NeedOne(const char* name) {
        auto count = World::Current().FindAll<T>(true).size();
        Need(count == 1, Format("There must be one {0}, not {1}.", name, count));
    }
    void NeedText(const std::string& key) {
        std::string text;
        for (auto language : Core::Localization->GetAllLanguages()) {
            Need(key.empty() || Core::Localization->TryGetString(key, language, text),
                 Format("\"{0}\" has no text in {1}.", key, language->Name()));
        }
    }
    /// Whether a person who is put at this place stands on the ground, and one who is sent there
    /// arrives.
    static bool IsOnGround(const Vector3& place) {
        constexpr float Reach = 1.5f;
        auto ground = Physics::Current().Cast({place + Vector3{0, Reach, 0}, {0, -1, 0}, 2 * Reach}, 1);
        return ground.has_value();
    }

    /// Whether a person has room to stand here. People who pass by are ignored.
    static bool HasRoom(const Vector3& place, const SceneObject* beside = nullptr) {
        auto around = Physics::Current().Within(place + Vector3{0, 0.9f, 0}, 0.3f);
        return std::ranges::none_of(around, [&](auto thing) {
            return !thing->AttachedTo() || (beside && thing->Owner().IsBelow(*beside));
        });
    }

    std::vector<std::string> missing;
};

}  // namespace Game
