/*
 * Switches objects on or off by an integer flag, each time the component is enabled. An `id` that
 * is not in the list throws.
 */
#include "game/ui/controls/SimpleABtest.h"

#include <algorithm>

#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Error.h"

void SimpleABtest::KeyValue::Describe(rt::Fields<KeyValue>& saved) {
    saved("Key", &KeyValue::Key);
    saved("Value", &KeyValue::Value);
}

void SimpleABtest::Describe(rt::Fields<SimpleABtest>& saved) {
    saved("id", &SimpleABtest::id);
    saved("visiableCondition", &SimpleABtest::visiableCondition);
}

void SimpleABtest::Enabled() {
    const auto& items = PZ::ABTest::abItems;
    const auto item = std::ranges::find(items, id, &PZ::ABTest::ABTestItem::name);
    if (item == items.end()) throw rt::Error(rt::Format("SimpleABtest: no flag is called {0}", id));
    // The place in `abItems` serves as the enum's number, so both must keep the same order.
    const int value =
        PZ::ABTest::ReadIntFromPrefs(static_cast<PZ::ABTest::CONFIG_NAME>(item - items.begin()));
    // With values 1 and 2, a flag of 2 shows the object and 0 hides it. An empty list always hides
    // it.
    for (const KeyValue& entry : visiableCondition)
        if (entry.Key) entry.Key->SetActive(std::ranges::find(entry.Value, value) != entry.Value.end());
}
