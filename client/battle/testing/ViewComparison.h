#pragma once
#include <string>
#include <vector>

namespace zarn::view {

class TestBattleClient;

/// Holds the logic until the views have caught up with it, and says in words where they differ from it.
/// There is nothing to say of a battle that ends meanwhile, or that a lesson holds in the middle of a tick.
std::vector<std::string> DifferencesOfViews(TestBattleClient& client);

}  // namespace zarn::view
