#pragma once

// Markers for configuration fields whose values differ from store to store. The tools that prepare a build
// for a store find the marked fields and fill them from the store's variant data. The program itself doesn't
// use the markers.
//
//     type.Field<&Node::appStoreId>(ImportedId("store_id", StorePlatform::Apple));

#include <cstdint>
#include <string>

#include "sdk/log/Namespaces.h"

namespace Veltrane::StoreVariants {

enum class StorePlatform : int32_t {
    Unknown = 0,
    Any = 1,
    None = 2,
    Apple = 3,
    Android = 4,
    WebGL = 5,
    NintendoSwitch = 6,
    DesktopWindows = 7,
    DesktopMac = 8,
    Steam = 9,
};

/// The possible values of the key "store" in the variant data.
enum class Store : int32_t {
    invalid = 0,
    ios = 1,
    google_play = 2,
    amazon = 3,
    samsung = 4,
    huawei = 5,
    xiaomi = 6,
    steam = 7,
    azerion = 8,
    epic_android = 9,
    one_store = 10,
    nintendo = 11,
    windows = 12,
    webgl = 13,
    bemobi = 14,
    now_gg = 15,
    epic = 16,
    crazy_games = 17,
};

/// Marks a field. `fieldId` is the key of its value in the variant data.
struct ImportedId {
    explicit ImportedId(std::string fieldId, StorePlatform storePlatform = StorePlatform::Any)
        : fieldId(std::move(fieldId)), storePlatform(storePlatform) {}

    std::string fieldId;
    StorePlatform storePlatform;  ///< builds for other platforms don't change the field

    /// Keys that every variant has.
    static constexpr const char* Store = "store";
    static constexpr const char* VariantName = "variant_name";
    static constexpr const char* Platform = "variant_platform";
};

/// Marks a configuration node whose marked fields are only filled in builds for this platform.
struct ImportedIdPlatformConstraintAttribute {
    StorePlatform storePlatform;
};

}  // namespace Veltrane::StoreVariants
