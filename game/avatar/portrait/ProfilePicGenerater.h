#pragma once

#include <deque>
#include <functional>
#include <memory>

#include "game/avatar/portrait/LRUCache.h"
#include "game/foundation/Singleton.h"
#include "game/gamedata/looks/ProfilePicInfo.h"

namespace rt {
class Texture;
}
namespace Srv {
class ProfilePicInfo;
}

/// Portraits of players and pictures of clubs' shirts, for windows. Lives from the first request to the end.
///
/// **A callback comes inside the request when the picture is known, else in a later frame**; it must look
/// whether its widget is still there. One picture is taken in a frame: heads first, then bodies, then shirts.
/// Pictures are counted handles: one that the caches forget stays whole for whoever shows it.
class ProfilePicGenerater : public MonoSingleton<ProfilePicGenerater> {   // sic
public:
    using Picture = std::shared_ptr<rt::Texture>;
    using CallBack = std::function<void(const Picture&)>;
    static constexpr int AvatarCacheCapacity = 24, ClubCacheCapacity = 24;
    /// Of those that take megabytes each. After a match its kits and poses are not asked for again.
    static constexpr int PlayerInfoCacheCapacity = 2, ClubBackCacheCapacity = 4;
    static constexpr int PoseCount = 11;

    /// A head is 256 x 256; a whole body 320 x 1024, in a pose 1024 x 1024. Unknown items become the first of
    /// their kind.
    void GetProfilePic(ProfilePicInfo info, CallBack callback, bool wholePic);
    /// Never calls back inside the request.
    void GetProfilePic(const Srv::ProfilePicInfo& summary, CallBack callback, bool wholePic);
    /// 256 x 256; from the back twice that.
    void GetClubPic(int teamAvatarId, CallBack callback, bool back = false);
    /// Those from the front.
    void ClearClubPicCaches() { clubPicCaches.Clear(); }

    /// Heads and shirts that only menus show. Posed bodies stay: a match shows them too.
    void ForgetMenus();

    /// The hero as he looks now, without a kit. `instance`: the one of the champion road.
    static ProfilePicInfo DescribeHero(bool instance);
    /// The kit of a player who stands before that match: the own club's when there is one, else that of the
    /// club with the number `clubChoice`; 1 when there is no such season or club.
    static int GetAvatarIdBySeasonAndClub(int nextLevel, int clubChoice);
    /// The kit of her last season there.
    static int KitOnChampionRoad();
    /// Face, hair and glasses of a description, on a man of normal build and height.
    static PlayerAppearancePathInfo AppearanceOf(const ProfilePicInfo& info);

private:
    using Cache = LRUCache<int, Picture>;
    struct Request {
        Cache* cache;
        int key;
        std::function<Picture()> take;
        CallBack callback;
        std::function<void()> rehearse = {};   // gets a frame of its own while others wait too
    };

    void Initial() override { Owner().Persist(); }
    void Update() override;
    void Work();
    Request RequestFor(ProfilePicInfo info, CallBack callback, bool wholePic);
    static void Ask(std::deque<Request>& queue, Request request);

    std::deque<Request> requestQueue, requestQueuePI, requestQueueClub;
    Cache caches{AvatarCacheCapacity}, playerInfocaches{PlayerInfoCacheCapacity};
    Cache clubPicCaches{ClubCacheCapacity}, clubBackPicCaches{ClubBackCacheCapacity};
};
