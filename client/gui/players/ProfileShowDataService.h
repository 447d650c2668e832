#pragma once
namespace zarn {

/// Opens a player's profile, as a window or as a screen.
class IProfileShowDataService {
 public:
    virtual ~IProfileShowDataService() = default;

    virtual void ShowProfile(int accountId) = 0;
    virtual void ShowOurProfile() = 0;
};

}  // namespace zarn
