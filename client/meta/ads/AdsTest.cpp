#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/meta/ads/AdsButtons.h"
#include "client/meta/ads/AdsServices.h"
#include "client/meta/ads/Installer.h"
#include "client/net/testing/TestMessages.h"
#include "client/phone/testing/AppOnPhone.h"
#include "core/testing/TestLog.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/dictionaries/Configurations.h"

namespace zarn::ads {
namespace {

using enum AdsAvailableState;
using enum AdsType;

class AdsTest : public testing::Test, protected AppOnPhone {
 protected:
    AdsTest() {
        m_messages->Answer<AdsShownRequest>([this](const AdsShownRequest& request) {
            m_confirmed.push_back(request.ObjectId);
            const auto answer = New<AdsShownAnswer>();
            answer->Status = m_answerStatus;
            return answer;
        });
        Services.Bind<net::IServerMessagesService>().FromInstance(m_messages);
        UseAds(Services);
        LogOn();
    }
    void OfferQuestAdIn(std::chrono::seconds wait) {
        const auto update = New<AdsUpdateNotification>();
        update->AdsConfiguration = New<AdsConfiguration>();
        update->AdsConfiguration->AdsInfoByType.Add(QUEST, New<AdsInfo>())->NextAdsAvailableDate =
            Time->Now + wait;
        m_messages->Tell(update);
        Pass(Seconds(0.5));
    }
    void Show() {
        m_outcome.reset();
        Forget([](AdsTest& test) -> Task<> {
            test.m_outcome =
                co_await test.Get<ShowAdsUIService>().ShowAsync({.Type = QUEST, .OptionalAdsId = 9}, {});
        }(*this));
    }
    std::optional<bool> Watch() {
        Show();
        Pass(Seconds(4));
        return m_outcome;
    }

    TestLog m_log;
    const std::shared_ptr<net::TestMessages> m_messages = std::make_shared<net::TestMessages>();
    std::vector<int> m_confirmed;
    int m_answerStatus = 0;
    std::optional<bool> m_outcome;
};

struct Counter : EventListener {
    void Count() { ++Calls; }
    int Calls = 0;
};

TEST_F(AdsTest, AnAdIsLoadedWhenItsTimeHasCome) {
    AdsRepository& repository = Get<AdsRepository>();
    Counter screen;
    repository.AddListener(QUEST, {&screen, &Counter::Count});
    repository.AddListener(QUEST, {&screen, &Counter::Count});
    OfferQuestAdIn(std::chrono::seconds(60));
    EXPECT_EQ(repository.GetAdsAvailableState(QUEST), UnavailableByTime);
    EXPECT_EQ(repository.GetAdsAvailableState(DAILY_CHEST), Unavailable);
    EXPECT_EQ(Watch(), false);

    Time->Now = Time->Now + std::chrono::seconds(60);
    Pass(Seconds(0.5));
    EXPECT_EQ(screen.Calls, 1);
    EXPECT_EQ(Phone.Ads().UserId, std::to_string(Profile->Account->Id));
    EXPECT_EQ(Watch(), true);
    EXPECT_THAT(m_confirmed, testing::ElementsAre(9));
}

TEST_F(AdsTest, OnlyAWatchedAdIsConfirmedAndEveryShowEnds) {
    OfferQuestAdIn({});
    Phone.Ads().IsWatched = false;
    EXPECT_EQ(Watch(), false);
    Phone.Ads().IsWatched = Phone.Ads().ShowFails = true;
    EXPECT_EQ(Watch(), false);
    EXPECT_THAT(m_confirmed, testing::IsEmpty());

    Phone.Ads().ShowFails = false;
    Show();
    OfferQuestAdIn(std::chrono::seconds(60));  // closes the session
    Pass(Seconds(1));
    EXPECT_EQ(m_outcome, true);

    OfferQuestAdIn({});
    m_answerStatus = AdsShownAnswer::STATUS_INVALID_OBJECT_ID;
    EXPECT_EQ(Watch(), false);
    EXPECT_EQ(m_confirmed.size(), 2u);
}

TEST_F(AdsTest, AfterAFailedLoadTheNextPressFindsAnAdAgain) {
    Phone.Ads().LoadFails = true;
    OfferQuestAdIn({});
    EXPECT_EQ(Watch(), false);
    Phone.Ads().LoadFails = false;
    EXPECT_EQ(Watch(), false) << "it is being loaded";
    EXPECT_EQ(Watch(), true);
}

TEST_F(AdsTest, AButtonTellsOfEachPressOnce) {
    SceneObject& object = SceneObject::Create<RectTransform>("Ad");
    auto& view = object.AddComponent<AdsButtonView>();
    Counter screen;
    view.ButtonClicked.Add(&screen, &Counter::Count);
    const Event<>& press = object.GetComponentsInChildren<UIButton>().at(0)->OnSinglePressEvent;
    view.Hide();
    press.Raise();
    view.Show();
    press.Raise();
    EXPECT_EQ(screen.Calls, 1);
}

}  // namespace
}  // namespace zarn::ads
