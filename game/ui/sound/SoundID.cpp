/*
 * Gives the name of a sound as text, from a table built at the first call. Each half of the values
 * is read separately and joined in order, so the value itself is the index, and SoundID must count
 * from 0 without gaps.
 */
#include "game/ui/sound/SoundID.h"

#include "runtime/scene/Fields.h"

namespace {

template <int from, int... places>
constexpr std::string_view NamesFrom(std::integer_sequence<int, places...>) {
    return rt::detail::EnumText<SoundID, static_cast<SoundID>(from + places)...>();
}

}   // namespace

std::string_view NameOf(SoundID sound) {
    static const std::vector<rt::ValueType::EnumName> names = [] {
        constexpr int half = soundCount / 2;
        auto all = rt::detail::ReadEnumNames(NamesFrom<0>(std::make_integer_sequence<int, half>()));
        for (const auto& name :
             rt::detail::ReadEnumNames(NamesFrom<half>(std::make_integer_sequence<int, soundCount - half>())))
            all.push_back(name);
        return all;
    }();
    return names[static_cast<size_t>(sound)].name;
}
