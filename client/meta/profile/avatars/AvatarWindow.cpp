/*
 * Runs the window where the player tries on avatars and frames, puts on owned ones and buys
 * others. Choices, worn elements and currency all flow into ShowSelection, which redraws the
 * marks, the preview and the buttons from the current state. Applying and buying run as tasks that
 * hold a busy mark, so both buttons stay off until the answer comes. News of a given element goes
 * to the owned and the displayed repositories.
 */
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/PersistentAvatarsRepository.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/shop/ClientGoods.h"
#include "client/gui/elements/UIHintRich.h"
#include "client/gui/layers/ViewWindowLayer.h"
#include "client/gui/players/AccountViewData.h"
#include "client/gui/widgets/GoodsPrice.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/goods/IBuyGoodsUIService.h"
#include "client/meta/profile/Installer.h"
#include "client/meta/profile/avatars/AvatarChangeService.h"
#include "client/meta/profile/avatars/AvatarWindowView.h"
#include "client/net/messages/OnNews.h"
#include "client/phone/billing/BillingService.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "shared/protocol/shop/BillingMessages.h"

namespace zarn::profile {
namespace {

using Ids = LocalizationStringIds;

/// The player tries on what there is, wears what is theirs and buys what is for sale.
class AvatarChangeWindowUILayer final : public ViewWindowLayer<ChangeAvatarWindowView> {
 public:
    static constexpr std::uint16_t CHANGE_AVATAR_ALL_ERRORS = 2;
    struct Services {
        std::shared_ptr<AvatarsToDisplayRepository> Cells;
        std::shared_ptr<PersistentAvatarsRepository> Worn;
        std::shared_ptr<AvatarChangeService> Changing;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<IHVBillingService> Billing;
        std::shared_ptr<goods::IBuyGoodsUIService> Buying;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
        std::shared_ptr<RichHintUIService> Hints;
    };

    AvatarChangeWindowUILayer(const Needs& needs, Services services)
        : ViewWindowLayer(needs, {.Location = LocationType::ChangeAvatar,
                                  .Depth = GUIManagedWindowDepth::ImportantWindow,
                                  .CanBeDiscarded = true,
                                  .BlurBackground = true}),
          m(std::move(services)) {}

 private:
    void OnOpening(ChangeAvatarWindowView& view) override {
        // Forgets the last opening's choice, so that ShowCells starts from what is worn.
        m_selectedAvatar = m_selectedFrame = m_selectedElement = nullptr;
        WhileOpen +=
            SubscribeToAllDataReady([this, &view] { ShowCells(view); }, m.Cells, m.Currencies, m.Worn);
        // These may fire before the cells are in; ShowSelection then returns, as nothing is
        // selected yet.
        WhileOpen += m.Worn->Avatar().Changes().Subscribe([this](const auto&) { ShowSelection(); });
        WhileOpen += m.Worn->Frame().Changes().Subscribe([this](const auto&) { ShowSelection(); });
        // A new balance can change whether the good is affordable, so the price is redrawn too.
        WhileOpen += m.Currencies->HardCurrency().Subscribe([this, &view](int amount) {
            view.CurrencyView->SetValue(amount);
            ShowSelection();
        });
        WhileOpen += view.CurrencyView->OnButtonSinglePress.Subscribe([this] {
            m.Hints->ShowHint({.TitleText = Localized(Ids::HINT_CRYSTALS),
                               .DescriptionText = Localized(Ids::SPECIAL_CURRENCY)});
        });
        // The task goes on using this layer after its co_await, so a shared pointer to the layer
        // is handed over with it.
        WhileOpen += view.SelectButton->OnSinglePressEvent.Subscribe(
            [this] { TaskUtils::HVForgetWithCancelling(ApplyButtonHandleAsync(), shared_from_this()); });
        WhileOpen += view.BuyButton->OnClick().Subscribe(
            [this] { TaskUtils::HVForgetWithCancelling(BuyButtonHandleAsync(), shared_from_this()); });
        // Built before TabChanged is subscribed to, so a change raised by the building itself does
        // not reach Select while there are no cells.
        view.DynamicTabLayout->BuildTabs(true);
        WhileOpen += view.DynamicTabLayout->TabChanged.Subscribe([this](const DynamicTab& tab) {
            // Coming back to a tab makes its earlier choice the last chosen one again, so the
            // buttons speak of the element on the tab in sight.
            Select(tab.TabName == UIMainAccountsTabName::PlayerFrameTab ? m_selectedFrame : m_selectedAvatar);
        });
    }

    void WriteTexts(ChangeAvatarWindowView&) override { ShowSelection(); }

    void ShowCells(ChangeAvatarWindowView& view) {
        const auto select = [this](const AvatarCell& cell) { Select(cell); };
        view.AvatarTabView->Initialize(m.Cells->Avatars(), select);
        view.FrameTabView->Initialize(m.Cells->Frames(), select);
        // Data that arrives again renews the cells but keeps what the player has picked.
        if (m_selectedElement) return ShowSelection();
        // The frame goes first so that the avatar ends up as the last chosen element. The first
        // call draws nothing, as no avatar is selected at that moment.
        Select(m.Cells->CellOfWorn(m.Worn->Frame().Value()));
        Select(m.Cells->CellOfWorn(m.Worn->Avatar().Value()));
    }

    void Select(const AvatarCell& cell) {
        // Null comes, for one, from a tab change before the cells are ready; the earlier choice
        // then stays.
        if (!cell)
            return HVLogger::Error("AvatarChangeEntitiesController.SelectElement Selected element is null");
        (cell->IsFrameElement() ? m_selectedFrame : m_selectedAvatar) = cell;
        m_selectedElement = cell;
        ShowSelection();
    }
    bool IsWorn(const ClientAvatarElement& cell) const {
        const auto& worn = cell.IsFrameElement() ? m.Worn->Frame() : m.Worn->Avatar();
        return worn.Value()->Id == cell.AvatarElement->Id;
    }
    /// Tries the two on, and offers what can be done with the one that was chosen last.
    void ShowSelection() {
        // There is no need to check m_selectedElement: Select sets it together with one of these
        // two, so it is set once they are.
        if (!IsShown() || !m_selectedAvatar || !m_selectedFrame) return;
        const ChangeAvatarWindowView& view = WindowView();
        view.AvatarTabView->Mark(m_selectedAvatar->AvatarElement->Id, m.Worn->Avatar().Value()->Id);
        view.FrameTabView->Mark(m_selectedFrame->AvatarElement->Id, m.Worn->Frame().Value()->Id);
        view.AvatarView->SetAvatarAndFrame(
            {m_selectedAvatar->Sprite(), m_selectedFrame->Sprite(), m_selectedFrame->AdditionalSprite()});
        view.UpdatePreviewView(*m_selectedElement, IsWorn(*m_selectedElement));
        // Comes after the preview update, so that nothing set there can turn the button back on
        // during a request.
        if (m_isBusy) view.SelectButton->SetInteractive(false);
        if (m_selectedElement->Good) ShowPrice(*view.BuyButton);
    }
    void ShowPrice(CostButtonView& button) const {
        const ClientGoods goods(m_selectedElement->Good);
        const bool isForMoney = m.Features->IsFeatureEnabled(CommonFeature::REAL_PURCHASES);
        button.SetCost(CostButtonViewUtils::GetCostButtonArgsForGood(
            goods, StorePrices(*m.Billing, goods),
            {.IsForPopup = true,
             .IsEnough = m.Currencies->IsEnoughCurrency(goods, isForMoney),
             .IsRealPurchaseEnabled = isForMoney}));
        // Has to follow SetCost, which is given neither of these two conditions. A paid element
        // stays locked even after the busy mark is gone, so it cannot be bought a second time from
        // this cell.
        if (m_isBusy || m_selectedElement->IsPaid) button.SetButtonInteractive(false);
    }
    /// Until the result ends, nothing else can be asked for.
    Subscription KeepBusy() {
        m_isBusy = true;
        ShowSelection();
        // The caller must keep the result in a named variable until its work ends. Dropped at
        // once, it would free the buttons before the server has answered.
        return Subscription([this] {
            m_isBusy = false;
            ShowSelection();
        });
    }

    /// What is only tried on is left out.
    Task<> ApplyButtonHandleAsync() {
        if (!m_selectedAvatar || !m_selectedFrame) co_return;
        // Replaces an element that is not available with the worn one, for which no request is
        // sent. With avatar 5 and frame 2 worn, trying on a locked avatar 8 with an owned frame 3
        // asks for 5 and 3, so just the frame changes.
        const auto orWorn = [](const AvatarCell& cell, IReadOnlyReactiveProperty<Ref<AvatarElement>>& worn) {
            return cell->State == AvatarElementState::Available ? cell->AvatarElement : worn.Value();
        };
        // Taken before the wait, as the player can pick other cells meanwhile and the log should
        // name what was asked for.
        const ParamsPairList choice = Choice();
        const Subscription busy = KeepBusy();
        try {
            co_await m.Changing->SetAvatarElementAsync(orWorn(m_selectedAvatar, m.Worn->Avatar()),
                                                       orWorn(m_selectedFrame, m.Worn->Frame()), {});
        } catch (const std::exception&) {
            TellFailure(Ids::SOMETHING_WENT_WRONG_TRY_AGAIN, choice);
        }
    }

    /// It is the player's once the server says so.
    Task<> BuyButtonHandleAsync() {
        // The blocker is asked last, so its message is not shown when there is nothing to buy yet.
        if (!m_selectedAvatar || !m_selectedFrame || m.Blocker->CheckIfActionIsBlockedWithFeedback())
            co_return;
        const ParamsPairList choice = Choice();
        // Holds on to the cell being bought. The selection may move during the purchase, and the
        // result must land on this cell and not on the new one.
        const AvatarCell wanted = m_selectedElement;
        const Subscription busy = KeepBusy();
        try {
            // Thrown inside the try, so a missing good ends in the same dialog as a failed
            // purchase.
            if (!wanted->Good) throw HVException("Avatar element has no good");
            // Set before the busy mark ends, so the redraw that follows already sees the result. A
            // false one leaves the cell unpaid and the purchase open to another try.
            wanted->IsPaid =
                co_await m.Buying->BuyGoodsWithConfirmAsync(std::make_shared<ClientGoods>(wanted->Good), {});
        } catch (const std::exception&) {
            TellFailure(Ids::FAILED_TO_MAKE_A_PURCHASE_PLEASE_TRY_AGAIN, choice);
        }
    }

    ParamsPairList Choice() const {
        return {{"SelectedAvatarID", m_selectedAvatar->AvatarElement->Id},
                {"SelectedFrameID", m_selectedFrame->AvatarElement->Id}};
    }
    void TellFailure(Ids header, const ParamsPairList& choice) const {
        // Must be called from within a catch block, since std::current_exception is null outside
        // of one.
        HVLogger::Exception("AvatarChangeButtonController", choice, std::current_exception());
        m.Dialogs->ShowError(header, DomainEnum::PROFILE, CHANGE_AVATAR_ALL_ERRORS);
    }

    const Services m;
    // The last one is the same cell as one of the other two, whichever was chosen last. All three
    // are null from opening until the cells are shown.
    AvatarCell m_selectedAvatar, m_selectedFrame, m_selectedElement;
    bool m_isBusy = false;
};

}  // namespace

void UseAvatars(Container& scene) {
    scene.BindInterfacesAndSelfTo<AvatarsToDisplayRepository>();
    net::OnNews(scene, [](GiveAvatarElement& news, PersistentAvatarsRepository& owned,
                          AvatarsToDisplayRepository& shown) {
        // Ownership is recorded first, so a redraw set off by the second call finds the element
        // already owned.
        owned.Add(news.AvatarElement);
        shown.SetGiveAvatarElementData(news.AvatarElement);
    });
    scene.Bind<AvatarChangeService>();
    BindWindow<AvatarChangeWindowUILayer>(scene, "Profile/ChangeAvatar");
}

}  // namespace zarn::profile
