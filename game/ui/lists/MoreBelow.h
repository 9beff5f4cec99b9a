#pragma once

#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/ScrollView.h"

/// Shows a sign while a list goes on below. A click on it scrolls on, and a drag on it drags the list.
class MoreBelow : public rt::Component, public rt::DragHandler {
public:
    static void Describe(rt::Fields<MoreBelow>& saved);

    void PotentialDrag(rt::PointerEvent& event) override { list->PotentialDrag(event); }
    void BeginDrag(rt::PointerEvent& event) override { list->BeginDrag(event); }
    void Drag(rt::PointerEvent& event) override { list->Drag(event); }
    void EndDrag(rt::PointerEvent& event) override { list->EndDrag(event); }

private:
    void Created() override;
    void LateUpdate() override;
    void ReadOn();
    float Room() const;
    float Hidden() const;

    rt::Ref<rt::Button> sign;
    rt::Ref<rt::ScrollView> list;   // none: the one that it lies on
    float worthIt = 40;
};
