#pragma once
#include <map>
#include <string>
#include <vector>

namespace zarn::inline battle {
struct Battle;
}

namespace zarn::view {

/// Says in words where the picture and the HUD differ from what the player's side has and sees. Things take
/// a moment to fade, and numbers to count up.
std::vector<std::string> DifferencesOfPicture(const Battle& battle);

/// Looks at a battle while it runs, as much goes right as soon as it is held.
class PictureWatch {
 public:
    /// To be called in each frame.
    void Look();
    /// Whom the player's side sees in the middle of the picture, and who was not drawn for longer than
    /// anybody takes to appear.
    const std::map<int, std::string>& Missing() const { return m_missing; }

 private:
    std::map<int, int> m_framesWithout;  // by the id of a unit
    std::map<int, std::string> m_missing;
};

}  // namespace zarn::view
