#pragma once
#include "client/phone/ads/AdsProvider.h"

namespace zarn::ads {

/// Shows adverts in no time, or until `End` where that is made. Each needs a session of its own.
struct InstantAdverts final : IHVAdsService {
    std::string ServiceId() const override { return "Test"; }
    void OpenAdSession() override { IsOpen = true; }
    void CloseAdSession() override { IsOpen = false; }
    bool HasOpenedAdSession() const override { return IsOpen; }
    Task<HVAdShowResult> ShowAdsAsync(HVAdShowParams) override {
        const bool isReady = std::exchange(IsOpen, false);
        if (End) co_await End->Task();
        co_return HVAdShowResult{isReady ? HVAdShowStatus::ContentShow : HVAdShowStatus::NotReady};
    }
    void Close() override {}

    bool IsOpen = false;
    std::optional<TaskCompletionSource<>> End;
};

}  // namespace zarn::ads
