#include "client/meta/talents/tree/TalentsTreeView.h"

#include "client/gui/layers/ViewLoader.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::talents {
namespace {

const TemplateClass<TalentsTreeAdapter> kTalentsTreeAdapter;
const TemplateClass<TalentsTreeView> kTalentsTreeView;

}  // namespace

struct TalentsTreeAdapter::ElementsHolder final : ViewsHolder {
    /// By their rows.
    std::vector<TalentsTreeTalentView*> Cells;

    void CollectViews() override {
        Cells = Root().GetComponentsInChildren<TalentsTreeTalentView>(Inactive::Include);
    }
};

struct TalentsTreeAdapter::MilestoneHolder final : ViewsHolder {
    TalentsTreeMilestoneColumnView* View = nullptr;

    void CollectViews() override { View = Root().GetComponent<TalentsTreeMilestoneColumnView>(); }
};

void TalentsTreeAdapter::OnCreated() {
    RecyclingList::OnCreated();
    m_columns = ItemStore<TalentsTreeColumn>(*this);
}

void TalentsTreeAdapter::CollectItemsSizes(std::vector<double>& sizes) {
    for (int column = 0; column < m_columns.Count(); ++column)
        sizes[column] = m_columns[column].Milestone ? m_milestoneColumnWidth : m_talentsColumnWidth;
}

std::shared_ptr<ViewsHolder> TalentsTreeAdapter::CreateViewsHolder(int index) {
    if (m_columns[index].Milestone) {
        const auto holder = std::make_shared<MilestoneHolder>();
        holder->Init(ViewTemplate(m_milestoneColumnTemplate), Scroll().Content(), index);
        const auto join = [&, this](UIButton& half, FactionEnum faction) {
            half.OnSinglePressEvent.Add(this, [this, faction, column = holder.get()] {
                MilestonePressed.Raise(m_columns[column->ItemIndex].Milestone->Milestone->Milestone->Id,
                                       faction);
            });
        };
        join(*holder->View->LightLockedButton, FactionEnum::LIGHT);
        join(*holder->View->DarkLockedButton, FactionEnum::DARK);
        return holder;
    }
    const auto holder = std::make_shared<ElementsHolder>();
    holder->Init(ViewTemplate(m_talentsColumnTemplate), Scroll().Content(), index);
    for (int row = 0; row < std::ssize(holder->Cells); ++row) {
        holder->Cells[row]->Button->OnSinglePressEvent.Add(this, [this, row, column = holder.get()] {
            for (const TalentsTreeItemElementData& cell : m_columns[column->ItemIndex].Cells) {
                if (cell.Element->Element->Row == row) return ElementPressed.Raise(cell.Id());
            }
        });
    }
    return holder;
}

bool TalentsTreeAdapter::IsRecyclable(const ViewsHolder& holder, int index) {
    return (dynamic_cast<const MilestoneHolder*>(&holder) != nullptr) ==
           m_columns[index].Milestone.has_value();
}

void TalentsTreeAdapter::UpdateViewsHolder(ViewsHolder& holder) {
    const TalentsTreeColumn& column = m_columns[holder.ItemIndex];
    if (column.Milestone) return static_cast<MilestoneHolder&>(holder).View->Init(*column.Milestone);
    const auto& views = static_cast<ElementsHolder&>(holder).Cells;
    for (TalentsTreeTalentView* view : views) view->Hide();
    for (const TalentsTreeItemElementData& cell : column.Cells) {
        TalentsTreeTalentView& view = *views.at(cell.Element->Element->Row);
        view.Show();
        view.Init(cell);
    }
}

int TalentsTreeAdapter::ColumnOf(int elementId) const {
    for (int column = 0; column < m_columns.Count(); ++column) {
        for (const auto& cell : m_columns[column].Cells) {
            if (cell.Id() == elementId) return column;
        }
    }
    return -1;
}

int TalentsTreeAdapter::ColumnOfMilestone(int milestoneId) const {
    for (int column = 0; column < m_columns.Count(); ++column) {
        const auto& milestone = m_columns[column].Milestone;
        if (milestone && milestone->Milestone->Milestone->Id == milestoneId) return column;
    }
    return -1;
}

TalentsTreeItemElementData* TalentsTreeAdapter::FindElement(int elementId) {
    const int column = ColumnOf(elementId);
    if (column < 0) return nullptr;
    return &*std::ranges::find(m_columns[column].Cells, elementId, &TalentsTreeItemElementData::Id);
}

TalentsTreeItemModelMilestone* TalentsTreeAdapter::FindMilestone(int milestoneId) {
    const int column = ColumnOfMilestone(milestoneId);
    return column < 0 ? nullptr : &*m_columns[column].Milestone;
}

TalentsTreeTalentView* TalentsTreeAdapter::GetElementViewIfVisible(int elementId) const {
    const int column = ColumnOf(elementId);
    const auto* const holder = column < 0 ? nullptr : HolderIfVisible<ElementsHolder>(column);
    if (!holder) return nullptr;
    const auto& cells = m_columns[column].Cells;
    return holder->Cells.at(
        std::ranges::find(cells, elementId, &TalentsTreeItemElementData::Id)->Element->Element->Row);
}

TalentsTreeMilestoneColumnView* TalentsTreeAdapter::GetMilestoneViewIfVisible(int milestoneId) const {
    const int column = ColumnOfMilestone(milestoneId);
    const auto* const holder = column < 0 ? nullptr : HolderIfVisible<MilestoneHolder>(column);
    return holder ? holder->View : nullptr;
}

std::span<TalentsTreeColumn> TalentsTreeAdapter::Columns() {
    return m_columns.Count() ? std::span(&m_columns[0], m_columns.Count()) : std::span<TalentsTreeColumn>();
}

void TalentsTreeAdapter::UpdateVisible() {
    for (const auto& holder : VisibleHolders()) UpdateViewsHolder(*holder);
}

void TalentsTreeAdapter::ScrollToColumn(int column, bool instantly) {
    constexpr float kMiddle = 0.5f;
    if (column < 0) return;
    if (instantly) {
        ScrollTo(column, kMiddle, kMiddle);
    } else {
        SmoothScrollTo(column, m_smoothScrollDuration, kMiddle, kMiddle);
    }
}

double TalentsTreeAdapter::GetElementSignedVisibility(int elementId, double margin) const {
    const int column = ColumnOf(elementId);
    if (column < 0) return 0;
    if (const double before = ItemInsetFromStart(column) - margin; before < 0) return before;
    return std::max(0., margin - ItemInsetFromEnd(column));
}

void TalentsTreeAdapter::DataParts(DataFields& data) {
    data("TalentsColumn", m_talentsColumnTemplate);
    data("MilestoneColumn", m_milestoneColumnTemplate);
    data("TalentsColumnWidth", m_talentsColumnWidth);
    data("MilestoneColumnWidth", m_milestoneColumnWidth);
    data("SmoothScrollDuration", m_smoothScrollDuration);
    if (const auto padding = data.Get<float>("Padding")) Padding.Left = Padding.Right = *padding;
}

void TalentsTreeView::ShowButton(bool isToTheRight) {
    RectTransform& button = RectOf(*ToCurrentLeagueButton);
    const float distance = std::abs(button.AnchoredPosition().x), side = isToTheRight ? 1.f : 0.f;
    button.SetAnchors({side, button.AnchorMin().y}, {side, button.AnchorMax().y});
    button.SetPivot({side, button.Pivot().y});
    button.SetAnchoredPosition({isToTheRight ? -distance : distance, button.AnchoredPosition().y});
    m_arrow->SetLocalScale({isToTheRight ? -1 : 1, 1, 1});
    if (ToCurrentLeagueButton->Interactive()) return;
    m_animatorHide->Cancel();
    ToCurrentLeagueButton->SetInteractive(true);
    TaskUtils::HVForgetWithCancelling(m_animatorShow->PlayAsync());
}

void TalentsTreeView::HideButton() {
    if (!ToCurrentLeagueButton->Interactive()) return;
    m_animatorShow->Cancel();
    ToCurrentLeagueButton->SetInteractive(false);
    TaskUtils::HVForgetWithCancelling(m_animatorHide->PlayAsync());
}

void TalentsTreeView::OnDisabled() {
    UIElement::OnDisabled();
    HideButton();
}

}  // namespace zarn::talents
