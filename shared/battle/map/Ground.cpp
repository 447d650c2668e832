#include "shared/battle/map/Ground.h"

#include "shared/battle/rules/UnitStateType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/state/map/BattleMap.h"
#include "shared/battle/state/map/Place.h"

namespace zarn::inline battle {

namespace {

/// Cells have their numbers row by row, and after them the crosscells.
int NumberOf(const BattleMap& map, Place place) {
    return ((place.Cross ? map.MapH : 0) + place.Y) * map.MapW + place.X;
}

Place PlaceWith(const BattleMap& map, int number) {
    const int row = number / map.MapW;
    return {number % map.MapW, row % map.MapH, row >= map.MapH};
}

/// Numbers the pieces from 1 on.
class Survey {
 public:
    Survey(const BattleMap& map, int pass, bool takesCrosscells)
        : m_map(map), m_pieces(2 * map.MapW * map.MapH) {
        const int places = static_cast<int>(m_pieces.size());
        for (int number = 0; number < places; ++number) {
            const Place place = PlaceWith(map, number);
            const bool isOpen = (takesCrosscells || !place.Cross) &&
                                IsPassAllowed(pass, map.PlaceAt(place.X, place.Y, place.Cross));
            m_pieces[number] = isOpen ? kOpen : 0;
        }
        for (int number = 0; number < places; ++number) {
            if (m_pieces[number] == kOpen) Flood(number, ++m_count);
        }
    }

    std::vector<int> Take() { return std::move(m_pieces); }

 private:
    static constexpr int kOpen = -1;

    void Flood(int start, int piece) {
        Enter(start, piece);
        while (!m_ahead.empty()) {
            const Place at = PlaceWith(m_map, m_ahead.back());
            m_ahead.pop_back();
            EnterAll(at.X - 1, at.Y - 1, 3, at.Cross, piece);
            // The corners of a cell, or the cells at a corner
            const int first = at.Cross ? 0 : -1;
            EnterAll(at.X + first, at.Y + first, 2, !at.Cross, piece);
        }
    }

    void EnterAll(int left, int top, int size, bool cross, int piece) {
        for (int y = top; y < top + size; ++y) {
            for (int x = left; x < left + size; ++x) {
                if (m_map.isCellWithinMap(x, y)) Enter(NumberOf(m_map, {x, y, cross}), piece);
            }
        }
    }

    void Enter(int number, int piece) {
        if (m_pieces[number] != kOpen) return;
        m_pieces[number] = piece;
        m_ahead.push_back(number);
    }

    const BattleMap& m_map;
    std::vector<int> m_pieces;
    std::vector<int> m_ahead;
    int m_count = 0;
};

}  // namespace

int PieceOfGround(const BattleMap& map, const Unit& un, Place place) {
    const int pass = un.StateType().Pass;
    const bool takesCrosscells = un.UnType->Cross == CrossEnum::YES;
    std::vector<int>& pieces = map.m_piecesOfGround[{pass, takesCrosscells}];
    if (pieces.empty()) pieces = Survey(map, pass, takesCrosscells).Take();
    return pieces[NumberOf(map, {place.X, place.Y, place.Cross && takesCrosscells})];
}

}  // namespace zarn::inline battle
