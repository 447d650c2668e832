/*
 * Keeps the ids of the talent cells that the account has finished and raises Changed when they may
 * differ. The ids come from the account's data when that becomes ready, and one by one as cells
 * are researched.
 */
#include "client/data/talents/ResearchedMilestoneElementsRepository.h"

#include "client/app/sources/SessionDataSources.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"

namespace zarn {

void ResearchedMilestoneElementsRepository::Initialize() {
    SubscribeToAllDataReady(
        [this] {
            // ResetData keeps the old ids when it gets no talents, so without this the last
            // account's cells would stay researched.
            m_ids.Clear();  // this may be another account
            ResetData(m_account->Account()->AccountTalents.get());
            SetDataReady();
        },
        Cts.Token(), m_account);
}

bool ResearchedMilestoneElementsRepository::IsMilestoneElementResearched(int milestoneElementId) const {
    ThrowIfDataNotReady();
    return m_ids.Contains(milestoneElementId);
}

void ResearchedMilestoneElementsRepository::SetMilestoneElementResearched(int milestoneElementId) {
    ThrowIfDataNotReady();
    if (m_ids.Add(milestoneElementId)) Changed.Raise();
}

void ResearchedMilestoneElementsRepository::ResetData(const AccountTalents* accountTalents) {
    // A list that is present but empty does empty the set.
    if (accountTalents && accountTalents->FinishedElements) {
        m_ids.Clear();
        for (const int id : accountTalents->FinishedElements) m_ids.Add(id);
    }
    Changed.Raise();
}

}  // namespace zarn
