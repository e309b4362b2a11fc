#include "platform/core/TypeName.h"

#include <algorithm>

namespace platform {
namespace {

std::string_view Trim(std::string_view text) {
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
    return text;
}

/// Parser for type names. Read() reads one name, up to the end of the text or the bracket that closes the
/// surrounding list of arguments.
class Reader {
public:
    explicit Reader(std::string_view text) : text(text) {}

    std::optional<TypeName> Read(int depth = 0) {
        if (depth > DeepestNesting) return std::nullopt;
        TypeName result;
        result.name = std::string(Trim(Until("`[],")));
        if (Skip('`')) {
            Until("[,]");  // skip the number of arguments: it isn't needed to read them
            if (!Skip('[')) return std::nullopt;
            do {
                if (!Skip('[')) return std::nullopt;
                auto argument = Read(depth + 1);
                if (!argument || !Skip(']')) return std::nullopt;
                result.arguments.push_back(std::move(*argument));
            } while (Skip(','));
            if (!Skip(']')) return std::nullopt;
        }
        while (Skip('[')) {
            size_t rank = 1;
            while (Skip(',')) ++rank;
            if (!Skip(']') || result.arrayRanks.size() == DeepestNesting) return std::nullopt;
            result.arrayRanks.push_back(rank);
        }
        for (bool isFirst = true; Skip(','); isFirst = false) {
            auto part = Trim(Until("],"));
            if (isFirst) result.assembly = std::string(part);
        }
        return result;
    }

    bool IsAtEnd() const { return at == text.size(); }

private:
    static constexpr int DeepestNesting = 16;  // limits the recursion, as names may come from damaged data

    std::string_view Until(std::string_view ends) {
        auto end = std::min(text.find_first_of(ends, at), text.size());
        auto part = text.substr(at, end - at);
        at = end;
        return part;
    }
    bool Skip(char expected) {
        while (at < text.size() && text[at] == ' ') ++at;
        if (at == text.size() || text[at] != expected) return false;
        ++at;
        return true;
    }

    std::string_view text;
    size_t at = 0;
};

}  // namespace

std::optional<TypeName> TypeName::Parse(std::string_view text) {
    Reader reader(text);
    auto result = reader.Read();
    if (!result || !reader.IsAtEnd() || result->name.empty()) return std::nullopt;
    return result;
}

std::string TypeName::FullName() const {
    auto text = name;
    if (!arguments.empty()) {
        text += '`' + std::to_string(arguments.size()) + '[';
        for (auto& argument : arguments) {
            if (&argument != &arguments.front()) text += ',';
            text += '[' + argument.QualifiedName() + ']';
        }
        text += ']';
    }
    for (auto rank : arrayRanks) text += '[' + std::string(rank - 1, ',') + ']';
    return text;
}

std::string TypeName::QualifiedName() const {
    return assembly.empty() ? FullName() : FullName() + ", " + assembly;
}

}  // namespace platform
