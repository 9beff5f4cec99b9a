/*
 * Enters the label in the loader's second list instead of the first, so that it is refreshed once.
 */
#include "game/ui/texts/StringIDTMP.h"

#include "game/ui/texts/StringLoader.h"

void StringIDTMP::Register(bool isAlive) {
    StringLoader& loader = StringLoader::Instance();
    isAlive ? loader.RegisterStringTMP(*this) : loader.UnregisterStringTMP(*this);
}
