#include "sdk/localization/BidiEngine.h"

#include <algorithm>
#include <memory>
#include <span>

#include "platform/core/Text.h"
#include "sdk/localization/CharacterTables.h"
#include "sdk/localization/LetterComposition.h"

// Each line goes through these steps. The names in brackets are rules of the Unicode Bidirectional Algorithm:
//
//     read        split letters into parts, then combine parts into single letters where possible
//     join        choose the forms of Arabic letters, which depend on their neighbours
//     embed       get levels from embedding codes [X1-X8]; text with an odd level runs from right to left
//     resolve     numbers, signs and blanks get the direction of the text around them [W, N, I]
//     write       reverse the stretches that run from right to left [L]
//
// Most lines have no Arabic letters, marks or embedding codes. The member `seen` tells which character
// classes a line has, so that steps without work are skipped.

namespace Veltrane::Localization::Bidi {
namespace {

using Class = BidiCharacterType;

std::unique_ptr<const LetterComposition> composition;

constexpr char32_t RightToLeftMark = 0x200F, LeftToRightMark = 0x200E;

bool IsStrong(Class type) { return type == Class::L || type == Class::R || type == Class::AL; }

/// Where Run() stores which characters of the text each drawn character replaces: the byte offset of the
/// first one, and the length of all of them in bytes. Pointers are null for results that the caller doesn't
/// need.
struct Origins {
    std::vector<uint32_t>* begins = nullptr;
    std::vector<uint32_t>* lengths = nullptr;
};

/// Converts lines to drawing order, one after the other. Keeps its buffers for the next line.
class LineOrder {
public:
    /// Appends the line in drawing order to `visual`, and the origins of its characters to `origins`.
    void Run(std::string_view text, size_t begin, size_t end, std::string& visual, Origins origins) {
        Read(text, begin, end);
        baseLevel = FindBaseLevel();
        if (Has(Class::AL, Class::AN)) JoinLetters();
        levels.assign(letters.size(), baseLevel);
        if (baseLevel ||
            Has(Class::R, Class::AL, Class::AN, Class::LRE, Class::LRO, Class::RLE, Class::RLO)) {
            Resolve();
        }
        Write(visual, origins);
    }
    /// Direction of the line that was last passed to Run(): 0 is left to right, 1 is right to left.
    uint8_t BaseLevel() const { return baseLevel; }

private:
    struct Source {
        uint32_t begin, length;  ///< position and length in the text, in bytes
    };
    struct Stretch {
        uint32_t begin, end;
        uint8_t level;
    };

    template <class... Classes>
    bool Has(Classes... wanted) const {
        return (seen & ((1u << unsigned(wanted)) | ...)) != 0;
    }
    static Class DirectionOf(uint8_t level) { return level & 1 ? Class::R : Class::L; }

    // Step "read": splits and combines letters

    void Read(std::string_view text, size_t begin, size_t end) {
        letters.clear();
        sources.clear();
        classes.clear();
        seen = 0;
        for (auto at = begin; at < end;) {
            auto start = uint32_t(at);
            auto letter = NextCodePoint(text, at);
            Source source{start, uint32_t(at) - start};
            if (composition && composition->Knows(letter)) {
                for (auto part : composition->PartsOf(letter)) AddPart(part, source);
            } else {
                Add(letter, source);
            }
        }
        for (auto type : classes) seen |= 1u << unsigned(type);
    }
    void Add(char32_t letter, Source source) {
        letters.push_back(letter);
        sources.push_back(source);
        classes.push_back(UnicodeCharacterDataResolver::GetBidiCharacterType(letter));
    }
    void AddPart(char32_t part, Source source) {
        auto composed = letters.empty() ? 0 : composition->Compose(letters.back(), part);
        if (!composed) return Add(part, source);
        if (sources.back().begin != source.begin) sources.back().length += source.length;
        letters.back() = composed;
        classes.back() = UnicodeCharacterDataResolver::GetBidiCharacterType(composed);
    }

    uint8_t FindBaseLevel() const {
        auto strong = std::ranges::find_if(classes, IsStrong);
        return strong != classes.end() && *strong != Class::L;
    }

    // Step "join": chooses the forms of Arabic letters

    void JoinLetters() {
        using enum ArabicShapeJoiningType;
        forms.assign(letters.size(), LetterForm::Isolated);
        auto previousType = U;
        size_t previous = 0;
        for (size_t i = 0; i < letters.size(); ++i) {
            auto type = UnicodeArabicShapingResolver::GetArabicShapeJoiningType(letters[i]);
            if (type == T) continue;
            auto joinsNext = previousType == L || previousType == D || previousType == C;
            if (joinsNext && (type == R || type == D || type == C)) {
                auto& form = forms[previous];
                if (form == LetterForm::Final && previousType == D) {
                    form = LetterForm::Medial;
                } else if (form == LetterForm::Isolated && previousType != C) {
                    form = LetterForm::Initial;
                }
                forms[i] = LetterForm::Final;
            }
            previousType = type;
            previous = i;
        }
        ShowForms();
    }

    /// Replaces Arabic letters by their joined forms. The letters lam and alef become one letter, followed by
    /// the marks that were between them.
    void ShowForms() {
        constexpr char32_t Lam = 0x0644;
        constexpr size_t None = SIZE_MAX;
        size_t written = 0, lam = None;
        auto lamForm = LetterForm::Isolated;
        for (size_t i = 0; i < letters.size(); ++i) {
            auto letter = letters[i];
            if (auto both = lam == None ? 0 : LamAlef(letter, lamForm)) {
                letters[lam] = both;
                sources[lam].length += sources[i].length;
                lam = None;
                continue;
            }
            if (letter == Lam) {
                lam = written;
                lamForm = forms[i];
            } else if (UnicodeArabicShapingResolver::GetArabicShapeJoiningType(letter) !=
                       ArabicShapeJoiningType::T) {
                lam = None;
            }
            letters[written] = UnicodeArabicShapingResolver::GetArabicCharacterByLetterForm(letter, forms[i]);
            classes[written] = classes[i];
            sources[written++] = sources[i];
        }
        letters.resize(written);
        classes.resize(written);
        sources.resize(written);
    }
    /// Returns the Arabic ligature of a lam followed by an alef. Returns 0 if `alef` is another letter, or if
    /// the lam's form doesn't join the next letter.
    static char32_t LamAlef(char32_t alef, LetterForm lam) {
        if (lam != LetterForm::Initial && lam != LetterForm::Medial) return 0;
        char32_t isolated = alef == 0x0622   ? 0xFEF5
                            : alef == 0x0623 ? 0xFEF7
                            : alef == 0x0625 ? 0xFEF9
                            : alef == 0x0627 ? 0xFEFB
                                             : 0;
        return isolated && lam == LetterForm::Medial ? isolated + 1 : isolated;
    }

    // Step "embed": gets levels from embedding codes

    void Resolve() {
        if (!Has(Class::LRE, Class::LRO, Class::RLE, Class::RLO)) {
            ResolveStretch({0, uint32_t(letters.size()), baseLevel}, baseLevel, baseLevel);
        } else {
            Embed();
            auto previousLevel = baseLevel;
            FindStretches();
            for (size_t i = 0; i < stretches.size(); ++i) {
                auto nextLevel = i + 1 < stretches.size() ? stretches[i + 1].level : baseLevel;
                ResolveStretch(stretches[i], previousLevel, nextLevel);
                previousLevel = stretches[i].level;
            }
        }
        ResetBlanks();
    }

    void Embed() {
        struct Embedding {
            uint8_t level;
            Class forced;  ///< the class that all characters get, or ON if each keeps its own
        };
        std::vector<Embedding> outer;
        Embedding current{baseLevel, Class::ON};
        for (size_t i = 0; i < letters.size(); ++i) {
            auto& type = classes[i];
            if (type == Class::RLE || type == Class::RLO) {
                if (current.level < 60) {
                    outer.push_back(current);
                    current = {uint8_t((current.level + 1) | 1), type == Class::RLO ? Class::R : Class::ON};
                }
            } else if (type == Class::LRE || type == Class::LRO) {
                if (current.level <= 58) {
                    outer.push_back(current);
                    current = {uint8_t((current.level | 1) + 1), type == Class::LRO ? Class::L : Class::ON};
                }
            } else if (type == Class::PDF) {
                if (!outer.empty()) {
                    current = outer.back();
                    outer.pop_back();
                }
            } else if (current.forced != Class::ON) {
                type = current.forced;
            }
            levels[i] = current.level;
        }
        seen |= 1u << unsigned(Class::L) | 1u << unsigned(Class::R);
    }

    void FindStretches() {
        stretches.clear();
        for (uint32_t begin = 0, end; begin < levels.size(); begin = end) {
            for (end = begin + 1; end < levels.size() && levels[end] == levels[begin];) ++end;
            stretches.push_back({begin, end, levels[begin]});
        }
    }

    // Step "resolve": gives numbers, signs and blanks a direction

    void ResolveStretch(const Stretch& stretch, uint8_t levelBefore, uint8_t levelBehind) {
        auto types = std::span(classes).subspan(stretch.begin, stretch.end - stretch.begin);
        auto before = DirectionOf(std::max(stretch.level, levelBefore));
        auto behind = DirectionOf(std::max(stretch.level, levelBehind));
        if (Has(Class::NSM, Class::BN)) ResolveMarks(types, before);
        if (Has(Class::AL)) ResolveArabic(types);
        if (Has(Class::ES, Class::ET, Class::CS)) ResolveSigns(types);
        if (Has(Class::EN)) ResolveNumbers(types, before);
        ResolveNeutrals(types, before, behind, DirectionOf(stretch.level));
        RaiseLevels(stretch);
    }

    /// Unicode rule W1: marks, for example accents, get the class of the character before them. So do joiners
    /// and soft hyphens (class BN), because they must not split their word.
    static void ResolveMarks(std::span<Class> types, Class before) {
        for (auto& type : types) {
            if (type == Class::NSM || type == Class::BN) type = before;
            before = type;
        }
    }

    /// Unicode rules W2 and W3: numbers after Arabic letters become Arabic numbers (class AN). Arabic letters
    /// get the class of other right-to-left letters (R).
    static void ResolveArabic(std::span<Class> types) {
        auto isArabic = false;
        for (auto& type : types) {
            if (type == Class::L || type == Class::R) {
                isArabic = false;
            } else if (type == Class::AL) {
                isArabic = true;
                type = Class::R;
            } else if (type == Class::EN && isArabic) {
                type = Class::AN;
            }
        }
    }

    /// Unicode rules W4 to W6: signs that belong to a number get its class, for example in "1,000" and "5%".
    /// Other signs become neutral (class ON).
    static void ResolveSigns(std::span<Class> types) {
        for (size_t i = 1; i + 1 < types.size(); ++i) {
            auto joins = (types[i] == Class::ES && types[i - 1] == Class::EN) ||
                         (types[i] == Class::CS && (types[i - 1] == Class::EN || types[i - 1] == Class::AN));
            if (joins && types[i + 1] == types[i - 1]) types[i] = types[i - 1];
        }
        for (size_t begin = 0, end; begin < types.size(); begin = end) {
            for (end = begin; end < types.size() && types[end] == Class::ET;) ++end;
            auto besideNumber = (begin > 0 && types[begin - 1] == Class::EN) ||
                                (end < types.size() && types[end] == Class::EN);
            if (besideNumber) std::fill(types.begin() + begin, types.begin() + end, Class::EN);
            if (begin == end) ++end;
        }
        for (auto& type : types) {
            if (type == Class::ES || type == Class::ET || type == Class::CS) type = Class::ON;
        }
    }

    /// Unicode rule W7: numbers after left-to-right letters get the class of these letters (L).
    static void ResolveNumbers(std::span<Class> types, Class strong) {
        for (auto& type : types) {
            if (type == Class::L || type == Class::R) strong = type;
            if (type == Class::EN && strong == Class::L) type = Class::L;
        }
    }

    /// Unicode rules N1 and N2: blanks and other neutral characters get the direction of the text around
    /// them. If the text before and after them has different directions, they get the direction `embedding`.
    static void ResolveNeutrals(std::span<Class> types, Class before, Class behind, Class embedding) {
        auto isNeutral = [](Class type) {
            return type == Class::ON || type == Class::WS || type == Class::S || type == Class::B;
        };
        auto asDirection = [](Class type) {
            return type == Class::EN || type == Class::AN ? Class::R : type;
        };
        for (size_t begin = 0, end; begin < types.size(); begin = end + 1) {
            for (end = begin; end < types.size() && isNeutral(types[end]);) ++end;
            if (begin == end) continue;
            auto left = begin > 0 ? asDirection(types[begin - 1]) : before;
            auto right = end < types.size() ? asDirection(types[end]) : behind;
            std::fill(types.begin() + begin, types.begin() + end, left == right ? left : embedding);
        }
    }

    /// Unicode rules I1 and I2: raises the embedding level of numbers, and of letters whose direction differs
    /// from the stretch's, for example Latin letters in a right-to-left stretch.
    void RaiseLevels(const Stretch& stretch) {
        auto isOdd = stretch.level & 1;
        for (auto i = stretch.begin; i < stretch.end; ++i) {
            auto type = classes[i];
            auto isNumber = type == Class::AN || type == Class::EN;
            if (isOdd) {
                levels[i] += isNumber || type == Class::L;
            } else {
                levels[i] += isNumber ? 2 : type == Class::R;
            }
        }
    }

    void ResetBlanks() {  // Unicode rule L1: blanks at the line's end get the line's direction
        auto isBehindText = true;
        for (auto i = letters.size(); i-- > 0;) {
            auto type = UnicodeCharacterDataResolver::GetBidiCharacterType(letters[i]);
            isBehindText = type == Class::S || type == Class::B || (isBehindText && type == Class::WS);
            if (isBehindText) {
                levels[i] = baseLevel;
            } else if (!Has(Class::S)) {
                break;
            }
        }
    }

    // Step "write": reverses the stretches that run from right to left (Unicode rule L2)

    void Write(std::string& visual, Origins origins) {
        FindStretches();
        uint8_t highest = 0, lowestOdd = UINT8_MAX;
        for (auto& stretch : stretches) {
            highest = std::max(highest, stretch.level);
            if (stretch.level & 1) lowestOdd = std::min(lowestOdd, stretch.level);
        }
        for (auto level = highest; level >= lowestOdd; --level) {
            auto isBelow = [&](const Stretch& stretch) { return stretch.level < level; };
            for (auto begin = stretches.begin(); begin != stretches.end();) {
                begin = std::find_if_not(begin, stretches.end(), isBelow);
                auto end = std::find_if(begin, stretches.end(), isBelow);
                std::reverse(begin, end);
                begin = end;
            }
        }
        for (auto& stretch : stretches) {
            if (stretch.level & 1) {
                for (auto i = stretch.end; i-- > stretch.begin;) {
                    Write(BidiCharacterMirrorResolver::GetBidiCharacterMirror(letters[i]), i, visual,
                          origins);
                }
            } else {
                for (auto i = stretch.begin; i < stretch.end; ++i) Write(letters[i], i, visual, origins);
            }
        }
    }
    void Write(char32_t letter, size_t from, std::string& visual, Origins origins) const {
        auto isCode = letter >= 0x202A && letter <= 0x202E;
        if (isCode || letter == LeftToRightMark || letter == RightToLeftMark) return;
        if (letter < 0x80) {
            visual += char(letter);
        } else {
            visual += ToUtf8(letter);
        }
        if (origins.begins) origins.begins->push_back(sources[from].begin);
        if (origins.lengths) origins.lengths->push_back(sources[from].length);
    }

    std::vector<char32_t> letters;
    std::vector<Source> sources;
    std::vector<Class> classes;
    std::vector<uint8_t> levels;
    std::vector<LetterForm> forms;
    std::vector<Stretch> stretches;
    uint32_t seen = 0;  ///< classes of the line's characters, one bit each
    uint8_t baseLevel = 0;
};

LineOrder& Lines() {
    static LineOrder order;
    return order;
}

/// Calls visit(begin, end, next) for each line, with byte offsets: the line ends at `end`, and the next line
/// begins at `next`, after the separator.
template <class Visitor>
void ForEachLine(std::string_view text, Visitor visit) {
    size_t begin = 0;
    for (size_t at = 0; at < text.size();) {
        auto end = at;
        auto letter = NextCodePoint(text, at);
        if (UnicodeCharacterDataResolver::GetBidiCharacterType(letter) != Class::B) continue;
        visit(begin, end, at);
        begin = at;
    }
    if (begin < text.size()) visit(begin, text.size(), text.size());
}

std::string Order(std::string_view text, std::vector<uint32_t>* origins) {
    std::string visual;
    visual.reserve(text.size() + text.size() / 2);  // joined letters take more bytes
    ForEachLine(text, [&](size_t begin, size_t end, size_t next) {
        Lines().Run(text, begin, end, visual, {origins});
        visual.append(text, end, next - end);
        if (origins && next > end) origins->push_back(uint32_t(end));
    });
    return visual;
}

}  // namespace

void BidiData::Describe(TypeBuilder<BidiData>& type) {
    type.Field<&BidiData::decomMapping>().Field<&BidiData::composeMapping>();
}

std::string BidiEngine::LogicalToVisual(std::string_view logicalString) {
    return Order(logicalString, nullptr);
}

std::string BidiEngine::LogicalToVisual(std::string_view logicalString, std::vector<uint32_t>& origins) {
    origins.clear();
    return Order(logicalString, &origins);
}

std::vector<Paragraph> BidiEngine::SplitStringToParagraphs(std::string_view logicalString) {
    std::vector<Paragraph> paragraphs;
    ForEachLine(logicalString, [&](size_t begin, size_t end, size_t next) {
        auto& line = paragraphs.emplace_back();
        line.Text = logicalString.substr(begin, end - begin);
        Lines().Run(line.Text, 0, line.Text.size(), line.BidiText,
                    {&line.BidiIndexes, &line.BidiIndexLengths});
        line.EmbeddingLevel = Lines().BaseLevel();
        if (next == end) return;
        line.BidiText.append(logicalString, end, next - end);
        line.ParagraphSeparator = NextCodePoint(logicalString, end);
    });
    return paragraphs;
}

bool BidiEngine::IsRightToLeft(std::string_view text) {
    for (size_t at = 0; at < text.size();) {
        auto type = UnicodeCharacterDataResolver::GetBidiCharacterType(NextCodePoint(text, at));
        if (IsStrong(type)) return type != Class::L;
    }
    return false;
}

void BidiEngine::SetData(const BidiData& data) {
    composition = std::make_unique<const LetterComposition>(data);
}

void BidiEngine::PreallocateBidi() { LogicalToVisual(" "); }

}  // namespace Veltrane::Localization::Bidi
