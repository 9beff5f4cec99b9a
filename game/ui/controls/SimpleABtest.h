#pragma once

#include <string>
#include <vector>

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// Shows objects by the value of a remote flag.
class SimpleABtest : public rt::Component {
public:
    struct KeyValue {
        rt::Ref<rt::Object> Key;
        std::vector<int> Value;   // shown for these
        static void Describe(rt::Fields<KeyValue>& saved);
    };
    static void Describe(rt::Fields<SimpleABtest>& saved);

private:
    void Enabled() override;

    std::string id;                            // name in `PZ::ABTest::CONFIG_NAME`
    std::vector<KeyValue> visiableCondition;   // sic
};
