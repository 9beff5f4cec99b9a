#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "game/foundation/data/TableRow.h"

// Enumerations that tables write by name. One list gives the values and their texts:
//     #define FRUITS(X) X(apple) X(pear)
//     NAMED_ENUM(Fruit, FRUITS)
#define ENUM_VALUE(name) name,
#define ENUM_TEXT(name) #name,
#define NAMED_ENUM(Enum, LIST)                                    \
    enum class Enum : int { LIST(ENUM_VALUE) };                   \
    constexpr std::string_view Enum##Texts[] = {LIST(ENUM_TEXT)}; \
    constexpr std::span<const std::string_view> NamesOf(Enum) {   \
        return Enum##Texts;                                       \
    }

namespace PZ::GameData {

enum class LetterCase { Ignore, Exact };

/// Place of a cell in a list of names, or the number it holds.
std::optional<int> FindEnum(std::span<const std::string_view> names, std::string_view text,
                            LetterCase letters = LetterCase::Ignore);

/// The value that a text of this cell names. Anything unknown stops the load.
template <class Enum>
Enum NeedEnum(const Common::Util::TableRow& row, int column, std::string_view text,
              LetterCase letters = LetterCase::Ignore) {
    const auto value = FindEnum(NamesOf(Enum{}), text, letters);
    if (!value) row.Fail(column, "unknown name: '" + std::string(text) + "'");
    return static_cast<Enum>(*value);
}
template <class Enum>
Enum NeedEnum(const Common::Util::TableRow& row, int column) {
    return NeedEnum<Enum>(row, column, row.Text(column));
}

}   // namespace PZ::GameData
