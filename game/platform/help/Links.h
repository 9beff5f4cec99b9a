#pragma once

#include <string>
#include <string_view>

/// Where the game sends a player: its pages and its mail box. The stored settings "web_host", "social_host",
/// "store_page", "share_link" and "feedback_mail" name them; without those, hosts that cannot exist.
namespace Links {

/// What has no address is not offered.
enum class Place { SocialPages, StorePage, MailBox };
bool Has(Place place);

enum class Social { VideoPlatform, PhotoPlatform, SocialNetwork };

void OpenSocial(Social page);   // and reports the click
void OpenPrivacyPolicy();
void OpenTermsOfService();
void OpenStorePage();
std::string ShareLink();

/// Begins a mail that tells device and career, and leaves a copy of the save for whoever answers it.
/// `questionId`: the question of the help that is open, or 0.
void WriteFeedback(int questionId);
/// For a query; a blank becomes "%20".
std::string EscapeURL(std::string_view text);

}   // namespace Links
