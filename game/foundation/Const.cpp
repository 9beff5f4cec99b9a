/*
 * Answers for the look that ABTest reports: atlas names get the style appended, as in
 * "CommonSimple", while the folder roots are chosen whole from the two constants.
 */
#include "game/foundation/Const.h"

#include "game/remoteconfig/ABTest.h"

namespace PZ::Const {
namespace {

const char* Style() {
    return ABTest::SimpleStyle() ? "Simple" : "Normal";
}

}   // namespace

std::string SpriteAtlasCommon() {
    return std::string("Common") + Style();
}
std::string SpriteAtlas2DTexture() {
    return std::string("2DTexture") + Style();
}
std::string UISpriteRoot() {
    return ABTest::SimpleStyle() ? UISpriteRootSimple : UISpriteRootNormal;
}
std::string SoundRoot() {
    return ABTest::SimpleStyle() ? SoundRootSimple : SoundRootNormal;
}

}   // namespace PZ::Const
