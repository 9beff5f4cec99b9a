/*
 * Checks how one answer about consent reaches analytics, attribution and adverts, and what is
 * saved of it for later starts. The fixture makes its own UmpManager in Begin, and passes each
 * answer on to AfterConsent while keeping it in answers. What went out is read back through Sent,
 * by channel. Script sets the replies of the consent service, so it comes before the Begin or Show
 * that is to meet them.
 */
#include <gmock/gmock.h>

#include "game/career/WindowID.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/platform/consent/AfterConsent.h"
#include "game/platform/consent/UmpManager.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/RemoteFill.h"
#include "game/shop/ads/AdsManager.h"
#include "runtime/assets/Files.h"
#include "runtime/services/Script.h"
#include "tests/game/platform/PlatformGame.h"

using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::EndsWith;
using testing::Not;

namespace {

class Consent : public PlatformGame {
protected:
    /// As at another start.
    void Begin() {
        // A new manager remembers nothing of the last one, so whatever a second Begin in a test
        // still knows has to come from outside it, such as the save.
        manager = std::make_unique<UmpManager>();
        answers.clear();
        manager->Begin([this](bool ads, bool tracking) {
            EXPECT_EQ(ads, tracking);
            answers.push_back(ads);
            AfterConsent(ads, tracking);
        });
        Step(6);
    }
    void AskFromMatch20() { PZ::ABTest::SetRemoteValue("admob_ump_config", "20;17;41,1;34"); }
    static std::vector<std::string> LastConsents() {
        // One report is four lines, as the first test shows, so the last four are the newest. With
        // fewer than four the range would begin before the list.
        const auto all = Sent("analytics.consent");
        return {all.end() - 4, all.end()};
    }

    std::unique_ptr<UmpManager> manager;
    std::vector<bool> answers;
};

}   // namespace

TEST_F(Consent, IsTakenAsGivenUntilAFlagAsksForIt) {
    EXPECT_TRUE(UmpManager::Instance().UmpConfinished);
    EXPECT_THAT(Sent("analytics.consent"), ElementsAre("analytics_storage=granted", "ad_storage=granted",
                                                       "ad_user_data=granted", "ad_personalization=granted"));
    EXPECT_THAT(Sent("attribution.start"), ElementsAre("allowed"));
    EXPECT_EQ(Sent("social-events.start").size(), 1u);
    EXPECT_TRUE(Sent("consent.update").empty());
    EXPECT_FALSE(EasySave::HasInt("ump_denied") || EasySave::HasInt("ump_allowed"));

    AskFromMatch20();
    Begin();
    EXPECT_THAT(answers, ElementsAre(true));
    EXPECT_TRUE(Sent("consent.form").empty()) << "not required where he lives";
    EXPECT_THAT(Sent("analytics.event"), Contains("cmp_allowed1").Times(1));
    // The default of -1 tells a saved 0 from a value that was never saved.
    EXPECT_EQ(EasySave::GetInt("ump_allowed", -1), 1);
    EXPECT_EQ(EasySave::GetInt("ump_denied", -1), 0);
}

TEST(ConsentAtTheStart, AdvertsWaitForTheAnswerAndAttributionStartsAsItSays) {
    for (const bool agrees : {true, false}) {
        OpenedGame game;
        ASSERT_TRUE(rt::Files::Write(rt::Folders::Config() + "/remote_values.txt",
                                     "admob_ump_config=20;17;41,1;34\n"));
        game.Script(agrees ? "consent.status: required"
                           : "consent.status: required\nconsent.purposes: refused");
        game.ReachStartPage();
        GameProgress::SetProgress(3);
        AdsManager::Instance().Init();
        game.Wait(1);
        EXPECT_FALSE(AdsManager::Instance().IsRewardAdLoaded());
        EXPECT_TRUE(PlatformGame::Sent("attribution.start").empty());

        UmpManager::Instance().Show();
        game.Wait(1);
        EXPECT_TRUE(AdsManager::Instance().IsRewardAdLoaded());
        EXPECT_EQ(PlatformGame::Sent("attribution.start").at(0) == "allowed", agrees);
        // A refusal still gets its advert, as checked above; what must not follow it is a request
        // for the id.
        EXPECT_EQ(PlatformGame::Sent("ads.id").empty(), !agrees);
    }
}

TEST_F(Consent, ARefusalAfterAYesHoldsAtEveryLaterStart) {
    AskFromMatch20();
    Begin();
    Script("consent.status: required\nconsent.purposes: refused\nconsent.form: closed worker");
    Begin();
    EXPECT_FALSE(manager->UmpConfinished) << "the form waits for the map";
    // Counted before the refusal is given, so the check at the end finds any request made after
    // it.
    const size_t idRequests = Sent("ads.id").size();
    manager->Show();
    Step(6);
    EXPECT_THAT(answers, ElementsAre(false));
    EXPECT_TRUE(UmpManager::Denied());
    EXPECT_THAT(LastConsents(), Each(EndsWith("=denied")));
    EXPECT_EQ(Sent("attribution.sharing").back(), "region=1 consent=0");

    Script("consent.update: failed text=offline");
    ExpectError("OnConsentInfoUpdatedoffline");
    Begin();
    EXPECT_THAT(answers, ElementsAre(false));

    PZ::ABTest::SetRemoteValue("admob_ump_config", "10000;17;41,1;34");
    Begin();
    EXPECT_THAT(answers, ElementsAre(false));
    EXPECT_EQ(Sent("ads.id").size(), idRequests);
}

TEST_F(Consent, AFormThatFailsIsOfferedAgainAndOneThatWasAnsweredIsNot) {
    AskFromMatch20();
    Script("consent.status: required\nconsent.form: failed text=busy\nconsent.form: closed");
    ExpectError("LoadAndShowConsentFormIfRequiredbusy");
    ExpectError("OnConsentInfoUpdatedbusy");
    Begin();
    // The first visit meets the failed form and answers false, the second meets the closed one and
    // answers true, and the third adds neither a form nor an answer: two of each from three
    // visits.
    for (int visit = 0; visit < 3; ++visit) {
        manager->Show();
        Step(6);
    }
    EXPECT_THAT(answers, ElementsAre(false, true));
    EXPECT_EQ(Sent("consent.form").size(), 2u);
}

TEST_F(Consent, TheMapExplainsBeforeItAsksAgainAndGoesOnWithoutAnAnswer) {
    AskFromMatch20();
    EasySave::SetInt("ump_denied", 1);
    Script("consent.status: obtained\nconsent.options: silence");
    PZ::AfterRemoteFill(0);
    GameProgress::SetProgress(3);
    SceneHelper::SwitchToMainMenu();
    ASSERT_TRUE(WaitUntil([] { return Window() == WindowID::Win_CMPAsk; }));
    Wait(0.6);
    Picture("consent");
    EXPECT_TRUE(Sent("consent.options").empty());
    Press("Sheet/Yes");
    EXPECT_EQ(Sent("consent.options").size(), 1u);
    // The options were scripted to stay silent, so the window has to go without waiting for a
    // reply.
    EXPECT_THAT(Window(), Not(WindowID::Win_CMPAsk));
}
