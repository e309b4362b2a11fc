#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/core/Signal.h"
#include "sdk/json/GenericData.h"
#include "sdk/log/Namespaces.h"

namespace platform {
class Type;
}

namespace Veltrane {

class PropertyTree;

/// Base class of objects that are read from the configuration. When the configuration is patched, their
/// fields change in place.
class PatchedNode {
public:
    using KnownAs = PatchedNode;

    virtual ~PatchedNode() = default;

    /// If false, patches don't change this object.
    virtual bool WantsExternalUpdates() const { return true; }
    void RaiseUpdated() {
        OnContentExternallyUpdated();
        UpdatedExternally.RaiseLogged("Error after a change of the configuration: ");
    }
    Signal<> UpdatedExternally;  ///< raised after each patch for this object

protected:
    virtual void OnContentExternallyUpdated() {}
};

/// A module's section of the configuration. The initial values of its fields are the default values.
class ConfigNode : public PatchedNode {
public:
    virtual std::string_view Key() const = 0;
    virtual bool IsValid() const { return true; }  ///< false if the module can't use these values
    virtual bool Validate() { return false; }      ///< corrects values; returns true if it changed any
};

/// Additional entries for a section of the configuration, stored in a separate asset. For editor tools, which
/// add them to the section by MergeTo(): the program itself doesn't load such assets.
class ConfigNodeExtension {
public:
    virtual ~ConfigNodeExtension() = default;
    virtual const platform::Type& ExtendedType() const = 0;  ///< type of the section to add to
    virtual void MergeTo(ConfigNode& node) const = 0;
};

/// A section whose key is the name of its type.
class JsonConfigNode : public PatchedNode {};

/// A section that contains, besides its fields, a tree of data without a fixed structure.
class SerializedConfigNode : public ConfigNode, public Serialization::IGenericDataProvider {
public:
    std::shared_ptr<PropertyTree> GenericData() override;
    std::shared_ptr<PropertyTree> GetGenericData(std::string_view path) override;
    std::shared_ptr<PropertyTree> GetOrCreateGenericData(std::string_view path) override;
    void MarkDirty() override { isDirty = true; }
    void UpdateIfDirty() override;

    std::string serializedGenericData;  ///< JSON; outdated between MarkDirty() and UpdateIfDirty()

private:
    std::shared_ptr<PropertyTree> genericData;  ///< parsed from the text on first use
    bool isDirty = false;
};

}  // namespace Veltrane
