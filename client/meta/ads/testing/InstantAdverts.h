#pragma once
#include "client/phone/ads/AdsProvider.h"

namespace zarn::ads {

/// Shows adverts in no time. Each needs a session of its own.
struct InstantAdverts final : IHVAdsService {
    std::string ServiceId() const override { return "Test"; }
    void OpenAdSession() override { IsOpen = true; }
    void CloseAdSession() override { IsOpen = false; }
    bool HasOpenedAdSession() const override { return IsOpen; }
    Task<HVAdShowResult> ShowAdsAsync(HVAdShowParams) override {
        const bool isReady = std::exchange(IsOpen, false);
        co_return HVAdShowResult{isReady ? HVAdShowStatus::ContentShow : HVAdShowStatus::NotReady};
    }
    void Close() override {}

    bool IsOpen = false;
};

}  // namespace zarn::ads
