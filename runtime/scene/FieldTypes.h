/*
 * Describes C++ types by tables of plain function pointers, so that code holding only a `void*`
 * can read, write and copy their values. `MakeType` chooses the kind and fills the table, and
 * `TypeOf` keeps one table for each type, which the tables of lists and maps point to. A record's
 * fields are found by running its `Describe` on a sample. `Fields::Method` stores a bound method
 * in a similar way, as bytes and a function that knows the types.
 */
#pragma once

// The part of Fields.h that makes a `ValueType` for each C++ type.

#include <array>
#include <cstring>
#include <limits>
#include <optional>

#include "runtime/scene/Fields.h"

namespace rt::detail {

template <class V>
constexpr bool isVector = false;
template <class V>
constexpr bool isVector<std::vector<V>> = true;
template <class V>
constexpr bool isArray = false;
template <class V, size_t N>
constexpr bool isArray<std::array<V, N>> = true;
template <class V>
constexpr bool isRef = false;
template <class V>
constexpr bool isRef<Ref<V>> = true;
template <class V>
constexpr bool isShared = false;
template <class V>
constexpr bool isShared<std::shared_ptr<V>> = true;
// Fits `std::map` and `std::unordered_map` alike; a set has no `mapped_type` and does not match.
template <class V>
concept IsMap = requires {
    typename V::mapped_type;
    typename V::key_type;
};
// Each of these has to consist of floats and nothing else, because the count is taken from the
// size.
template <class V>
concept IsFloats = std::is_same_v<V, Vec2> || std::is_same_v<V, Vec3> || std::is_same_v<V, Vec4> ||
    std::is_same_v<V, Quat> || std::is_same_v<V, Rect> || std::is_same_v<V, Color>;

// Names of enumerators, from the compiler's own text for one template over all values from -1 to 62.
template <class E, E... values>
constexpr std::string_view EnumText() {
    return __PRETTY_FUNCTION__;
}
template <class E, int... places>
constexpr std::string_view EnumTextOf(std::integer_sequence<int, places...>) {
    // Places 0 to 63 become the values -1 to 62. An enumerator outside that range is not in the
    // text and gets no name.
    return EnumText<E, static_cast<E>(places - 1)...>();
}
std::vector<ValueType::EnumName> ReadEnumNames(std::string_view compilerText);
template <class E>
std::span<const ValueType::EnumName> EnumNames() {
    // Made at the first call and then kept unchanged, so the returned span stays valid.
    static const std::vector<ValueType::EnumName> names =
        ReadEnumNames(EnumTextOf<E>(std::make_integer_sequence<int, 64>()));
    return names;
}

template <class R>
const FieldList& RecordFields() {
    static const FieldList list = [] {
        FieldList made;
        // Serves only for measuring: `Fields` subtracts its address from that of each member, so a
        // member 8 bytes in gets offset 8. The record therefore needs a default constructor.
        const R sample{};
        Fields<R> saved(made, sample, &sample);
        R::Describe(saved);
        PlanCopies(made);
        return made;
    }();
    return list;
}

bool LoadAsset(const std::type_info& kind, std::string_view path, std::shared_ptr<Asset>& found);

template <class V>
ValueType MakeType() {
    using Kind = ValueType::Kind;
    ValueType type{};
    type.size = sizeof(V);
    // A `Ref` is left out even if its bytes could be copied, so it goes through `copy`.
    type.isPlain = std::is_trivially_copyable_v<V> && !isRef<V>;
    // Plain assignment to a living value: a vector copies its entries, while a `shared_ptr` shares
    // its asset.
    type.copy = [](void* to, const void* from) { *static_cast<V*>(to) = *static_cast<const V*>(from); };

    if constexpr (std::is_same_v<V, bool> || std::is_integral_v<V> || std::is_enum_v<V>) {
        // `bool` is an integral type too, so it is asked for first.
        type.kind = std::is_same_v<V, bool> ? Kind::Bool : std::is_enum_v<V> ? Kind::Enum : Kind::Integer;
        if constexpr (std::is_enum_v<V>) {
            type.names = &EnumNames<V>;
        } else {
            type.least = static_cast<int64_t>(std::numeric_limits<V>::min());
            // The greatest `uint64_t` does not fit into `int64_t`, so types of eight bytes end at
            // the maximum of `int64_t`. A `uint8_t` gets 0 to 255.
            type.most = sizeof(V) == 8 ? std::numeric_limits<int64_t>::max()
                                       : static_cast<int64_t>(std::numeric_limits<V>::max());
        }
        type.getInteger = [](const void* value) {
            return static_cast<int64_t>(*static_cast<const V*>(value));
        };
        // Does not check the range: 300 written to a `uint8_t` becomes 44. Callers compare with
        // `least` and `most` first.
        type.setInteger = [](void* value, int64_t number) {
            *static_cast<V*>(value) = static_cast<V>(number);
        };
    } else if constexpr (std::is_floating_point_v<V>) {
        type.kind = Kind::Float;
        type.getFloat = [](const void* value) { return static_cast<double>(*static_cast<const V*>(value)); };
        type.setFloat = [](void* value, double number) { *static_cast<V*>(value) = static_cast<V>(number); };
    } else if constexpr (std::is_same_v<V, std::string>) {
        type.kind = Kind::Text;
    } else if constexpr (IsFloats<V>) {
        type.kind = Kind::Floats;
        // Three for a `Vec3` of 12 bytes.
        type.count = sizeof(V) / sizeof(float);
        type.isColor = std::is_same_v<V, Color>;
    } else if constexpr (std::is_same_v<V, BoundCall>) {
        type.kind = Kind::Call;
    } else if constexpr (isRef<V>) {
        using Target = std::remove_reference_t<decltype(*std::declval<V>())>;
        static_assert(sizeof(Target), "include the header of the class that is referred to");
        type.kind = std::is_same_v<Target, Object> ? Kind::Object : Kind::Component;
        type.assign = [](void* reference, Referable* target) {
            Target* match = dynamic_cast<Target*>(target);
            *static_cast<V*>(reference) = match;
            // A null target clears the reference and counts as success. One of another class also
            // clears it, but gives false.
            return match || !target;
        };
        type.target = [](const void* reference) -> Referable* {
            return static_cast<const V*>(reference)->Get();
        };
    } else if constexpr (isShared<V>) {
        using Target = std::remove_const_t<typename V::element_type>;
        type.kind = Kind::Asset;
        type.load = [](void* asset, std::string_view path) {
            std::shared_ptr<Asset> found;
            // A missing asset does not fail here. It leaves `found` empty, so the field is cleared
            // and the result is true.
            if (!LoadAsset(typeid(Target), path, found)) return false;
            *static_cast<V*>(asset) = std::dynamic_pointer_cast<Target>(found);
            return true;
        };
        type.target = [](const void* asset) -> Referable* {
            return const_cast<Target*>(static_cast<const V*>(asset)->get());
        };
    } else if constexpr (isVector<V> || isArray<V>) {
        using Element = typename V::value_type;
        static_assert(!std::is_same_v<V, std::vector<bool>>,
                      "its entries have no address; use std::vector<char>");
        type.kind = Kind::List;
        // The entry's table is a static of `TypeOf`, so this pointer stays valid.
        type.element = &TypeOf<Element>();
        type.length = [](const void* list) { return static_cast<const V*>(list)->size(); };
        if constexpr (isArray<V>) {
            type.count = std::tuple_size_v<V>;
            // An array follows its entries: one of `Ref` must not be copied by its bytes, even if
            // it is trivially copyable itself. `resize` stays null for arrays.
            type.isPlain = type.element->isPlain;
        } else {
            type.resize = [](void* list, size_t length) { static_cast<V*>(list)->resize(length); };
        }
        // Does not check the place. The address holds only until the list is resized.
        type.at = [](void* list, size_t place) -> void* { return &(*static_cast<V*>(list))[place]; };
    } else if constexpr (IsMap<V>) {
        type.kind = Kind::Map;
        type.key = &TypeOf<typename V::key_type>();
        type.element = &TypeOf<typename V::mapped_type>();
        type.length = [](const void* map) { return static_cast<const V*>(map)->size(); };
        // Empties the map whatever length is asked for; the entries then come through `insert`.
        type.resize = [](void* map, size_t) { static_cast<V*>(map)->clear(); };
        // A key that is already there gives its existing value, so a duplicate overwrites instead
        // of adding.
        type.insert = [](void* map, const void* key) -> void* {
            return &(*static_cast<V*>(map))[*static_cast<const typename V::key_type*>(key)];
        };
        // A plain function pointer cannot capture anything, so the visitor's state travels in
        // `context`.
        type.each = [](const void* map, void* context, void (*visit)(void*, const void*, const void*)) {
            for (const auto& [key, value] : *static_cast<const V*>(map)) visit(context, &key, &value);
        };
    } else {
        // Whatever matched nothing above is taken for a record and needs a `Describe`.
        type.kind = Kind::Record;
        type.isPlain = false;   // may hold references
        // A function rather than the list itself, so that a record may hold a vector of its own
        // type. Building the list here would ask `TypeOf` for this type while its static is still
        // being made.
        type.record = []() -> const FieldList* { return &RecordFields<V>(); };
    }
    return type;
}

}   // namespace rt::detail

namespace rt {

template <class V>
const ValueType& TypeOf() {
    // One table for each type, made at first use; others keep its address.
    static const ValueType type = detail::MakeType<V>();
    return type;
}

template <class T>
template <class C, class... Taken>
void Fields<T>::Method(const char* name, void (C::*method)(Taken...)) {
    static_assert(sizeof...(Taken) <= 1, "a bound method takes at most one argument");
    // Written with `rt::` because `Method` alone means this member function here.
    rt::Method made{name, nullptr, nullptr, {}};
    // A pointer to a member function takes two words on the usual 64-bit ABIs, which is what
    // `pointer` has room for.
    static_assert(sizeof method == sizeof made.pointer);
    // Such a pointer cannot be cast to `void*`, so its bytes are stored and copied back in `call`.
    std::memcpy(made.pointer, &method, sizeof method);
    // An empty value of the type the method takes: a `const std::string&` gives an empty string,
    // no parameter gives `monostate`.
    made.defaultArgument = []() -> Value {
        if constexpr (sizeof...(Taken) == 0)
            return {};
        else
            return Value(std::in_place_type<std::remove_cvref_t<Taken>>...);
    };
    made.call = [](Component& component, const rt::Method& self, const Value& argument) {
        void (C::*method)(Taken...);
        std::memcpy(&method, self.pointer, sizeof method);
        // Throws `std::bad_cast` when the component is not a `T`. Likewise `std::get` below throws
        // when the argument is of another kind, such as an int for a float; nothing is converted.
        T& target = dynamic_cast<T&>(component);
        if constexpr (sizeof...(Taken) == 0)
            (target.*method)();
        else
            (target.*method)(std::get<std::remove_cvref_t<Taken>>(argument)...);
    };
    list.methods.push_back(std::move(made));
}

}   // namespace rt
