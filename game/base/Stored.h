#pragma once

#include <string>
#include <string_view>

#include "game/base/Namespaces.h"
#include "platform/storage/Storage.h"

namespace Game {

// Progress and settings lie in the device's key-value store, a value per key. These read and write it at the
// moment they are used, and keep nothing:
//
//     static inline const StoredInt CurrentMission{"CurrentMission"};
//     static inline const StoredFlag IsMissionInitialized{"IsMissionInitialized", FlagForm::Five};
//
//     CurrentMission = CurrentMission + 1;

/// Where the value of a key lies: in a scene with an OwnProgress somewhere else, but for settings and the
/// like. The text holds until the next call.
std::string_view PlaceOf(std::string_view key);

class StoredInt {
public:
    explicit StoredInt(std::string key, int32_t fallback = 0) : key(std::move(key)), fallback(fallback) {}
    operator int32_t() const { return Storage::Current().GetInt(PlaceOf(key), fallback); }
    void operator=(int32_t value) const { Storage::Current().SetInt(PlaceOf(key), value); }

private:
    std::string key;
    int32_t fallback;
};

class StoredFloat {
public:
    explicit StoredFloat(std::string key, float fallback = 0) : key(std::move(key)), fallback(fallback) {}
    operator float() const { return Storage::Current().GetFloat(PlaceOf(key), fallback); }
    void operator=(float value) const { Storage::Current().SetFloat(PlaceOf(key), value); }

private:
    std::string key;
    float fallback;
};

class StoredText {
public:
    explicit StoredText(std::string key, std::string fallback = "")
        : key(std::move(key)), fallback(std::move(fallback)) {}
    operator std::string() const { return Get(); }
    std::string Get() const { return Storage::Current().GetString(PlaceOf(key), fallback); }
    void operator=(std::string_view value) const { Storage::Current().SetString(PlaceOf(key), value); }

private:
    std::string key, fallback;
};

/// The number that stands for true; false is 0, and so is whatever else is stored.
enum class FlagForm : int32_t { One = 1, Five = 5 };

class StoredFlag {
public:
    StoredFlag(std::string key, FlagForm form, bool fallback = false)
        : key(std::move(key)), form(form), fallback(fallback) {}
    operator bool() const {
        auto yes = static_cast<int32_t>(form);
        return Storage::Current().GetInt(PlaceOf(key), fallback ? yes : 0) == yes;
    }
    void operator=(bool value) const {
        Storage::Current().SetInt(PlaceOf(key), value ? static_cast<int32_t>(form) : 0);
    }

private:
    std::string key;
    FlagForm form;
    bool fallback;
};

}  // namespace Game
