#pragma once

#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "runtime/scene/Component.h"

namespace rt {
class Camera;
class Material;
class RenderTarget;
class Texture;
}   // namespace rt

/// The flags that the fans wave: its children in the teams' colours or the nations' flags, as the match's
/// dressing says, and those below `playerFlags` with the hero's name. Each has its cloth in a child
/// "flag_single". Flags near the match's camera, or behind a tifo, are hidden.
class Flag : public rt::Component {
public:
    using Picture = std::shared_ptr<rt::Texture>;

    static void Describe(rt::Fields<Flag>& saved);

    /// Both nations' flags, 512 x 256. Every caller gets the same two pictures, drawn anew when a nation
    /// changes.
    static std::pair<Picture, Picture> GetNationFlags(std::string_view myNation, std::string_view oppoNation);
    /// Those of the coming match.
    static std::pair<Picture, Picture> GetNationFlags();

private:
    void Enabled() override;
    void Disabled() override;
    void Update() override;
    void MakeRoomFor(const rt::Camera* camera);

    void DrawNationAtlas();
    void DrawClubAtlas(rt::Material& dye);
    void DrawHeroAtlas();
    void RaiseTeamFlags(int grid);
    void Raise(rt::Object& flag, const Picture& atlas, rt::Vec4 cell, float speed);

    rt::Ref<rt::Object> playerFlags;
    std::vector<rt::Ref<rt::Object>> flags, opponentsFlags;   // the second are among the first
    std::shared_ptr<rt::RenderTarget> flagAtlas, flagAtlasPlayer;
};
