/*
 * Declares the views of the mail: a row and the window that lists rows, a button with an optional
 * icon, and the window of one letter. Their parts are bound by name to objects of the template, so
 * a renamed object needs the same change here. The public parts are for the owner to fill; the
 * private ones change through the setters, which keep parts that depend on each other in step.
 */
#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/layers/OrderedWindowAbstract.h"
#include "client/gui/lists/UnseenRewardsCountView.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/protocol/inbox/Letter.h"

namespace zarn::mail {

/// A letter in the list.
class LetterItemView final : public UIElement {
 public:
    Part<TextLabel> Caption{this, "Caption"}, CreateDate{this, "Date"}, TimeLeft{this, "TimeLeft"};

    Text LetterId;
    // Gets the LetterId of the pressed row, so one function can serve many rows.
    std::function<void(const Text&)> OnClick;

    /// What has been done with it, and what kind it is.
    void SetStatus(const LetterInfo& letter) const;

 protected:
    void OnCreated() override;

 private:
    // SetStatus shows exactly one of these two. Of each pair below it shows one or neither, since
    // a letter may be of another category or carry no reward.
    Part<SceneObject> m_unread{this, "Unread"}, m_read{this, "Read"};
    Part<SceneObject> m_service{this, "Service"}, m_important{this, "Important"};
    Part<SceneObject> m_reward{this, "Reward"}, m_takenReward{this, "TakenReward"};
};

class InboxListWindowView final : public OrderedWindowAbstract {
 public:
    Part<ScrollView> Letters{this, "List"};
    Part<UIButton> ReadAllButton{this, "ReadAll"}, GetAllRewardsButton{this, "TakeAll"};
    Part<SceneObject> NoNewLetters{this, "NoLetters"};
    NotCopied<std::vector<Live<LetterItemView>>> Rows;
};

/// Template "Mail/Button".
class LetterButtonView final : public UIElement {
 public:
    // Looked up on the view's own object at each call, so the template's root must carry the
    // UIButton itself, as it must the Image below.
    UIButton& Button() const { return *Live(Object().GetComponent<UIButton>()); }
    Image& Background() const { return *Live(Object().GetComponent<Image>()); }
    /// Without one, which is null, the caption has all of the button.
    void SetIcon(std::shared_ptr<const Sprite> icon) const;

 private:
    Part<Image> m_icon{this, "ButtonIcon"};
};

class InboxLetterWindowView final : public OrderedWindowAbstract {
 public:
    Part<TextLabel> Caption{this, "Title"}, Description{this, "Description"}, CreateDate{this, "Date"};
    Part<ScrollView> Scroll{this, "Text"};
    Part<UnseenRewardsCountView> Rewards{this, "Rewards"};
    Part<RectTransform> Buttons{this, "Buttons"};
    Part<UIButton> GetRewardButton{this, "Take"};
    NotCopied<std::vector<Live<LetterButtonView>>> ButtonsPool;

    void SetConsumeStatus(LetterConsumeStatusEnum status) const;
    // Reads the two spacings, which stay 0 until then.
    void DataParts(DataFields& data);

 private:
    Part<SceneObject> m_rewardRoot{this, "Reward"};
    /// Below the text.
    float m_letterWithRewardSpacing = 0, m_letterWithoutRewardSpacing = 0;
};

}  // namespace zarn::mail
