#include "sdk/json/DateTimeText.h"

#include <array>

#include "platform/core/LocalTime.h"
#include "platform/core/Text.h"

namespace Veltrane {
namespace {

using namespace std::chrono;

constexpr auto FirstDay = sys_days(year(1) / January / 1);
constexpr uint64_t TicksPerSecond = Ticks::period::den;
constexpr auto Months = {"Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};

/// Parses a text from its front. Each method removes what it finds from the text. If it finds nothing, it
/// returns false or nullopt, and the text stays unchanged.
class Scanner {
public:
    explicit Scanner(std::string_view text) : text(Trim(text)) {}

    bool IsAtEnd() const { return text.empty(); }
    bool Skip(std::string_view expected) {
        if (ToLower(text.substr(0, expected.size())) != ToLower(expected)) return false;
        text.remove_prefix(expected.size());
        return true;
    }
    bool SkipOne(std::string_view characters) {
        if (text.empty() || characters.find(text.front()) == std::string_view::npos) return false;
        text.remove_prefix(1);
        return true;
    }
    void SkipBlanks() {
        while (Skip(" ")) {
        }
    }

    /// Reads a number of at most `most` digits. `length` receives the number of digits that were read, for
    /// example to recognise a year by its four digits.
    std::optional<int> Number(size_t most, size_t* length = nullptr) {
        size_t count = 0;
        int value = 0;
        for (; count < most && count < text.size() && text[count] >= '0' && text[count] <= '9'; ++count) {
            value = value * 10 + (text[count] - '0');
        }
        if (count == 0) return std::nullopt;
        text.remove_prefix(count);
        if (length) *length = count;
        return value;
    }

    /// Reads the decimals of the seconds and returns them in ticks of 100 nanoseconds.
    std::optional<int64_t> Fraction() {
        size_t length = 0;
        auto value = Number(7, &length);
        if (!value) return std::nullopt;
        int64_t ticks = *value;
        for (; length < 7; ++length) ticks *= 10;
        while (Number(1)) {
        }
        return ticks;
    }

private:
    std::string_view text;
};

std::optional<year_month_day> ReadDate(Scanner& scan) {
    for (auto day : {"Mon,", "Tue,", "Wed,", "Thu,", "Fri,", "Sat,", "Sun,"}) {
        if (!scan.Skip(day)) continue;
        scan.SkipBlanks();
        break;
    }
    size_t length = 0;
    std::optional<int> first = scan.Number(4, &length), second, third;
    if (!first) return std::nullopt;
    if (scan.SkipOne("-/")) {
        second = scan.Number(2);
        if (!second || !scan.SkipOne("-/")) return std::nullopt;
        third = scan.Number(4);
    } else if (scan.Skip(" ")) {
        int number = 0;
        for (auto month : Months) {
            ++number;
            if (scan.Skip(month)) break;
            if (number == 12) return std::nullopt;
        }
        second = first;  // the text has the day first, but the code below expects the month first
        first = number;
        length = 2;
        if (!scan.Skip(" ")) return std::nullopt;
        third = scan.Number(4);
    }
    if (!third) return std::nullopt;
    if (length == 4 && *third > 31) return std::nullopt;  // std::chrono::day would turn 257 into 1
    auto date = length == 4 ? year(*first) / *second / *third : year(*third) / *first / *second;
    if (!date.ok() || date.year() < year(1) || date.year() > year(9999)) return std::nullopt;
    return date;
}

std::optional<Ticks> ReadTimeOfDay(Scanner& scan) {
    auto hour = scan.Number(2);
    if (!hour || !scan.Skip(":")) return std::nullopt;
    auto minute = scan.Number(2);
    std::optional<int> second = 0;
    std::optional<int64_t> fraction = 0;
    if (scan.Skip(":")) second = scan.Number(2);
    if (scan.Skip(".")) fraction = scan.Fraction();
    scan.SkipBlanks();
    auto isMorning = scan.Skip("AM"), isAfternoon = !isMorning && scan.Skip("PM");
    if (isMorning || isAfternoon) {
        if (*hour < 1 || *hour > 12) return std::nullopt;
        hour = *hour % 12 + (isAfternoon ? 12 : 0);
    }
    if (!minute || !second || !fraction || *hour > 23 || *minute > 59 || *second > 59) return std::nullopt;
    return hours(*hour) + minutes(*minute) + seconds(*second) + Ticks(*fraction);
}

/// Reads the time zone at the end of the text. Returns its offset from UTC, or nullopt if the text has no
/// time zone.
std::optional<Ticks> ReadZone(Scanner& scan) {
    if (scan.Skip("Z") || scan.Skip("GMT")) return Ticks(0);
    auto isBehind = scan.Skip("-");
    if (!isBehind && !scan.Skip("+")) return std::nullopt;
    auto hour = scan.Number(2).value_or(0);
    scan.Skip(":");
    Ticks ahead = hours(hour) + minutes(scan.Number(2).value_or(0));
    return isBehind ? -ahead : ahead;
}

}  // namespace

std::string ToText(DateTime time) {
    auto day = floor<days>(time.ticks);
    year_month_day date(FirstDay + day);
    hh_mm_ss clock(floor<seconds>(time.ticks - day));
    return Format("{0:D4}-{1:D2}-{2:D2}T{3:D2}:{4:D2}:{5:D2}", static_cast<int>(date.year()),
                  static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()),
                  clock.hours().count(), clock.minutes().count(), clock.seconds().count());
}

std::string ToText(TimeSpan length) {
    auto isNegative = length.ticks.count() < 0;
    auto ticks = static_cast<uint64_t>(length.ticks.count());
    if (isNegative) ticks = 0 - ticks;
    auto total = ticks / TicksPerSecond, fraction = ticks % TicksPerSecond;
    std::string text = isNegative ? "-" : "";
    if (total >= 86400) text += NumberText(total / 86400) + '.';
    text += Format("{0:D2}:{1:D2}:{2:D2}", total / 3600 % 24, total / 60 % 60, total % 60);
    if (fraction > 0) text += Format(".{0:D7}", fraction);
    return text;
}

std::optional<DateTime> ParseDateTime(std::string_view text) {
    Scanner scan(text);
    auto date = ReadDate(scan);
    if (!date) return std::nullopt;
    Ticks ticks = sys_days(*date) - FirstDay;
    if (scan.SkipOne("Tt ")) {
        scan.SkipBlanks();
        auto time = ReadTimeOfDay(scan);
        if (!time) return std::nullopt;
        ticks += *time;
        scan.SkipBlanks();
        if (auto ahead = ReadZone(scan)) ticks = ToLocalTime({ticks - *ahead}).ticks;
    }
    constexpr Ticks end = sys_days(year(10000) / January / 1) - FirstDay;
    if (!scan.IsAtEnd() || ticks < Ticks(0) || ticks >= end) return std::nullopt;
    return DateTime{ticks};
}

std::optional<TimeSpan> ParseTimeSpan(std::string_view text) {
    Scanner scan(text);
    auto isNegative = scan.Skip("-");
    std::array<int, 4> parts{};  // days, hours, minutes, seconds
    size_t count = 0;
    bool hasDays = false;
    do {
        auto number = scan.Number(8);
        if (!number || count == parts.size()) return std::nullopt;
        parts[count++] = *number;
        if (count == 1 && scan.Skip(".")) {
            hasDays = true;
            continue;
        }
        if (!scan.Skip(":")) break;
    } while (true);
    if (hasDays && count < 3) return std::nullopt;
    if (count > 1 && count < 4 && !hasDays) {  // the first number means hours, not days
        std::copy_backward(parts.begin(), parts.begin() + 3, parts.end());
        parts[0] = 0;
    }
    int64_t fraction = 0;
    if (count > 1 && scan.Skip(".")) {
        auto digits = scan.Fraction();
        if (!digits) return std::nullopt;
        fraction = *digits;
    }
    if (!scan.IsAtEnd() || parts[0] > 10'675'199 || parts[1] > 23 || parts[2] > 59 || parts[3] > 59)
        return std::nullopt;
    auto total = ((parts[0] * 24ull + parts[1]) * 60 + parts[2]) * 60 + parts[3];
    auto ticks = total * TicksPerSecond + static_cast<uint64_t>(fraction);
    if (ticks > static_cast<uint64_t>(Ticks::max().count()) + isNegative) return std::nullopt;
    return TimeSpan{Ticks(static_cast<int64_t>(isNegative ? 0 - ticks : ticks))};
}

}  // namespace Veltrane
