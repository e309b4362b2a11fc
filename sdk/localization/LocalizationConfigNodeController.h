#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "sdk/localization/LocalizationConfigNode.h"

namespace Veltrane {
class Config;
}

namespace Veltrane::Localization::Configuration {

/// Finds languages and their texts in the configuration.
class LocalizationConfigNodeController {
public:
    void Load(Config* coreConfig, bool useUnsupportedLanguages);

    const LocalizationConfigNode& Node() const { return *configNode; }
    const ILanguage* GetLanguage(std::string_view languageName) const;
    const std::vector<const ILanguage*>& GetAllLanguages() const { return languagesCache; }

    /// Returns false if there is no such text. `text` is then what to show instead, usually the key.
    bool TryGetString(std::string_view key, const ILanguage* language, std::string& text) const;
    bool TryGetStringFormat(std::string_view key, const ILanguage* language, std::string& text,
                            std::span<const std::string> values) const;
    std::vector<std::string> GetAllStrings(const ILanguage* language) const;

private:
    bool Find(std::string_view key, const ILanguage* language, std::string& text,
              std::string_view operation) const;
    std::shared_ptr<PropertyTree> TextsOf(const ILanguage& language) const;

    std::shared_ptr<LocalizationConfigNode> configNode = std::make_shared<LocalizationConfigNode>();
    std::vector<const ILanguage*> languagesCache;
    std::shared_ptr<PropertyTree> localizationPropertyTree;
};

}  // namespace Veltrane::Localization::Configuration
