#pragma once

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// Shows a sign while the list that it lies on goes on below.
class MoreBelow : public rt::Component {
public:
    static void Describe(rt::Fields<MoreBelow>& saved) { saved("sign", &MoreBelow::sign); }

private:
    void LateUpdate() override;

    rt::Ref<rt::Object> sign;
};
