/*
 * Builds the lists of avatars and frames that can be chosen, out of the dictionary of elements,
 * the shop, the player's possessions and the feature toggles. Once these sources are ready, each
 * offered element becomes a shared cell with a state and, where there is one, its good. Later
 * gifts change the same cells in place, so whoever holds a cell sees its new state. Errors are
 * logged here and do not reach the callers.
 */
#include "client/meta/profile/avatars/AvatarsToDisplayRepository.h"

#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/account/PersistentAvatarsRepository.h"
#include "client/gui/ParamNames.h"
#include "client/meta/ParamNames.h"
#include "shared/protocol/rewards/Products.h"
#include "shared/protocol/shop/Goods.h"

namespace zarn::profile {
namespace {

/// Whether only those see it who have it.
bool IsHiddenAvatar(const AvatarElement& element) {
    return element.AvailabilityType == AvatarAvailabilityEnum::HIDDEN || element.Random();
}

// Possession is asked first, so an owned element is Available even when the shop has dropped it. A
// PURCHASABLE one that is neither owned nor sold has no state that fits and throws, which costs it
// its place in the list.
AvatarElementState GetAvatarElementState(const AvatarElement& element, bool isAvailable, bool isSold) {
    if (isAvailable) return AvatarElementState::Available;
    if (element.AvailabilityType != AvatarAvailabilityEnum::PURCHASABLE) return AvatarElementState::Locked;
    if (isSold) return AvatarElementState::Purchasable;
    throw HVException(
        "AvatarElementExtension::GetAvatarElementState:: Purchasable avatar element has no good",
        {{CEParamNameI::AvatarId, element.Id}, {CEParamNameS::SpriteName, element.Sprite}});
}

}  // namespace

void AvatarsToDisplayRepository::Initialize() {
    SubscribeToAllDataReady(
        [this] {
            try {
                InitializeAvatarsData();
            } catch (const std::exception&) {
                HVLogger::Exception(
                    "AvatarsToDisplayRepository::OnDataReady:: Exception during initialize avatars data",
                    std::current_exception());
            }
            // Readiness is announced after a failure as well, so those who wait for it go on,
            // perhaps with an empty list.
            SetDataReady();
        },
        Cts.Token(), m.Elements, m.Shop, m.Owned);
}

void AvatarsToDisplayRepository::InitializeAvatarsData() {
    m_avatars.clear();
    m_frames.clear();
    FillAvatarElementsToDisplay();
    constexpr const char* kEmpty =
        "AvatarsToDisplayRepository::InitializeAvatarsData:: {} list to spawn is empty";
    // Checked after the filling, so what was found stays: with no avatars and three frames this
    // throws, yet the three frames remain listed.
    if (m_avatars.empty()) throw HVException(fmt::format(kEmpty, "Avatars"));
    if (m_frames.empty()) throw HVException(fmt::format(kEmpty, "Frames"));
}

void AvatarsToDisplayRepository::FillAvatarElementsToDisplay() {
    for (const auto& [type, elements] : m.Elements->AvatarElementByType()) {
        for (const Ref<AvatarElement>& element : elements) {
            if (!IsOffered(*element)) continue;
            // Caught for each element, so that one bad entry is left out and the rest still get
            // in.
            try {
                CellsOf(type).push_back(GetClientAvatarElement(element, m.Owned->IsAvailable(*element),
                                                               FindGoodForAvatarElement(*element)));
            } catch (const std::exception&) {
                HVLogger::Exception(
                    "AvatarsToDisplayRepository::FillAvatarElementsToDisplay:: Exception during adding "
                    "avatar to display list",
                    std::current_exception());
            }
        }
    }
}

bool AvatarsToDisplayRepository::IsOffered(const AvatarElement& element) const {
    // The feature toggle binds owned elements too. A hidden element that is owned passes while its
    // feature is on, and drops out when it is off.
    return m.Features->IsFeatureEnabled(static_cast<CommonFeature>(element.FeatureToggle)) &&
           (!IsHiddenAvatar(element) || m.Owned->IsAvailable(element));
}

AvatarCell AvatarsToDisplayRepository::GetClientAvatarElement(const Ref<AvatarElement>& element,
                                                              bool isAvailable,
                                                              const Ref<Goods>& good) const {
    return std::make_shared<ClientAvatarElement>(
        ClientAvatarElement{.AvatarElement = element,
                            .State = GetAvatarElementState(*element, isAvailable, good != nullptr),
                            .Visuals = m.Visuals,
                            .Good = good});
}

// A listed element gives the shared cell itself. Otherwise each call makes a new cell outside the
// lists, so compare such cells by element id and not by pointer.
AvatarCell AvatarsToDisplayRepository::CellOfWorn(const Ref<AvatarElement>& element) const {
    const auto& cells = element->Type == AvatarTypeEnum::AVATAR_FRAME ? m_frames : m_avatars;
    const auto idOf = [](const AvatarCell& cell) { return cell->AvatarElement->Id; };
    const auto listed = std::ranges::find(cells, element->Id, idOf);
    return listed != cells.end() ? *listed : GetClientAvatarElement(element, true, nullptr);
}

/// One that sells nothing else.
Ref<Goods> AvatarsToDisplayRepository::FindGoodForAvatarElement(const AvatarElement& element) const {
    // The first match in the shop's order wins. For element 7, a good with element 7 and a second
    // product is passed over, and a later one with element 7 alone is returned.
    for (const Ref<Goods>& good : m.Shop->Goods()) {
        if (!good->Products || good->Products->ProductItems.Count() != 1) continue;
        const ProductItem& item = *good->Products->ProductItems[0];
        if (item.Type == ProductItemTypeEnum::AVATAR_ELEMENT && item.TypeId == element.Id) return good;
    }
    return nullptr;
}

void AvatarsToDisplayRepository::SetGiveAvatarElementData(const Ref<AvatarElement>& element) {
    try {
        std::vector<AvatarCell>& cells = CellsOf(element->Type);
        const auto found = std::ranges::find(cells, element->Id,
                                             [](const AvatarCell& cell) { return cell->AvatarElement->Id; });
        // A hidden element gets its cell only now, at the end of its list. A listed one keeps its
        // place and its good, and only the state changes; the tab sorts by state when it is filled
        // again.
        if (found == cells.end()) {
            cells.push_back(GetClientAvatarElement(element, true, nullptr));
        } else {
            (*found)->State = AvatarElementState::Available;
        }
        SetDataReady();
    } catch (const std::exception&) {
        HVLogger::Exception(
            "AvatarsToDisplayRepository::SetGiveAvatarElementData:: Exception during select avatar element",
            std::current_exception());
    }
}

}  // namespace zarn::profile
