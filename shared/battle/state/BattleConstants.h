#pragma once
namespace zarn::inline battle {

/// Values that hold in every battle, and the names of the rows in its tables.
struct BattleConstants {
    static constexpr int TYPE_ID_DIAP = 10000;      // from one side's type ids to the next side's
    static constexpr int FACTION_ID_DIAP = 1000;    // within them, from one faction's to the next one's
    static constexpr int DUMMY_ID_DIAP = 10000000;  // from an object's id to that of its dummy
    static constexpr int ENERGY_SUPPLY_MULT = 10;
    static constexpr bool STATISTICS_SHOTS = true;

    static constexpr int HEROES_COUNT = 3;  // slots of a side
    static constexpr int TIERS_COUNT = 3;
    static constexpr int ARENA_DECK_SIZE = 6;
    static constexpr int ARENA_SLOTS_COOLDOWN_TICKS = 50;

    // Fire and sight matrices
    static constexpr int MATRIX_SIZE = 31;
    static constexpr int MATRIX_XY = 15;
    static constexpr int FOG_VIEW_CENTER = 15;

    /// The rows of Battle::MiscData.
    enum : int {
        octant_dir = 0,
        dir_cells = 1,
        way_to_dir = 2,
        offset_to_dir = 3,
        fire_dir_matrix = 4,
        fog_view_size = 5,
        fog_view_decr = 6,
        step_x = 7,
        step_y = 9,
        step_off = 10,
        step_count = 13,
        group_dir_xy = 15,
        arctan = 16,
        cos = 17,
        arccos = 18,
        wall_num = 19,
        wall_angle = 20,
        misc_data_count = 21,
    };
    /// The rows of Battle::MintData.
    enum : int {
        random = 0,
        mint_data_count = 1,
    };
};

}  // namespace zarn::inline battle
