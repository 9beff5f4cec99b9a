#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <variant>
#include <vector>

#include "runtime/math/Quat.h"
#include "runtime/scene/Ref.h"

namespace rt {

class Asset;
class Component;
class Object;
struct Class;

/// What a bound method can be called with: fixed in a template or given by a control.
using Value = std::variant<std::monostate, bool, int, float, std::string, Ref<Object>>;

struct FieldList;
struct Method;

/// A method that a template binds to a button, slider or clip event:
///
///     "clicked": [{"target": "../Panel", "method": "Win_Shop.Buy", "argument": 3}]
///
/// "target" is a path from the node, left out for the node itself; the class may be left out too.
struct BoundCall {
    Ref<Component> target;
    const Method* method = nullptr;
    Value argument;   // fixed; when empty the method gets what the control gives

    /// Does nothing once the target has ended.
    void operator()(const Value& given = {}) const;
};

/// How values of one C++ type are read, written and copied; made by `TypeOf<V>()`.
struct ValueType {
    enum class Kind : uint8_t {
        Bool,
        Integer,
        Float,
        Text,
        Enum,
        Floats /* vectors, colours: a row of numbers */,
        Record,
        List,
        Map,
        Object,
        Component,
        Asset,
        Call,
    };
    struct EnumName {
        std::string_view name;
        int64_t value;
    };

    Kind kind;
    bool isPlain = false;   // copied by its bytes
    bool isColor = false;
    uint16_t size = 0;
    uint16_t count = 0;                   // of numbers in `Floats`, of entries in a fixed list
    int64_t least = 0, most = 0;          // range of an integer
    const ValueType* key = nullptr;       // of a map: text or integer
    const ValueType* element = nullptr;   // of a list or map
    const FieldList* (*record)() = nullptr;
    std::span<const EnumName> (*names)() = nullptr;

    int64_t (*getInteger)(const void* value) = nullptr;
    void (*setInteger)(void* value, int64_t number) = nullptr;
    double (*getFloat)(const void* value) = nullptr;
    void (*setFloat)(void* value, double number) = nullptr;
    void (*copy)(void* to, const void* from) = nullptr;
    size_t (*length)(const void* list) = nullptr;
    void (*resize)(void* list, size_t length) = nullptr;
    void* (*at)(void* list, size_t place) = nullptr;
    void* (*insert)(void* map, const void* key) = nullptr;   // the new entry's value
    void (*each)(const void* map, void* context,
                 void (*visit)(void* context, const void* key, const void* value)) = nullptr;
    /// References. `assign` is false when the target is of another class.
    bool (*assign)(void* reference, Referable* target) = nullptr;
    Referable* (*target)(const void* reference) = nullptr;
    bool (*load)(void* asset, std::string_view path) = nullptr;
};

struct Field {
    std::string name;
    uint32_t offset;
    const ValueType* type;
};

struct Method {
    std::string name;
    Value (*defaultArgument)();   // tells the kind it takes
    void (*call)(Component& target, const Method& method, const Value& argument);
    uintptr_t pointer[2];
};

/// What a class saves, and what templates can call.
struct FieldList {
    struct Run {
        uint32_t offset, size;
    };

    std::vector<Field> fields;
    std::vector<Method> methods;
    std::vector<Run> plainRuns;     // neighbours that are copied together, by their bytes
    std::vector<uint32_t> others;   // places in `fields` of those that are copied one by one
    int order = 0;
};

template <class V>
const ValueType& TypeOf();

namespace detail {
void PlanCopies(FieldList& list);   // once all fields are known
}

/// Lists the saved fields of a component or record, in its `Describe`:
///
///     void CrossbarTarget::Describe(rt::Fields<CrossbarTarget>& saved) {
///         saved.Inherit<Target>();
///         saved("minSpeed", &CrossbarTarget::minSpeed);
///         saved.Method("Strike", &CrossbarTarget::Strike);
///     }
template <class T>
class Fields {
public:
    Fields(FieldList& list, const T& sample, const void* whole) : list(list), sample(sample), whole(whole) {}

    template <class V, class C>
    void operator()(const char* name, V C::*field) {
        const auto* place = reinterpret_cast<const char*>(&(sample.*field));
        list.fields.push_back({name, uint32_t(place - static_cast<const char*>(whole)), &TypeOf<V>()});
    }
    /// Can be bound to buttons, sliders and clip events. Takes nothing or one bool, int, float, text or
    /// object.
    template <class C, class... Taken>
    void Method(const char* name, void (C::*method)(Taken...));
    template <class Base>
    void Inherit() {
        Fields<Base> inherited(list, sample, whole);
        Base::Describe(inherited);
    }
    /// Components update by this number, then by order of enabling. See `rt::UpdateOrder`.
    void Order(int number) { list.order = number; }

private:
    FieldList& list;
    const T& sample;
    const void* whole;
};

}   // namespace rt

#include "runtime/scene/FieldTypes.h"
