/*
 * Finds the highest division that a rating has reached and hands it to a badge. Visibility is
 * settled first, and a badge without a division is left unfilled.
 */
#include "client/gui/players/RatingViewProvider.h"

#include "client/app/config/FeatureToggles.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/players/PlayerWidgets.h"

namespace zarn {

void RatingViewProvider::Build(int vprAmount, FactionEnum faction, const UIAccountFactionInfoView& badge,
                               int additionalRating) const {
    Ref<Division> reached;
    if (!m_features->IsFeatureEnabledSafe(CommonFeature::NEW_LEAGUES_PROGRESS)) {
        for (const auto& info : m_leagues->GetDivisionInfos(faction)) {
            const Ref<Division>& division = info->Division;
            // The threshold itself counts as reached. With divisions at 100, 200 and 300, a rating
            // of 250 takes 200, in whatever order they come.
            if (division->Rating <= vprAmount && (!reached || division->Rating > reached->Rating))
                reached = division;
        }
    }
    badge.Object().SetActive(reached != nullptr);
    if (!reached) return;
    badge.SetDivision(m_factions->CreateFactionViewData(reached, vprAmount));
    // An additional rating of 0 hides the change instead of showing "+0".
    badge.SetRatingWithSelfDelta(vprAmount, additionalRating != 0, additionalRating);
}

}  // namespace zarn
