#pragma once

#include <map>
#include <string>
#include <vector>

namespace content {

class Build;
class Job;
struct SpriteDrawing;

/// Draws `assets/ui/pictures` and packs sprites into atlases, as `assets/ui/pictures.json` says.
void DeclarePictures(Build& build);

// For other kinds that draw with the same parts.

/// Outlines of crests and kits, as `ExpandMarks` wants them.
std::map<std::string, std::string> ReadShapes(Job& job);
/// The shirts' patterns: the word by which a kit names each, and the name of its pictures.
std::map<std::string, std::string> ReadPatterns(Job& job);
inline constexpr const char* PatternFile = "assets/world/clubs.json";
/// Packs sprites into `Assets/GameData/SpriteAtlas/NAME.spriteatlas` and its picture.
void WriteAtlas(Job& job, const std::string& name, const std::vector<SpriteDrawing>& sprites);

}   // namespace content
