#pragma once
#include "client/meta/frame/MainSubSectionUILayer.h"

namespace zarn::profile {

struct ProfileWindowShowData;

/// The base of the sections that belong to the player's own profile. Back leads to where the player came
/// from.
class AbstractProfileSubSectionUILayer : public frame::MainSubSectionUILayer {
 public:
    void Back() override;

 protected:
    AbstractProfileSubSectionUILayer(std::shared_ptr<frame::SectionFrame> frame, LocationType location,
                                     std::shared_ptr<ProfileWindowShowData> showData)
        : MainSubSectionUILayer(
              std::move(frame), location,
              {frame::MainSubSectionViewElements::BackButton, frame::ScreenBackground::ProfileScreen}),
          m_showData(std::move(showData)) {}

 private:
    const std::shared_ptr<ProfileWindowShowData> m_showData;
};

}  // namespace zarn::profile
