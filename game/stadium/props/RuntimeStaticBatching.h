#pragma once

#include <vector>

#include "runtime/scene/Component.h"

/// Joins props that share a material into one mesh when the ground starts, so that they are one draw call.
/// Joined props can no longer move, hide or take another colour.
class RuntimeStaticBatching : public rt::Component {
public:
    struct StaticBatchingData {
        rt::Ref<rt::Object> staticBatchRoot;
        std::vector<rt::Ref<rt::Object>> gos;
        static void Describe(rt::Fields<StaticBatchingData>& saved);
    };

    static void Describe(rt::Fields<RuntimeStaticBatching>& saved);

    /// Makes a group of every two or more props below it that have the same material.
    void GroupChildren();

    std::vector<StaticBatchingData> staticBatchingDatas;

private:
    void Start() override;
};
