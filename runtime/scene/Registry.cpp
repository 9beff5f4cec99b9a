/*
 * Maps registered names to class descriptions and does the work on those descriptions that needs
 * no template. Classes enter through `RegisterClass` and are found by `FindClass`; a method found
 * by name is then run through `CallMethod`, directly or from a `BoundCall`. `PlanCopies` and
 * `ReadEnumNames` prepare field and enum data.
 */
#include "runtime/scene/Registry.h"

#include <algorithm>
#include <map>

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Component.h"

namespace rt {

namespace {

/// Descriptions of classes never change, so they outlive games.
std::map<std::string, const Class*, std::less<>>& Classes() {
    // Built at the first call, so it exists whichever class registers first. `std::less<>` lets a
    // `string_view` be looked up without making a string.
    static std::map<std::string, const Class*, std::less<>> classes;
    return classes;
}

}   // namespace

const Class* FindClass(std::string_view name) {
    const auto found = Classes().find(name);
    return found == Classes().end() ? nullptr : found->second;
}

const Method* Class::FindMethod(std::string_view wanted) const {
    const auto found =
        std::find_if(methods.begin(), methods.end(), [&](const Method& m) { return m.name == wanted; });
    return found == methods.end() ? nullptr : &*found;
}

void CallMethod(Component& target, const Method& method, const Value& argument) {
    // The default also tells which type the method takes. For a float method, int 3 arrives as
    // 3.0f, while a string leaves the default in place.
    Value wanted = method.defaultArgument();
    if (argument.index() == wanted.index()) {
        wanted = argument;
    } else if (const int* whole = std::get_if<int>(&argument);
               whole && std::holds_alternative<float>(wanted)) {
        wanted = static_cast<float>(*whole);
    } else if (const float* real = std::get_if<float>(&argument);
               real && std::holds_alternative<int>(wanted)) {
        wanted = ToIntClamped(double(*real));
    }
    method.call(target, method, wanted);
}

void BoundCall::operator()(const Value& given) const {
    Component* component = target.Get();
    // Index 0 means no argument was fixed, so the caller's value is passed on.
    const bool isFixed = argument.index() != 0;
    if (component && method) CallMethod(*component, *method, isFixed ? argument : given);
}

std::string detail::TypeName(const std::type_info& type) {
    const std::string name = NameOf(type);
    // Searches only before the first '<', so a "::" inside template arguments does not cut the
    // name.
    const size_t begin = name.substr(0, name.find('<')).rfind("::");
    return begin == std::string::npos ? name : name.substr(begin + 2);
}

void detail::RegisterClass(Class& type, std::string_view name) {
    const auto [place, isNew] = Classes().emplace(name, &type);
    // `emplace` keeps an existing entry, so registering the same class again under its name is
    // harmless.
    if (!isNew && place->second != &type) throw Error(Format("two classes are registered as {0}", name));
    type.name = name;
}

void detail::PlanCopies(FieldList& list) {
    std::vector<uint32_t> plain;
    for (uint32_t place = 0; place < list.fields.size(); ++place)
        (list.fields[place].type->isPlain ? plain : list.others).push_back(place);
    std::sort(plain.begin(), plain.end(),
              [&](uint32_t a, uint32_t b) { return list.fields[a].offset < list.fields[b].offset; });
    // Joins plain fields that touch in memory: offsets 8, 12 and 20 of 4 bytes each give the runs
    // 8 to 16 and 20 to 24. Sorting by offset is what brings neighbours together.
    for (const uint32_t place : plain) {
        const Field& field = list.fields[place];
        const bool follows = !list.plainRuns.empty() &&
                             list.plainRuns.back().offset + list.plainRuns.back().size == field.offset;
        if (follows)
            list.plainRuns.back().size += field.type->size;
        else
            list.plainRuns.push_back({field.offset, field.type->size});
    }
}

std::vector<ValueType::EnumName> detail::ReadEnumNames(std::string_view text) {
    // "... EnumText() [with E = Side; E ...values = {(Side)-1, Side::Left, Side::Right, (Side)2}; ..."
    std::vector<ValueType::EnumName> names;
    const size_t begin = text.rfind('{');
    text = text.substr(begin + 1, text.find('}', begin) - begin - 1);
    // The list starts at -1 and each entry counts, also the skipped ones: in the example above,
    // `(Side)-1` is passed over, Left gets 0 and Right 1.
    for (int64_t value = -1; !text.empty(); ++value) {
        const size_t end = std::min(text.find(", "), text.size());
        std::string_view part = text.substr(0, end);
        text.remove_prefix(std::min(end + 2, text.size()));
        if (part.starts_with('(')) continue;   // no enumerator has this value
        const size_t colon = part.rfind("::");
        if (colon != std::string_view::npos) part.remove_prefix(colon + 2);
        names.push_back({part, value});
    }
    return names;
}

}   // namespace rt
