#include <algorithm>
#include <array>
#include <bit>
#include <cstring>

#include "sdk/json/JsonDocument.h"
#include "sdk/json/JsonUtility.h"
#include "sdk/log/Log.h"

// The reader accepts more than standard JSON, because texts written by people and tools rely on it:
//
//     {"a":1,}           superfluous commas between the members of an object
//     {"a":{} "b":2}     a missing comma after an object or array
//     {"a":abc}          a string without quotes; an error is logged
//     {"a":"x" y}        text between a value and the next comma or bracket; it is ignored
//     [1,2}  {"a":1]     the wrong closing bracket: [1,2} is read as an object, {"a":1] as an array
//     {"a":1} …          text after the root; it is ignored
//     {"a":1,"b":2       a text that was cut off; only complete members are read, here a
//
// But {"a":1,{}} is an error: an object or array between the members of an object must have a key.

namespace Veltrane::Serialization {
namespace {

constexpr int DeepestNesting = 256;

enum Class : uint8_t {
    Plain = 0,
    EndsText = 1,   // a quote or backslash: EndOfQuoted() stops there
    EndsToken = 2,  // may end an unquoted text
    Blank = 4,
    ManyBytes = 8,  // part of a character outside ASCII
};

constexpr auto Classes = [] {
    std::array<uint8_t, 256> classes{};
    for (auto c : {' ', '\t', '\n', '\v', '\f', '\r'}) classes[static_cast<uint8_t>(c)] = Blank | EndsToken;
    for (auto c : {',', '}', ']', '{', '['}) classes[static_cast<uint8_t>(c)] = EndsToken;
    for (auto c : {'"', '\\'}) classes[static_cast<uint8_t>(c)] = EndsText | EndsToken;
    for (int c = 0x80; c < 0x100; ++c) classes[c] = ManyBytes | EndsToken;
    return classes;
}();

bool Is(char c, int wanted) { return Classes[static_cast<uint8_t>(c)] & wanted; }

/// White space outside ASCII.
bool IsWideBlank(char32_t c) {
    return c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) || c == 0x2028 ||
           c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
}

JsonObjectType KindOf(std::string_view token) {
    if (token == "true" || token == "false") return JsonObjectType::Boolean;
    if (token == "null") return JsonObjectType::Null;
    if (JsonUtility::IsValidJsonNumber(token)) return JsonObjectType::Number;
    Log::ErrorFormat(
        "The value {0} is not a proper unescaped value in JSON. This will throw exceptions in future updates",
        token);
    return JsonObjectType::String;
}

}  // namespace

/// Reads a text into a document, in one pass.
class JsonReader {
public:
    JsonReader(std::string_view text, JsonDocument& document)
        : begin(text.data()),
          at(begin),
          end(begin + text.size()),
          document(document),
          nodes(document.nodes) {}

    void Read() {
        nodes.reserve((end - begin) / 24 + 16);
        nodes.emplace_back();
        document.root = 0;
        if (std::string_view(at, end).starts_with("\xEF\xBB\xBF")) at += 3;  // a byte-order mark
        ReadMembers(0);
    }

private:
    using Node = JsonDocument::Node;

    /// A quoted text. If the closing quote is missing, `text` is empty and `isComplete` is false.
    struct Text {
        std::string_view text;
        bool isComplete = false;
    };

    // Reading objects and arrays

    /// Reads the members of an object up to its closing bracket. If `owner` is 0, reads the whole text: the
    /// first object or array without a key becomes the root, and everything after it is ignored.
    void ReadMembers(uint32_t owner) {
        auto firstKey = keys.size();
        std::string_view key;
        while (SkipBlanks()) {
            switch (*at) {
                case '"': {
                    auto text = ReadQuoted();
                    if (text.isComplete && nodes.size() == 1 && !SkipBlanks()) {
                        Refuse("A text alone is no object or array.");
                    }
                    key = text.text;
                    break;
                }
                case ',':
                    ++at;
                    break;
                case ':':
                    if (key.empty()) FailAtColon();
                    ++at;
                    if (ReadValue(owner, key)) key = {};
                    break;
                case '{':
                case '[':
                    if (key.empty()) {
                        if (owner != 0)
                            Refuse("An object or array without a key stands between the members.");
                        document.root = static_cast<uint32_t>(nodes.size());
                        depth = 0;
                        ReadNested(0, {});
                        return;
                    }
                    ReadNested(owner, key);
                    key = {};
                    break;
                case '}':
                case ']':
                    Close(owner, firstKey);
                    return;
                case '\\':
                    RefuseBackslash();
                default:
                    FailAtStray();
            }
        }
        if (!key.empty()) document.isWhole = false;
        Close(owner, firstKey);
    }

    void ReadItems(uint32_t owner) {
        if (SkipBlanks() && *at != ']' && *at != '}') {
            while (ReadValue(owner, {}) && SkipBlanks() && *at == ',') ++at;
            if (at < end && *at != ']' && *at != '}') {
                if (*at == ':') FailAtColon();
                if (*at == '\\') RefuseBackslash();
                if (*at != '"' && *at != '{' && *at != '[') FailAtStray();
                Refuse("A comma is missing between two values.");
            }
        }
        if (at == end || *at == '}') NameByPosition(owner);
        Close(owner, keys.size());
    }

    void ReadNested(uint32_t owner, std::string_view key) {
        if (++depth > DeepestNesting) Refuse("Objects and arrays are nested too deeply.");
        auto self = Add(owner, key);
        auto isArray = *at++ == '[';
        if (isArray) {
            ReadItems(self);
        } else {
            ReadMembers(self);
        }
        --depth;
    }

    void Close(uint32_t owner, size_t firstKey) {
        if (keys.size() > firstKey) {
            RefuseRepeatedKeys(owner, firstKey);
            keys.resize(firstKey);
        }
        auto& node = nodes[owner];
        node.nodeCount = static_cast<uint32_t>(nodes.size() - owner);
        if (at == end) {
            if (owner != 0) document.isWhole = false;
            return;
        }
        if (*at++ == ']') node.kind = JsonObjectType::Array;
    }

    uint32_t Add(uint32_t owner, std::string_view key) {
        auto self = static_cast<uint32_t>(nodes.size());
        auto& node = nodes.emplace_back();
        if (key.data()) {
            node.keyStart = key.data();
            node.keySize = static_cast<uint32_t>(key.size());
            keys.push_back(SignatureOf(key));
        }
        ++nodes[owner].size;
        return self;
    }

    void AddScalar(uint32_t owner, std::string_view key, std::string_view text, JsonObjectType kind) {
        auto& node = nodes[Add(owner, key)];
        node.start = text.data();
        node.size = static_cast<uint32_t>(text.size());
        node.kind = kind;
    }

    void NameByPosition(uint32_t owner) {
        auto node = nodes.data() + owner + 1;
        for (uint32_t i = 0; i < nodes[owner].size; ++i) {
            auto& key = document.positions.emplace_back(std::to_string(i));
            node->keyStart = key.data();
            node->keySize = static_cast<uint32_t>(key.size());
            node += node->nodeCount;
        }
    }

    // Refusing repeated keys

    /// A fast hash, by which RefuseRepeatedKeys() compares keys first. Equal keys always have equal
    /// signatures, different keys rarely have.
    static uint32_t SignatureOf(std::string_view key) {
        uint32_t head = 0, tail = 0;
        auto size = key.size();
        if (size >= 4) {
            std::memcpy(&head, key.data(), 4);
            std::memcpy(&tail, key.data() + size - 4, 4);
        } else if (size > 0) {
            head = static_cast<uint8_t>(key[0]) | static_cast<uint8_t>(key[size / 2]) << 8 |
                   static_cast<uint8_t>(key[size - 1]) << 16;
        }
        return (head * 0x9E3779B1u ^ tail) * 0x85EBCA77u + static_cast<uint32_t>(size);
    }

    void RefuseRepeatedKeys(uint32_t owner, size_t first) {
        auto count = keys.size() - first;
        if (count <= 24) {
            bool isRepeated = false;
            for (size_t i = 1; i < count; ++i) {
                for (size_t j = 0; j < i; ++j) isRepeated |= keys[first + i] == keys[first + j];
            }
            if (!isRepeated) return;
        }
        size_t size = 64;
        while (size < count * 2) size *= 2;
        std::vector<const Node*> slots(size);
        const Node* node = nodes.data() + owner + 1;
        for (size_t i = 0; i < count; ++i, node = node->Next()) {
            auto slot = std::hash<std::string_view>()(node->Key()) & (size - 1);
            for (; slots[slot]; slot = (slot + 1) & (size - 1)) {
                if (slots[slot]->Key() != node->Key()) continue;
                throw InvalidJsonFormatException(
                    Format("JSON error: The key '{0}' stands twice in one object.", node->Key()));
            }
            slots[slot] = node;
        }
    }

    // Reading values

    /// Returns false and adds nothing if the text ends before a value begins, or within a scalar.
    bool ReadValue(uint32_t owner, std::string_view key) {
        while (SkipBlanks() && *at == ':') ++at;
        if (at == end) return false;
        switch (*at) {
            case '{':
            case '[':
                ReadNested(owner, key);
                return true;
            case '"': {
                auto text = ReadQuoted();
                if (!text.isComplete || !SkipToEndOfValue()) return false;
                AddScalar(owner, key, text.text, JsonObjectType::String);
                return true;
            }
            case ',':
            case '}':
            case ']':
                Refuse("A value is missing.");
            case '\\':
                RefuseBackslash();
            default: {
                auto token = ReadUnquoted();
                if (!SkipToEndOfValue()) return false;
                AddScalar(owner, key, token, KindOf(token));
                return true;
            }
        }
    }

    /// Skips any text between a value and the next comma or closing bracket. Returns false if the JSON text
    /// ends before such a character.
    bool SkipToEndOfValue() {
        while (at < end) {
            switch (*at) {
                case ',':
                case '}':
                case ']':
                    return true;
                case '"':
                    FailAtQuote();
                case '\\':
                    RefuseBackslash();
                case '{':
                case '[':
                    Refuse("A comma is missing between two values.");
                default:
                    ++at;
            }
        }
        return false;
    }

    std::string_view ReadUnquoted() { return ReadRuns<&JsonReader::EndOfToken>(); }

    Text ReadQuoted() {
        ++at;
        auto text = ReadRuns<&JsonReader::EndOfQuoted>();
        if (at == end) {
            document.isWhole = false;
            return {};
        }
        ++at;
        return {text, true};
    }

    /// Finds the end of an unquoted text: a comma, bracket, quote, backslash or white space.
    const char* EndOfToken(const char* from) const {
        for (;; ++from) {
            while (from < end && !Is(*from, EndsToken)) ++from;
            if (from == end || !Is(*from, ManyBytes) || SkipWideBlank(from)) return from;
        }
    }

    /// Finds the next quote or backslash. Tests eight bytes at a time.
    const char* EndOfQuoted(const char* from) const {
        static_assert(std::endian::native == std::endian::little);
        constexpr uint64_t ones = 0x0101010101010101, tops = 0x8080808080808080;
        auto zeros = [](uint64_t word) { return (word - ones) & ~word & tops; };
        for (; end - from >= 8; from += 8) {
            uint64_t word;
            std::memcpy(&word, from, 8);
            auto found = zeros(word ^ ones * '"') | zeros(word ^ ones * '\\');
            if (found) return from + std::countr_zero(found) / 8;
        }
        while (from < end && !Is(*from, EndsText)) ++from;
        return from;
    }

    // Reading texts with escape sequences

    /// Reads a text and replaces its escape sequences. Without escape sequences, the result is a view of the
    /// source.
    template <auto EndOfRun>
    std::string_view ReadRuns() {
        auto start = at;
        at = (this->*EndOfRun)(at);
        if (at == end || *at != '\\') return {start, static_cast<size_t>(at - start)};
        // A character is never longer than its escape sequence. So a buffer as long as the rest of the source
        // is enough for this text and all later ones.
        if (!document.unescaped) {
            document.unescaped.reset(new char[end - start]);
            unescapedEnd = document.unescaped.get();
        }
        auto text = unescapedEnd;
        unescapedEnd = std::copy(start, at, unescapedEnd);
        while (at < end && *at == '\\') {
            ReadEscape();
            auto run = at;
            at = (this->*EndOfRun)(at);
            unescapedEnd = std::copy(run, at, unescapedEnd);
        }
        return {text, static_cast<size_t>(unescapedEnd - text)};
    }

    void ReadEscape() {
        if (++at == end) return;
        switch (*at) {
            case '"':
            case '\\':
            case '/':
                *unescapedEnd++ = *at;
                break;
            case 'b':
                *unescapedEnd++ = '\b';
                break;
            case 'f':
                *unescapedEnd++ = '\f';
                break;
            case 'n':
                *unescapedEnd++ = '\n';
                break;
            case 'r':
                *unescapedEnd++ = '\r';
                break;
            case 't':
                *unescapedEnd++ = '\t';
                break;
            case 'u': {
                auto text = ToUtf8(ReadCodePoint());
                unescapedEnd = std::copy(text.begin(), text.end(), unescapedEnd);
                return;
            }
            default: {
                size_t position = 0;
                auto code = NextCodePoint({at, static_cast<size_t>(end - at)}, position);
                throw InvalidJsonFormatException(
                    Format("The incoming character '{0}' ({1}) is not a valid escaped character!",
                           std::string_view(at, position), static_cast<uint32_t>(code)));
            }
        }
        ++at;
    }

    /// Reads one escaped UTF-16 unit, or two if they form a single character.
    char32_t ReadCodePoint() {
        char32_t first = ReadUnit();
        auto isPair = first >= 0xD800 && first < 0xDC00 && end - at >= 6 && at[0] == '\\' && at[1] == 'u';
        if (!isPair) return first;
        auto behindFirst = at++;
        char32_t second = ReadUnit();
        if (second >= 0xDC00 && second < 0xE000)
            return 0x10000 + ((first - 0xD800) << 10) + (second - 0xDC00);
        at = behindFirst;
        return first;
    }

    /// Reads the four hexadecimal digits after the "u".
    char32_t ReadUnit() {
        ++at;
        char32_t unit = 0;
        if (end - at < 4) Refuse("The text ends inside an escape.");
        for (int i = 0; i < 4; ++i) {
            auto c = at[i];
            auto digit = c >= '0' && c <= '9'                 ? c - '0'
                         : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10
                                                              : -1;
            if (digit < 0) FailAtUnit();
            unit = unit << 4 | static_cast<char32_t>(digit);
        }
        at += 4;
        return unit;
    }

    // Skipping white space

    /// Returns false at the end of the text.
    bool SkipBlanks() {
        while (at < end) {
            if (Is(*at, Blank)) {
                ++at;
            } else if (auto next = Is(*at, ManyBytes) ? SkipWideBlank(at) : nullptr) {
                at = next;
            } else {
                return true;
            }
        }
        return false;
    }

    /// Returns the position after a white space character outside ASCII; null if there is none at `from`.
    const char* SkipWideBlank(const char* from) const {
        size_t length = 0;
        auto isBlank = IsWideBlank(NextCodePoint({from, static_cast<size_t>(end - from)}, length));
        return isBlank ? from + length : nullptr;
    }

    // Errors. Positions and lengths in their messages count UTF-16 units: characters above U+FFFF count
    // twice.

    std::u16string UnitsBefore() const { return ToUtf16({begin, static_cast<size_t>(at - begin)}); }
    std::u16string UnitsFromHere(size_t most) const {
        return ToUtf16({at, std::min(static_cast<size_t>(end - at), most * 4)}).substr(0, most);
    }
    size_t Position() const { return UnitsBefore().size(); }

    std::string Excerpt() const {
        auto before = UnitsBefore();
        auto text = before.substr(before.size() - std::min<size_t>(before.size(), 10));
        return WholeCharacters(text + UnitsFromHere(30 - text.size()));
    }

    static std::string WholeCharacters(std::u16string_view text) {
        if (!text.empty() && text.front() >= 0xDC00 && text.front() < 0xE000) text.remove_prefix(1);
        if (!text.empty() && text.back() >= 0xD800 && text.back() < 0xDC00) text.remove_suffix(1);
        return ToUtf8(text);
    }

    std::string_view Character() const {
        size_t length = 0;
        NextCodePoint({at, static_cast<size_t>(end - at)}, length);
        return {at, length};
    }

    [[noreturn]] void FailAtQuote() const {
        throw InvalidJsonFormatException(
            Format("JSON error at '{0}' '{1}': Read a '\"' character, but currently parsing unenquoted "
                   "value, this is not allowed!",
                   Position(), Excerpt()));
    }
    [[noreturn]] void FailAtColon() const {
        throw InvalidJsonFormatException(
            Format("JSON error at '{0}' '{1}': Read a ':' character, but there is no key before it.",
                   Position(), Excerpt()));
    }
    [[noreturn]] void FailAtStray() const {
        throw InvalidJsonFormatException(
            Format("JSON error at '{0}' '{2}': Read a '{1}' character, but because currently not parsing "
                   "neither key, nor value, this is not allowed.",
                   Position(), Character(), Excerpt()));
    }
    [[noreturn]] void FailAtUnit() const {
        throw InvalidJsonFormatException(
            Format("The incoming unicode sequence '0x{0}' can not be parsed to an integer!",
                   WholeCharacters(UnitsFromHere(4))));
    }
    [[noreturn]] void RefuseBackslash() const { Refuse("A backslash stands outside any text."); }
    [[noreturn]] void Refuse(std::string_view why) const {
        throw InvalidJsonFormatException(
            Format("JSON error at '{0}' '{1}': {2}", Position(), Excerpt(), why));
    }

    const char* const begin;
    const char* at;
    const char* const end;
    JsonDocument& document;
    std::vector<JsonDocument::Node>& nodes;
    std::vector<uint32_t> keys;    ///< signatures of the keys of all objects that are still open
    char* unescapedEnd = nullptr;  ///< end of the used part of document.unescaped
    int depth = 1;                 ///< nesting depth; 1 in the root, even if its braces are missing
};

JsonDocument::JsonDocument(std::string_view text) {
    if (text.size() >= UINT32_MAX) throw InvalidJsonFormatException("JSON error: The text is too long.");
    JsonReader(text, *this).Read();
}

}  // namespace Veltrane::Serialization
