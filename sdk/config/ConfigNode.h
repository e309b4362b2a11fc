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

/// An object read from the configuration. Whoever keeps it sees later patches: its fields change in place.
class PatchedNode {
public:
    using KnownAs = PatchedNode;

    virtual ~PatchedNode() = default;

    virtual bool WantsExternalUpdates() const { return true; }  ///< false: a patch changes only the tree
    void TellUpdated() {
        OnContentExternallyUpdated();
        UpdatedExternally.RaiseLogged("Error after a change of the configuration: ");
    }
    Signal<> UpdatedExternally;  ///< once for each patch that reached it

protected:
    virtual void OnContentExternallyUpdated() {}
};

/// A module's section of the configuration, under a key of its own. Its fields' initial values are the
/// defaults.
class ConfigNode : public PatchedNode {
public:
    virtual std::string_view Key() const = 0;
    virtual bool IsValid() const { return true; }  ///< what it holds can be worked with
    virtual bool Validate() { return false; }      ///< puts right what it can; whether it changed anything
};

/// An asset that adds to a section what doesn't ship in the configuration.
class ConfigNodeExtension {
public:
    virtual ~ConfigNodeExtension() = default;
    virtual const platform::Type& ExtendedType() const = 0;  ///< of the sections that it is for
    virtual void MergeTo(ConfigNode& node) const = 0;
};

/// A section whose key is the name of its type.
class JsonConfigNode : public PatchedNode {};

/// A section that keeps free-form data beside its fields.
class SerializedConfigNode : public ConfigNode, public Serialization::IGenericDataProvider {
public:
    std::shared_ptr<PropertyTree> GenericData() override;
    std::shared_ptr<PropertyTree> GetGenericData(std::string_view path) override;
    std::shared_ptr<PropertyTree> GetOrCreateGenericData(std::string_view path) override;
    void MarkDirty() override { isDirty = true; }
    void UpdateIfDirty() override;

    std::string serializedGenericData;  ///< as JSON text; stale between MarkDirty() and UpdateIfDirty()

private:
    std::shared_ptr<PropertyTree> genericData;  ///< read from the text when it is first asked for
    bool isDirty = false;
};

}  // namespace Veltrane
