/*
 * Turns vibration events into lengths and patterns for the phone's vibrator. Initialize installs a
 * VibroAndroid behind Vibro and ties Vibro's switch to the setting, and Dispose undoes both. In
 * between, Vibro::Event leads to VibroAndroid::Play, which looks the type up in two tables.
 */
#include "client/phone/VibroManager.h"

#include <map>

#include "core/values/RandomChoice.h"
#include "platform/device/Phone.h"

namespace zarn {
namespace {

using enum VibroEventType;
/// Pauses and vibrations in turn, in milliseconds.
using Pattern = std::vector<std::int64_t>;

const std::map<VibroEventType, std::int64_t> kImpacts{
    {ImpactLight, 15}, {ImpactMedium, 30}, {ImpactHeavy, 50}};

// Where a type has several patterns, one is picked at random. {35, 5, 10, 5, ...} waits 35 ms,
// vibrates 5, waits 10 and vibrates 5.
const std::map<VibroEventType, std::vector<Pattern>> kPatterns{
    {NotifySuccess, {{35, 5, 10, 5, 5, 10, 5, 40}}},
    {NotifyWarning, {{35, 5, 15, 5, 8, 20, 6, 5, 5, 8, 45}}},
    {NotifyError, {{40, 10, 5, 40, 10, 5, 40, 10, 5, 40, 10, 5, 55}}},
    {BoomLight,
     {{10, 10, 15, 50, 60, 10, 15, 10, 70, 30, 90, 30, 20, 40, 10, 5, 50},
      {10, 10, 15, 10, 60, 50, 15, 10, 40, 60, 90, 30, 20, 50, 50, 5, 30},
      {10, 30, 15, 30, 40, 10, 55, 10, 60, 30, 45, 70, 20, 40, 30, 5, 35}}},
    {BoomMedium,
     {{10, 10, 15, 20, 50, 10, 15, 10, 70, 30, 70, 30, 20, 10, 10, 25},
      {10, 10, 25, 20, 50, 10, 15, 10, 90, 50, 70, 30, 30, 10, 15, 50},
      {25, 10, 15, 20, 50, 15, 15, 70, 40, 30, 70, 30, 20, 20, 15, 5}}},
    {BoomHeavy,
     {{10, 10, 15, 50, 60, 10, 15, 10, 70, 30, 90, 30, 20, 40, 10, 5, 50},
      {10, 10, 65, 50, 60, 10, 15, 10, 70, 80, 90, 30, 20, 40, 10, 45, 10},
      {10, 10, 55, 50, 60, 10, 45, 10, 75, 30, 90, 30, 50, 40, 20, 25, 70}}}};

class VibroAndroid final : public IVibro {
 public:
    void Play(VibroEventType type) override {
        IVibrator& vibrator = Phone::Current().Vibrator();
        // No type is in both tables, so one event starts at most one vibration.
        if (kImpacts.contains(type)) vibrator.Vibrate(kImpacts.at(type));
        if (kPatterns.contains(type)) vibrator.Vibrate(EngineUtils::RandomObject(kPatterns.at(type)));
    }
};

}  // namespace

void VibroManager::Initialize() {
    if (Phone::Current().Vibrator().IsPresent()) Vibro::Instance = std::make_shared<VibroAndroid>();
    // The setting is followed even on a phone without a vibrator; events then stop at the null
    // Instance.
    m_setting = m_settings->Vibro.Subscribe([](bool isOn) { Vibro::IsEnabled = isOn; });
}

void VibroManager::Dispose() {
    // The subscription goes first, so that a later change of the setting cannot switch Vibro on
    // again.
    m_setting.Dispose();
    Vibro::Instance = nullptr;
    Vibro::IsEnabled = false;
}

}  // namespace zarn
