/*
 * Fetches remote texts through the SDK's service and converts them on each read.
 * InitializeAndFetch() starts a request, which ends in Succeed(), Fail() or ForgetFetch(); all
 * three clear the fetching flag, and the first two raise an event. All getters look up their text
 * with Find(), so before the first success they return their defaults. Conversion is strict: a
 * text that can't be read as a whole counts as no number.
 */
#include "game/base/RemoteValue.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "sdk/core/Core.h"
#include "sdk/json/TextUtility.h"

namespace Game {
namespace {

std::optional<int32_t> ToInt(std::string_view text) {
    text = Trim(text);
    // A plus sign is dropped, but not before a minus sign, or "+-5" would pass as -5.
    if (text.starts_with('+') && text.size() > 1 && text[1] != '-') text.remove_prefix(1);
    auto number = ParseInteger(text);
    using Range = std::numeric_limits<int32_t>;
    // A number such as 3000000000 is refused instead of wrapping to a wrong value.
    if (!number || *number < Range::min() || *number > Range::max()) return {};
    return static_cast<int32_t>(*number);
}

/// Removes the commas before the decimal point, as in "1,250.5". Later commas stay, so that "0.5,2" isn't
/// read as a number: it is a list.
void EraseThousandsSeparators(std::string& text) {
    // Without a point or exponent, the search gives npos, which min() turns into the length, so
    // `decimals` is empty. "1,250.5" is split into "1,250" and ".5", and then joined as "1250.5".
    auto decimals = text.substr(std::min(text.find_first_of(".eE"), text.size()));
    text.resize(text.size() - decimals.size());
    std::erase(text, ',');
    text += decimals;
}

/// Reads numbers as people write them: "1,250.5", "¤5", and "12-" or "(3)" for negative ones.
std::optional<float> ToFloat(std::string_view given) {
    constexpr std::string_view Currency = "¤";
    auto text = std::string(Trim(given));
    // The sign is erased before the brackets are checked, so "¤(3)" is also read as -3. It takes
    // more than one byte in UTF-8, hence Currency.size().
    if (auto at = text.find(Currency); at != text.npos) text.erase(at, Currency.size());
    auto isNegative = false;
    if (text.size() > 2 && text.front() == '(' && text.back() == ')') {
        isNegative = true;
        text = text.substr(1, text.size() - 2);
    } else if (text.size() > 1 && (text.back() == '-' || text.back() == '+')) {
        isNegative = text.back() == '-';
        text.pop_back();
        // A sign at both ends, as in "-12-", is ambiguous and refused.
        if (text.front() == '-' || text.front() == '+') return {};
    }
    EraseThousandsSeparators(text);
    // Trims again, because removing the currency sign or brackets can expose spaces, as in "¤ 5".
    auto digits = Trim(text);
    if (digits.starts_with('+')) digits.remove_prefix(1);
    auto number = ParseNumber(digits);
    if (!number) return {};
    auto value = static_cast<float>(*number);
    // Refuses numbers too large for a float, such as 1e39, which would become infinite.
    if (!std::isfinite(value)) return {};
    return isNegative ? -value : value;
}

// Converts all texts or none: a single unreadable one gives an empty list, so that later numbers
// can't move to a wrong index.
template <class T>
std::vector<T> ParseAll(const std::vector<std::string>& texts, std::optional<T> (*parse)(std::string_view)) {
    std::vector<T> numbers;
    for (auto& text : texts) {
        auto number = parse(text);
        if (!number) return {};
        numbers.push_back(*number);
    }
    return numbers;
}

}  // namespace

Veltrane::Firebase::IFirebaseRemoteConfigService* RemoteValue::RemoteConfigService() {
    return Core::GetService<Veltrane::Firebase::IFirebaseRemoteConfigService>();
}

void RemoteValue::InitializeAndFetch(bool forceFetch) {
    if (isRemoteConfigFetching) {
        EngineLog::Error("[VORNE] [RemoteValue] [InitializeAndFetch] IsFetching: true");
        return;
    }
    if (isRemoteConfigReady && !forceFetch) {
        RemoteConfigLoadingSucceeded.Raise();
        return;
    }
    // Set before the request, because the service may answer during the call. Setting it
    // afterwards would then leave it true and block later requests.
    isRemoteConfigFetching = true;
    // Removing the handler first keeps it registered only once, however often values are fetched.
    Core::Deinitialized.Remove(&RemoteValue::ForgetFetch);
    Core::Deinitialized.Add(&RemoteValue::ForgetFetch);
    if (auto service = RemoteConfigService()) {
        service->FetchRemoteConfig(&RemoteValue::Succeed, &RemoteValue::Fail);
    } else {
        Fail();
    }
}

// Updates the state before raising the event, so that listeners can already read the new values.
// Only the address of `values` is kept, so they must outlive this call.
void RemoteValue::Succeed(const Values& values) {
    isRemoteConfigReady = true;
    isRemoteConfigFetching = false;
    *remoteConfig = &values;
    RemoteConfigLoadingSucceeded.Raise();
}

/// Called when the SDK stops. A running request won't be answered any more, so stop waiting for it.
void RemoteValue::ForgetFetch() { isRemoteConfigFetching = false; }

// Leaves the ready flag and earlier values alone: after a failed repeat request, the getters still
// return what arrived before.
void RemoteValue::Fail() {
    isRemoteConfigFetching = false;
    RemoteConfigLoadingFailed.Raise();
}

// The result points into the service's values, which can change, so the getters copy or convert it
// at once.
const std::string* RemoteValue::Find(std::string_view keyName) {
    return isRemoteConfigReady && *remoteConfig ? (*remoteConfig)->Find(keyName) : nullptr;
}

std::string RemoteValue::GetParameter(std::string_view keyName, std::string_view defaultValue,
                                      std::string_view) {
    auto found = Find(keyName);
    return found ? *found : std::string(defaultValue);
}

int32_t RemoteValue::GetParameter(std::string_view keyName, int32_t defaultValue, int32_t) {
    auto found = Find(keyName);
    return found ? ToInt(*found).value_or(defaultValue) : defaultValue;
}

float RemoteValue::GetParameter(std::string_view keyName, float defaultValue, float) {
    auto found = Find(keyName);
    return found ? ToFloat(*found).value_or(defaultValue) : defaultValue;
}

// Accepts only "true" and "false", in any case and with spaces around them. Other words, such as
// "yes" or "1", give the default.
bool RemoteValue::GetFlag(std::string_view keyName, bool defaultValue) {
    auto found = Find(keyName);
    if (!found) return defaultValue;
    auto word = ToLower(Trim(*found));
    if (word == "true") return true;
    if (word == "false") return false;
    return defaultValue;
}

std::string RemoteValue::ToUpper(std::string_view text) {
    return Veltrane::Utility::TextUtility::ToUpperCase(text);
}

// Empty pieces between separators are kept: with ';', the text ";a;;b;" gives "a", "" and "b". A
// text of separators alone gives no pieces.
std::vector<std::string> RemoteValue::GetSplitParameters(char separator, std::string_view keyName,
                                                         std::string_view defaultValue, std::string_view) {
    auto text = GetParameter(keyName, defaultValue);
    // A view into `text`, which must stay unchanged until the pieces are copied out.
    std::string_view rest = text;
    while (rest.starts_with(separator)) rest.remove_prefix(1);
    while (rest.ends_with(separator)) rest.remove_suffix(1);
    std::vector<std::string> pieces;
    if (rest.empty()) return pieces;
    for (size_t end; (end = rest.find(separator)) != rest.npos; rest.remove_prefix(end + 1))
        pieces.emplace_back(rest.substr(0, end));
    pieces.emplace_back(rest);
    return pieces;
}

// The default replaces only a missing value. If the value exists but has an unreadable piece, the
// result is empty and the default isn't tried.
std::vector<int32_t> RemoteValue::GetSplitParametersInt(char separator, std::string_view keyName,
                                                        std::string_view defaultValue, std::string_view) {
    return ParseAll(GetSplitParameters(separator, keyName, defaultValue), ToInt);
}

std::vector<float> RemoteValue::GetSplitParametersFloat(char separator, std::string_view keyName,
                                                        std::string_view defaultValue, std::string_view) {
    return ParseAll(GetSplitParameters(separator, keyName, defaultValue), ToFloat);
}

}  // namespace Game
