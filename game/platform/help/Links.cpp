/*
 * Opens the game's pages outside it and writes the feedback letter. Addresses come from the
 * settings, with a built-in fallback for each, so a build can replace them without a change here.
 * The letter's body is put together from the device, the career and the log's id, then escaped
 * into a mail address.
 */
#include "game/platform/help/Links.h"

#include "game/foundation/DeviceUtil.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/net/link/ServerAddress.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/web/WebServices.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Format.h"
#include "runtime/device/Profile.h"
#include "runtime/services/Phone.h"

namespace Links {

namespace {

// The path must begin with a slash, as the fallback host ends without one.
void OpenLegalText(std::string_view path, std::string_view service) {
    rt::Phone::OpenAddress(rt::Settings::GetString("web_host", "https://goalrush.invalid").append(path),
                           service);
}

/// The club of the first season; for a reserve side, its first team.
std::string FirstClubId() {
    // With no such season, a negative choice or an unknown club the id stays empty, and the letter
    // shows a blank between its slashes.
    const int choice = GameProgress::GetClubChoice(1);
    const auto* season = PZ::GameData::GetSeasonById(1);
    const auto* club =
        season && choice >= 0 ? PZ::GameData::GetClubBySeasonChoice(*season, choice, false) : nullptr;
    if (!club) return {};
    return club->MotherClubId.empty() ? club->Id : club->MotherClubId;
}

std::string FeedbackBody() {
    const rt::Profile& device = rt::Profile::Current();
    const auto* club = PZ::GameData::GetCurrentSeasonClub();
    // The numbers in braces pick arguments by position, not by order in the text: UUID is {10},
    // the last argument, though it stands fifth. Season 2 at level 14 begins its line with
    // "2/14/". Put new arguments at the end, or the numbers shift.
    return rt::Format(
        "Please enter your message here\r\n\r\n\r\n\r\n----------------------------------\r\n"
        "Please Do Not Modify This\r\nModel: {0}\r\nOS: {1}\r\nDeviceID: {2}\r\nUUID: {10}\r\nLanguage: "
        "{3}\r\n"
        "Ver: {4}\r\nSeason/Level/Nation/M_Club/Club: "
        "{5}/{6}/{7}/{8}/{9}\r\n----------------------------------",
        device.model, rt::Format("{0} {1}", device.platform, device.systemLevel),
        ServerAddress::Fingerprint(), device.languageName, device.appVersion, GameProgress::SeasonID(),
        GameProgress::Progress(), PlayerSetting::Nationality(), FirstClubId(), club ? club->Id : "",
        EventLog::FirebaseID());
}

}   // namespace

// Asks without a fallback, so a place counts as present only if the settings name it. The names
// must stand in the order of Place, whose value is the index.
bool Has(Place place) {
    static constexpr const char* addresses[] = {"social_host", "store_page", "feedback_mail"};
    return !rt::Settings::GetString(addresses[static_cast<int>(place)]).empty();
}

void OpenSocial(Social page) {
    struct Page {
        const char *event, *path;
    };
    // The order must follow Social, whose value picks the row.
    static constexpr Page pages[] = {{"social_tiktok_click", "/tik"},
                                     {"social_instagram_click", "/ins"},
                                     {"social_facebaook_click", "/fb"}};   // sic
    const auto [event, path] = pages[static_cast<int>(page)];
    EventLog::LogEvent(event);
    Common::Util::OpenURL(rt::Settings::GetString("social_host", "https://social.goalrush.invalid") + path);
}

void OpenPrivacyPolicy() {
    OpenLegalText("/privacy-policy/", "phone.privacy");
}

void OpenTermsOfService() {
    OpenLegalText("/terms-of-service/", "phone.terms");
}

void OpenStorePage() {
    Common::Util::OpenGooglePlayUrl(
        "market://details?id=com.goalrush.play",
        rt::Settings::GetString("store_page", "https://store.goalrush.invalid/details?id=com.goalrush.play"));
}

std::string ShareLink() {
    return rt::Settings::GetString("share_link", "https://goalrush.invalid/play");
}

std::string EscapeURL(std::string_view text) {
    return rt::PercentEncode(text);
}

void WriteFeedback(int questionId) {
    // Subject and body are escaped because a bare "&" or line break would cut the address short.
    // The dashes, slashes and breaks of the body come back when the mail program decodes it.
    Common::Util::OpenURL(rt::Format("mailto:{0}?subject={1}&body={2}",
                                     rt::Settings::GetString("feedback_mail", "feedback@goalrush.invalid"),
                                     EscapeURL("Feedback on Goalrush"), EscapeURL(FeedbackBody())));
    EventLog::LogEvent("contact_us1", "id", questionId);
    // Starts whether or not he sends the letter, since nothing here reports that.
    rt::StartRoutine(Common::Util::SaveFileAuto(rt::Profile::DeviceId(), true));
}

}   // namespace Links
