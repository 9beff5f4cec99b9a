#pragma once

#include <nlohmann/json.hpp>

#include "runtime/scene/Fields.h"

namespace rt {

// Saved values as JSON. A heavy header: for Json.cpp and Template.cpp only.

using JsonValue = nlohmann::ordered_json;

/// Why a text does not fit. `place` leads to the value: "lamps[2].color".
struct ValueError {
    std::string place;
    std::string why;
};

/// Sets values from JSON. Throws `ValueError`.
class ValueReader {
public:
    explicit ValueReader(bool refuseUnknown) : refuseUnknown(refuseUnknown) {}
    virtual ~ValueReader() = default;

    void Read(const JsonValue& from, void* value, const ValueType& type);
    /// "name" is the field's, for the message.
    void ReadField(const std::string& name, const JsonValue& from, void* value, const ValueType& type);

protected:
    /// Only templates have nodes to refer to.
    virtual void ReadReference(const JsonValue& from, void* value, const ValueType& type);
    virtual void ReadCall(const JsonValue& from, BoundCall& call);
    static const std::string& Text(const JsonValue& from);

private:
    void ReadRecord(const JsonValue& from, void* value, const ValueType& type);
    void ReadList(const JsonValue& from, void* value, const ValueType& type);
    void ReadMap(const JsonValue& from, void* value, const ValueType& type);

    bool refuseUnknown;
    int depth = 0;
};

class ValueWriter {
public:
    virtual ~ValueWriter() = default;
    JsonValue Write(const void* value, const ValueType& type) const;

protected:
    virtual JsonValue WriteReference(const void* value, const ValueType& type) const;
    virtual JsonValue WriteCall(const BoundCall& call) const;
};

}   // namespace rt
