#pragma once

#include <vector>

#include "runtime/scene/Component.h"

/// Takes down the boards that advertise for the other kind of phone.
class Switch3DAdBoard : public rt::Component {
public:
    static void Describe(rt::Fields<Switch3DAdBoard>& saved) {
        saved("adAndroid", &Switch3DAdBoard::adAndroid);
        saved("adiOS", &Switch3DAdBoard::adiOS);
    }

private:
    void Created() override {
        for (const auto& board : adiOS)
            if (board) board->SetActive(false);
    }

    std::vector<rt::Ref<rt::Object>> adAndroid, adiOS;
};
