#pragma once

#include <optional>

#include "runtime/scene/Component.h"

/// The mark that a sliding tackle tears into the grass: grows behind the player until he turns.
class EffectTackle : public rt::Component {
public:
    static void Describe(rt::Fields<EffectTackle>& saved);

    /// `frame`: of play, in which he begins.
    void Init(rt::Object& man, int frame);
    /// Play has gone back to that frame. False: there was no mark yet.
    bool GoBack(int frame);

private:
    void Update() override;

    float LengthTo(const rt::Object& man) const;

    int begin = 0;
    rt::Ref<rt::Object> player;
    rt::Ref<rt::Object> target;   // he, or none once the mark stands still
    rt::Ref<rt::Object> mark;     // stretched along its y
    std::optional<rt::Vec3> firstMarkedVec;
};
