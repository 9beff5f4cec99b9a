/*
 * Reads a flag's text as a JSON record and, if that throws, reads the default text in the flag's
 * row of abItems instead.
 */
#pragma once

#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Error.h"
#include "runtime/core/Json.h"

// For the few flags that hold a record.

template <class T>
T PZ::ABTest::SerializeStringValueFromPrefs(CONFIG_NAME flag) {
    T record{};
    try {
        rt::FromJson(ReadFromPrefs(flag), record);
    } catch (const rt::Error&) {
        const ABTestItem& row = abItems[static_cast<size_t>(flag)];
        rt::FromJson(row.defaultvalues, record, row.name);
    }
    return record;
}
