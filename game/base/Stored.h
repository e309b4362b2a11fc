#pragma once

#include <string>
#include <string_view>

#include "game/base/Namespaces.h"
#include "platform/storage/Storage.h"

namespace Game {

// The player's progress and settings are stored as one value per key. These classes read or write the
// storage each time when they are used, and keep no copy:
//
//     static inline const StoredInt CurrentMission{"CurrentMission"};
//     static inline const StoredFlag IsMissionInitialized{"IsMissionInitialized", FlagForm::Five};
//
//     CurrentMission = CurrentMission + 1;

/// The name under which a key is stored. If the scene has an OwnProgress component, this is the key with the
/// scene's prefix, except for settings and other keys that all scenes share. The result is valid until the
/// next call.
std::string_view StoredName(std::string_view key);

class StoredInt {
public:
    explicit StoredInt(std::string key, int32_t fallback = 0) : key(std::move(key)), fallback(fallback) {}
    operator int32_t() const { return Storage::Current().GetInt(StoredName(key), fallback); }
    void operator=(int32_t value) const { Storage::Current().SetInt(StoredName(key), value); }

private:
    std::string key;
    int32_t fallback;
};

class StoredFloat {
public:
    explicit StoredFloat(std::string key, float fallback = 0) : key(std::move(key)), fallback(fallback) {}
    operator float() const { return Storage::Current().GetFloat(StoredName(key), fallback); }
    void operator=(float value) const { Storage::Current().SetFloat(StoredName(key), value); }

private:
    std::string key;
    float fallback;
};

class StoredText {
public:
    explicit StoredText(std::string key, std::string fallback = "")
        : key(std::move(key)), fallback(std::move(fallback)) {}
    operator std::string() const { return Get(); }
    std::string Get() const { return Storage::Current().GetString(StoredName(key), fallback); }
    void operator=(std::string_view value) const { Storage::Current().SetString(StoredName(key), value); }

private:
    std::string key, fallback;
};

/// The number that a StoredFlag writes for true. It writes 0 for false, and reads all other numbers as false.
/// So the form of a key must never change: players would lose what they have stored.
enum class FlagForm : int32_t { One = 1, Five = 5 };

class StoredFlag {
public:
    StoredFlag(std::string key, FlagForm form, bool fallback = false)
        : key(std::move(key)), form(form), fallback(fallback) {}
    operator bool() const {
        auto yes = static_cast<int32_t>(form);
        return Storage::Current().GetInt(StoredName(key), fallback ? yes : 0) == yes;
    }
    void operator=(bool value) const {
        Storage::Current().SetInt(StoredName(key), value ? static_cast<int32_t>(form) : 0);
    }

private:
    std::string key;
    FlagForm form;
    bool fallback;
};

}  // namespace Game
