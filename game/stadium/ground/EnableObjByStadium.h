#pragma once

#include "runtime/scene/Component.h"

/// Keeps its object only in one ground: for props of a cutscene that fit no other.
class EnableObjByStadium : public rt::Component {
public:
    enum class Stadium { s2, s3 };

    static void Describe(rt::Fields<EnableObjByStadium>& saved);

    Stadium stadium = Stadium::s2;

private:
    void Start() override;
};
