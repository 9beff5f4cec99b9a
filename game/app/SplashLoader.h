#pragma once

#include <string>

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// Shows a splash picture of the data folder on the raw image beside it.
class SplashLoader : public rt::Component {
public:
    static void Describe(rt::Fields<SplashLoader>& saved);

    void LoadPng(std::string_view fileName);   // sic: a WebP file, named without its ending

private:
    void Start() override { LoadPng(picture); }

    std::string picture;
    int sizedown = 1;   // each side is divided by it
};
