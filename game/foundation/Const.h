#pragma once

#include <string>

/// Names of sprite atlases and folders. Some depend on the look of the whole game, which is asked at each
/// call.
namespace PZ::Const {

/// How the game was installed; the server's log-in names it by value.
enum class EChannel { Google, Bytedance, Direct };
inline constexpr EChannel Channel = EChannel::Direct;

inline constexpr const char* UISpriteRootNormal = "Assets/UI/Normal/";
inline constexpr const char* UISpriteRootSimple = "Assets/UI/Simple/";
inline constexpr const char* SoundRootNormal = "Assets/GameData/Sound/Normal/";
inline constexpr const char* SoundRootSimple = "Assets/GameData/Sound/Simple/";

inline constexpr const char* SpriteAtlasLevelTour = "LevelTour";
inline constexpr const char* SpriteAtlasLevelTourExtra = "LevelTourExtra";
inline constexpr const char* SpriteAtlasLevelTourCommon = "LevelTourCommon";
inline constexpr const char* SpriteAtlasLevelTourCommonExtra = "LevelTourCommonExtra";
inline constexpr const char* SpriteAtlasJigsaw = "Jigsaw";
inline constexpr const char* SpriteAtlasCardCollectionCommon = "CardCollectionCommon";
inline constexpr const char* SpriteAtlasHighQuality = "HighQualitySimple";   // in both looks
inline constexpr const char* SpriteAtlasTransparent = "TransparentSimple";   // in both looks
inline constexpr const char* LockRoom = "LockRoom";
inline constexpr const char* NationIcons = "NationIcons";
inline constexpr const char* GloryRoom = "GloryRoom";
inline constexpr const char* Activity = "Activity";
inline constexpr const char* HighQualityActivity = "HighQualityActivity";

std::string SpriteAtlasCommon();
std::string SpriteAtlas2DTexture();
std::string UISpriteRoot();
std::string SoundRoot();

}   // namespace PZ::Const
