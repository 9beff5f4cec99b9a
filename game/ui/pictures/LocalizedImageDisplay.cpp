/*
 * Holds one splash style for the whole program, and on creation each component sets its object
 * active or inactive by comparing its own saved style with it.
 */
#include "game/ui/pictures/LocalizedImageDisplay.h"

#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Statics.h"

namespace {
rt::Static<SplashStyle> splashStyle;
}

SplashStyle LocalizedImageDisplay::CurrentStyle() {
    return *splashStyle;
}

void LocalizedImageDisplay::SetCurrentStyle(SplashStyle style) {
    *splashStyle = style;
}

void LocalizedImageDisplay::Created() {
    StringLoader::Instance().RefreshLocalizedLanguage();
    Owner().SetActive(style == CurrentStyle());
}
