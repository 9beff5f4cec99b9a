#pragma once

#include <map>

#include "game/foundation/Singleton.h"

namespace TrainMode {

/// The places that the practice's scene marks, by the names of their objects.
class TrainDummys : public Common::Singleton<TrainDummys> {
public:
    enum class DummyType { Ball1, Goal, GoalNet1, GoalNet2 };

    void initByRootTransform(rt::Object& root) { dummyRoot = root; }
    rt::Object& GetDummyTransform(DummyType dummyType);   // throws when the scene lacks it
    rt::Vec3 GetDummyPos(DummyType dummyType) { return GetDummyTransform(dummyType).Place().Position(); }
    void ClearCache() { cachedDummy.clear(); }

private:
    std::map<DummyType, rt::Ref<rt::Object>> cachedDummy;
    rt::Ref<rt::Object> dummyRoot;
};

}   // namespace TrainMode
