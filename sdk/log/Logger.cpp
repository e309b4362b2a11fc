/*
 * Turns output configurations into entries and passes each message to the entries that accept it.
 * AddConfig() and RemoveConfig() copy the current list, change the copy and publish it with
 * Replace(), while logging threads keep reading the list they got from Current(). A message first
 * passes the combined severity mask, then each entry's own type filter and category rules in
 * Accepts(). The rules were sorted by MakeEntry(), and Accepts() relies on that order.
 */
#include "sdk/log/Logger.h"

#include <algorithm>

#include "platform/core/TypeOf.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/log/LogCategories.h"
#include "sdk/log/LoggerOutputs.h"

namespace Veltrane {

void DescribeType(TypeBuilder<Severity>& type) {
    type.Row("None", Severity::None)
        .Row("Info", Severity::Info)
        .Row("Warning", Severity::Warning)
        .Row("Error", Severity::Error)
        .Row("All", Severity::All);
}

namespace FilteredLogger {
namespace {

bool HasAny(Severity mask, Severity severity) {
    return (static_cast<int32_t>(mask) & static_cast<int32_t>(severity)) != 0;
}

// The number of dots tells how specific a rule is: "Veltrane.UI" has depth 1,
// "Veltrane.UI.UIService" has depth 2.
auto Depth(const CategoryConfig& rule) { return std::ranges::count(rule.category, '.'); }

/// Keeps only the first rule for each category. Adds the categories of the other rules to `dropped`.
std::vector<CategoryConfig> WithoutDuplicates(std::vector<CategoryConfig> rules,
                                              std::vector<std::string>& dropped) {
    std::vector<CategoryConfig> kept;
    for (auto& rule : rules) {
        if (std::ranges::find(kept, rule.category, &CategoryConfig::category) == kept.end()) {
            // A rule is moved from only when it is kept, so the branch below can still read its
            // category.
            kept.push_back(std::move(rule));
        } else if (std::ranges::find(dropped, rule.category) == dropped.end()) {
            dropped.push_back(rule.category);
        }
    }
    return kept;
}

}  // namespace

void CategoryConfig::Describe(TypeBuilder<CategoryConfig>& type) {
    type.Field<&CategoryConfig::category>()
        .Field<&CategoryConfig::logTypeFilter>()
        .Field<&CategoryConfig::minimumPriority>()
        .Field<&CategoryConfig::readOnlyCategory>();
}

// The factors are the values of Info, Warning and Error. For example, true, false, true gives 1 +
// 0 + 4 = 5, which accepts Info and Error.
Severity CategoryConfig::EvaluateSeverityFilter(bool logInfo, bool logWarning, bool logError) {
    return static_cast<Severity>(logInfo * 1 + logWarning * 2 + logError * 4);
}

Severity CategoryConfig::EvaluateSeverityFilter(std::span<const bool> severityStates) {
    if (severityStates.size() < 3) throw ArgumentError("A severity filter has three switches.");
    return EvaluateSeverityFilter(severityStates[0], severityStates[1], severityStates[2]);
}

// The empty list must exist before MakeEntry() runs, because that searches Current() for an output
// to share.
Logger::Logger(std::shared_ptr<ILoggerOutputConfig> builtInOutput) : entries(std::make_shared<Entries>()) {
    builtIn = MakeEntry(std::move(builtInOutput));
    Replace({builtIn});
}

// The returned pointer keeps the list and its outputs alive after the lock is released, even if
// Replace() publishes another list meanwhile.
std::shared_ptr<const Logger::Entries> Logger::Current() const {
    std::lock_guard hold(lock);
    return entries;
}

void Logger::Replace(Entries changed) {
    // The union of all type filters lets Write() reject a message early. With filters 1 and 4 the
    // union is 5, so a Warning (2) is dropped without looking at any entry.
    int32_t wanted = 0;
    for (auto& entry : changed) wanted |= static_cast<int32_t>(entry->typeFilter);
    auto next = std::make_shared<const Entries>(std::move(changed));
    {
        std::lock_guard hold(lock);
        // After the swap, `next` holds the old list. It is released outside the lock, so no output
        // is destroyed while other threads spin.
        entries.swap(next);
    }
    wantedSeverities = wanted;
}

Logger::Entry Logger::MakeEntry(std::shared_ptr<ILoggerOutputConfig> config) const {
    auto entry = std::make_shared<OutputConfiguration>();
    entry->typeFilter = config->TypeFilter();
    entry->disablesBuiltIn = config->DisableBuiltInOutput();

    auto type = entry->outputType = config->OutputProviderType();
    if (!type || !type->IsAssignableTo(TypeOf<ILoggerOutput>()) || !type->CanCreate()) {
        // Use the engine log instead. Without any output, messages would be lost if the configuration
        // disables the built-in output.
        Veltrane::Log::Error("The logger's configuration names no known output. The engine log is used.");
        entry->outputType = &TypeOf<EngineConsoleOutput>();
    }
    // Entries with the same output class share one object. Only the current list is searched, so
    // an output whose entries were all removed isn't found here.
    for (auto& other : *Current()) {
        if (other->outputType == entry->outputType) entry->output = other->output;
    }
    if (!entry->output) {
        auto made = entry->outputType->Create();
        auto output = entry->outputType->Cast(made.get(), TypeOf<ILoggerOutput>());
        // This pointer shares ownership of the whole object but points to its ILoggerOutput part,
        // which may lie at another address.
        entry->output = std::shared_ptr<ILoggerOutput>(made, static_cast<ILoggerOutput*>(output));
    }

    auto rules = config->Categories();
    // Deeper rules come first, as Accepts() stops at the first match. The sort is stable, so of
    // two rules for the same category, the one listed first in the configuration is kept.
    std::ranges::stable_sort(rules, std::greater(), Depth);
    std::vector<std::string> dropped;
    entry->sortedCategories = WithoutDuplicates(std::move(rules), dropped);
    if (!dropped.empty()) {
        Veltrane::Log::Warning([&] {
            auto text =
                "Output config '" + RuntimeTypeOf(*config).FullName() + "' contains duplicate categories:\n";
            for (auto& name : dropped) text += name + '\n';
            return text +
                   "First found category will be used and duplicates will be removed. "
                   "Remove duplicates from config to get rid of this warning.";
        });
    }
    // Moved only now, because the warning above still reads `config`.
    entry->config = std::move(config);
    return entry;
}

void Logger::AddConfig(std::shared_ptr<ILoggerOutputConfig> config) {
    auto changed = *Current();
    // Compares objects, not classes: two configurations of the same class can both be added.
    if (std::ranges::find(changed, config, &OutputConfiguration::config) != changed.end()) {
        Veltrane::Log::Warning("You are trying to load already loaded config.");
        return;
    }
    auto entry = MakeEntry(std::move(config));
    // Does nothing if an earlier configuration has already removed the built-in entry.
    if (entry->disablesBuiltIn) std::erase(changed, builtIn);
    changed.push_back(std::move(entry));
    Replace(std::move(changed));
}

void Logger::RemoveConfig(const ILoggerOutputConfig& config) {
    auto changed = *Current();
    auto found = std::ranges::find_if(changed, [&](auto& entry) { return entry->config.get() == &config; });
    if (found == changed.end()) return;
    auto disabledBuiltIn = (*found)->disablesBuiltIn;
    changed.erase(found);
    // The built-in output returns only with the removal of the last configuration that disables
    // it. If two disable it, removing one changes nothing here.
    if (disabledBuiltIn && std::ranges::none_of(changed, &OutputConfiguration::disablesBuiltIn)) {
        changed.push_back(builtIn);
    }
    Replace(std::move(changed));
}

bool Logger::Accepts(const OutputConfiguration& entry, uint32_t priority, Severity severity,
                     const LogSite& site) const {
    if (!HasAny(entry.typeFilter, severity)) return false;
    // Without rules in use, the priority has no effect, since only a rule has a minimum priority.
    if (entry.sortedCategories.empty() || !autogenerateCategories) return true;
    auto& categories = CategoriesOf(site);
    for (auto& rule : entry.sortedCategories) {
        if (std::ranges::find(categories, rule.category) == categories.end()) continue;
        // The first match decides, even if it rejects. If the rule for "Veltrane.UI.UIService"
        // demands priority 5, a message from there with priority 3 is refused, although a rule for
        // "Veltrane.UI" might accept it.
        return HasAny(rule.logTypeFilter, severity) && priority >= rule.minimumPriority;
    }
    return true;
}

template <class MakeText>
void Logger::Write(MakeText&& makeText, uint32_t priority, Severity severity, Object* context,
                   const LogSite& site) const {
    // Tested before Current(), so an unwanted severity costs neither the lock nor a category
    // lookup.
    if (!HasAny(static_cast<Severity>(wantedSeverities.load(std::memory_order_relaxed)), severity)) return;
    auto current = Current();
    for (auto& entry : *current) {
        // The text is built anew for each accepting entry and not at all if none accepts. No lock
        // is held during the output's Log().
        if (Accepts(*entry, priority, severity, site))
            entry->output->Log(makeText(), priority, severity, context);
    }
}

void Logger::Log(std::string_view message, uint32_t priority, Severity severity, Object* context,
                 const LogSite& site) const {
    Write([&] { return message; }, priority, severity, context, site);
}

void Logger::Log(MessageBuilder builder, uint32_t priority, Severity severity, Object* context,
                 const LogSite& site) const {
    Write(builder, priority, severity, context, site);
}

bool Logger::CanDisplayLog(uint32_t priority, Severity severity, const LogSite& site) const {
    auto current = Current();
    // `builtIn` is kept as a member, so it can be tested here whether or not it is in the list.
    auto replacing = std::ranges::find_if(*current, &OutputConfiguration::disablesBuiltIn);
    return Accepts(replacing == current->end() ? *builtIn : **replacing, priority, severity, site);
}

bool Logger::CanDisplayLog(const ILoggerOutputConfig& config, uint32_t priority, Severity severity,
                           const LogSite& site) const {
    auto current = Current();
    auto found = std::ranges::find_if(*current, [&](auto& entry) { return entry->config.get() == &config; });
    return found == current->end() || Accepts(**found, priority, severity, site);
}

void RegisterLogger(TypeRegistry& types) {
    types.Add<Severity>("Veltrane.FilteredLogger.Severity");
    types.Add<CategoryConfig>("Veltrane.FilteredLogger.CategoryConfig");
    types.AddInterface<ILoggerOutput>("Veltrane.FilteredLogger.ILoggerOutput");
    types.AddInterface<ILoggerOutputConfigLoader>("Veltrane.FilteredLogger.ILoggerOutputConfigLoader");
}

}  // namespace FilteredLogger
}  // namespace Veltrane
