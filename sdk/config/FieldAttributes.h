#pragma once

// Markers that describe configuration fields to the configuration editor. The program itself doesn't use
// them:
//
//     type.Field<&Node::icon>(AssetPathAttribute{.ObjectType = &TypeOf<platform::Picture>()});

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Math.h"
#include "platform/core/Ref.h"
#include "platform/core/TypeOf.h"
#include "platform/scene/SceneObject.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

// Fields that contain the path of a file

struct AssetPathAttribute {
    const Type* ObjectType = &TypeOf<Object>();  ///< the editor accepts only assets of this type
    bool ConsumeDragAndDropEvent = true;
    bool IncludeExtension = true;
    std::vector<std::string> StripFromPath = {};
    std::vector<std::string> SearchedDirectories = {};  ///< if empty, all directories are searched
    bool AllowEmpty = false;
    bool AllowSearch = true;
};

struct DirectoryPathAttribute : AssetPathAttribute {};

struct ResourceObjectPathAttribute : AssetPathAttribute {
    ResourceObjectPathAttribute() { IncludeExtension = false; }
};

struct TemplatePathAttribute : ResourceObjectPathAttribute {
    TemplatePathAttribute() { ObjectType = &TypeOf<SceneObject>(); }
};

struct StreamingAssetsPathAttribute : AssetPathAttribute {};

// Fields whose value is chosen from a list

/// Base class of markers for fields whose value is chosen from a list.
struct SelectorAttribute {
    bool DisplayLabel = true;
    bool AllowEmpty = false;
    bool AllowManualInput = false;
    bool AllowSearch = true;
    bool SearchCaseSensitive = false;
    std::string EmptyLabel = "<Empty>";
    std::string UndefinedItemsWarning = "No items found";

protected:
    SelectorAttribute() = default;
};

/// The field holds the full name of a type.
struct TypeSelectorAttribute : SelectorAttribute {
    explicit TypeSelectorAttribute(const Type& baseType) : BaseType(&baseType) { AllowSearch = false; }

    const Type* BaseType;
    bool IncludeBaseType = false;
    std::vector<const Type*> ExcludeDerivingFrom;
    bool ShortenTypeNames = false;

    /// The names to choose from, collected on first use.
    const std::vector<std::string>& Items() const;

private:
    mutable std::vector<std::string> items;
};

struct SceneSelectorAttribute : SelectorAttribute {
    enum class Modes : int32_t { Name = 0, Path = 1, Guid = 2 };
    Modes Mode = Modes::Name;
};

/// The field holds an element of the list in another field, or the index of such an element.
struct SelectFromContentAttribute {
    enum class Modes : int32_t { Content = 0, Index = 1 };
    Modes Mode = Modes::Content;
    std::string FieldName;
};

// How the editor shows a field

struct ColoredHeaderAttribute {
    platform::Color Color;
    std::string Label;

    std::string HexColor() const;              ///< for example "FF8000"
    void SetHexColor(std::string_view value);  ///< with or without "#"; an invalid text gives black
};

struct ListDrawerConfigurationAttribute {
    enum class Buttons : int32_t { Swap = 0, Remove = 1, Both = 2, None = 3 };
    bool IncludeElementsCount = true;
    bool IncludeSearchBar = true;
    int32_t ItemsPerPage = 5;
    bool DrawAddButton = true;
    Buttons FunctionalButtons = Buttons::Both;
    bool EnableFoldout = true;
    const Type* ModificationHandlerType = nullptr;  ///< class in the editor that handles changes
};

struct HighlightIfNullOrEmptyAttribute {
    bool HighlightIfCorrect = false;
};

struct DateTimeFormatAttribute {};
struct TimeSpanFormatAttribute {};
struct DisableEditAttribute {};
struct DisplayAsLabelAttribute {};

}  // namespace Veltrane
