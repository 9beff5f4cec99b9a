#pragma once

#include <string_view>

#include "runtime/ui/UiImage.h"

class UI_Crest;

/// The kit bag that every chest is. Events change its ink and its sign, nothing else.
class UI_Bag : public rt::Component {
public:
    static void Describe(rt::Fields<UI_Bag>& saved);

    /// "bag", "bag_hero", "bag_activity1" and so on; an unknown one is the plain bag.
    void SetLook(std::string_view name);

private:
    rt::Ref<rt::UiImage> cloth, shade, sign;
    rt::Ref<UI_Crest> crest;   // of the hero's club, on bags without a sign
};
