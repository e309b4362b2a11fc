#include "sdk/log/LogCategories.h"

#include <cctype>
#include <mutex>
#include <shared_mutex>
#include <unordered_map>

namespace Veltrane::FilteredLogger {
namespace {

constexpr std::string_view AnonymousNamespace = "{anonymous}";

bool IsNamePart(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '~'; }

bool BeginsOperator(std::string_view rest) {
    constexpr std::string_view word = "operator";
    return rest.starts_with(word) && (rest.size() == word.size() || !IsNamePart(rest[word.size()]));
}

/// Returns the position after the ">" that belongs to the "<" at position `at`.
size_t BehindBrackets(std::string_view text, size_t at) {
    int depth = 0;
    for (; at < text.size(); ++at) {
        if (text[at] == '<') ++depth;
        if (text[at] == '>' && --depth == 0) return at + 1;
    }
    return at;
}

/// The names of the namespaces, the class and the function, from outside in. For a lambda or a local class,
/// these are the names of the function that contains it:
///
///     static std::vector<int> Veltrane::UI::{anonymous}::List<T>::Add(T) [with T = int]
///                             --------  --                ----    ---
std::vector<std::string> NamesIn(std::string_view function) {
    std::vector<std::string> names(1);
    for (size_t at = 0; at < function.size();) {
        auto rest = function.substr(at);
        if (names.back().empty() && BeginsOperator(rest)) {
            names.back() = "operator";
            break;
        }
        if (rest.starts_with(AnonymousNamespace)) {
            at += AnonymousNamespace.size();
        } else if (rest.starts_with("::")) {
            if (!names.back().empty()) names.emplace_back();
            at += 2;
        } else if (rest[0] == '<') {
            at = BehindBrackets(function, at);
        } else if (IsNamePart(rest[0])) {
            names.back() += rest[0];
            ++at;
        } else if (rest[0] == '(' && !rest.starts_with("(*") && !rest.starts_with("(&")) {
            break;  // the parameter list begins here
        } else {
            names.assign(1, "");  // what was read so far belongs to the return type
            ++at;
        }
    }
    if (names.back().empty()) names.pop_back();
    return names;
}

}  // namespace

std::vector<std::string> CategoriesOf(std::string_view functionName) {
    auto names = NamesIn(functionName);
    if (names.size() == 2) names.pop_back();  // a class without a namespace: keep only the class's name
    for (size_t i = 1; i < names.size(); ++i) names[i] = names[i - 1] + '.' + names[i];
    return names;
}

const std::vector<std::string>& CategoriesOf(const LogSite& site) {
    static std::shared_mutex mutex;
    // Never destroyed, because code may still log after main().
    static auto& known = *new std::unordered_map<const char*, std::vector<std::string>>();
    {
        std::shared_lock hold(mutex);
        auto found = known.find(site.function_name());
        if (found != known.end()) return found->second;
    }
    auto categories = CategoriesOf(std::string_view(site.function_name()));
    std::lock_guard hold(mutex);
    return known.emplace(site.function_name(), std::move(categories)).first->second;
}

}  // namespace Veltrane::FilteredLogger
