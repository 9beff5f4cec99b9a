/*
 * Draws sheets of profile pictures: poses and shirts, single items of the catalogue, or the
 * heroes' faces. DrawPortraits changes one description step by step and asks the generator for a
 * picture each time. The pictures arrive through callbacks, so PortraitWall counts what it asked
 * for and what it has hung, and its Finish keeps the generator going until the two agree.
 */
#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/ui/Inks.h"
#include "runtime/draw/PixelDrawing.h"
#include "tools/look/scenes/ContactSheet.h"
#include "tools/look/scenes/Scenes.h"

namespace {

class PortraitWall {
public:
    PortraitWall(int size, int columns) : size(size), columns(columns) {}

    void Add(const ProfilePicInfo& info, bool wholePic = false) {
        ProfilePicGenerater::Instance().GetProfilePic(info, Hanger(), wholePic);
    }
    void AddShirt(int kit, bool back) { ProfilePicGenerater::Instance().GetClubPic(kit, Hanger(), back); }

    // Ends only when each request has been answered; with none open it goes straight to the sheet.
    rt::Image Finish() {
        while (hung < asked) static_cast<rt::Component&>(ProfilePicGenerater::Instance()).Update();
        return sheet.Finish();
    }

private:
    // Call it once for each request, as it counts the request too. The callback holds `this`, so
    // the wall has to stay where it is until Finish returns.
    ProfilePicGenerater::CallBack Hanger() {
        ++asked;
        return [this](const ProfilePicGenerater::Picture& picture) {
            rt::RenderTarget paper(size, size);
            paper.Clear((hung % 2 ? inks::Night : inks::Paper).color);
            // Fits the picture to the paper's height and centres it: 100 by 200 on a paper of 130
            // becomes 65 wide, starting at 32.5. One wider than tall starts left of the edge and
            // loses its sides.
            const float height = static_cast<float>(size),
                        width = height * picture->Width() / picture->Height();
            rt::PixelDrawing(paper).Add(*picture, {(height - width) / 2, 0, width, height});
            sheet.Add(paper);
            if (++hung % columns == 0) sheet.NextRow();
        };
    }

    int size, columns, asked = 0, hung = 0;
    ContactSheet sheet;
};

}   // namespace

rt::Image DrawPortraits(std::string_view shelf) {
    const AvatarManager& items = AvatarManager::Instance();
    PortraitWall wall(shelf == "poses" ? 230 : 130, shelf == "poses" ? 5 : 9);
    ProfilePicInfo hero = ProfilePicGenerater::DescribeHero(false);
    hero.ClubChoice = 1001;
    const auto wear = [&](const HairInfo& hair) {
        hero.HairId = hair.Id;
        hero.HairColorIndex = hair.MaleHairColors.front();
        hero.HairSpecColorIndex = hair.MaleSpecHairColors.front();
    };
    if (shelf == "poses") {
        for (hero.PoseId = 0; hero.PoseId <= ProfilePicGenerater::PoseCount; ++hero.PoseId)
            wall.Add(hero, true);
        for (const int kit : {1001, 1002, 1003}) wall.AddShirt(kit, kit == 1003);
    } else if (shelf == "items") {
        for (const HairInfo* hair : items.All<HairInfo>()) wear(*hair), wall.Add(hero);
        // Back to one plain cut, so that the beards and glasses are compared on the same head.
        wear(*items.GetHairByName("hair_short"));
        for (const BeardInfo* beard : items.All<BeardInfo>()) hero.BeardId = beard->Id, wall.Add(hero);
        hero.BeardId = AvatarIds::NoBeard;
        for (const GlassesInfo* glasses : items.All<GlassesInfo>())
            hero.GlassesId = glasses->Id, wall.Add(hero);
    } else {
        const auto cuts = items.All<HairInfo>();
        for (const HeroSkinInfo* person : items.All<HeroSkinInfo>()) {
            // Women get cuts 11 to 14 and men 0 to 7, so the list needs at least 15. Id 6 gives a
            // woman cut 13 and a man cut 6.
            wear(*cuts[person->FaceInfo->IsFemale() ? 11 + person->Id % 4 : person->Id % 8]);
            hero.HeadId = person->HeadInfo->Id;
            hero.FaceId = person->FaceInfo->Id;
            ++hero.Level;   // faces alone do not tell two portraits apart
            wall.Add(hero);
        }
    }
    return wall.Finish();
}
