// The bar that tells the time, how the battery stands, what the network is, and how much memory the game takes.
#include "base/DateTime.h"
#include "base/Format.h"
#include "engine/Ui/Layout.h"
#include "frontend/kit/Screen.h"
#include "frontend/shell/Display.h"
#include "frontend/system/BatteryLook.h"

namespace {

struct UIElement_DeviceInfo final : engine::Component {
  static constexpr float kGaugeWidth = 18;
  Use<GameObject> Battery;
  Use<Sprite> sprite_gauge, sprite_charge, sprite_lowbattery;
  Use<Label> label_time, label_memory;
  FIELDS(Battery, sprite_gauge, sprite_charge, sprite_lowbattery, label_time, label_memory)

 private:
  void Start() override { Look(); }
  void Update() override {
    sinceLook_ += engine::Time::unscaledDeltaTime();
    if (sinceLook_ <= 1) return;
    sinceLook_ = 0;
    Look();
  }
  void Look() {
    using enum engine::Device::NetworkKind;
    const auto network = engine::Device::Network();
    const DateTime now = DateTime::Now();
    SetLabelText(label_time, Format("{0:tt hh}:{0:mm} {1}", now, network == None ? "Not Reachable" : network == Mobile ? "LTE" : "WIFI"));

    if (const BatteryLook battery; battery.IsKnown && sprite_gauge) {
      SetActive(Battery, true);
      SetActive(sprite_charge, battery.IsCharging);
      SetActive(sprite_lowbattery, battery.IsLow);
      sprite_gauge->Size({std::floor(battery.Level * kGaugeWidth), sprite_gauge->Size().y});
    }
    SetLabelText(label_memory,
                 GameManager::showMemory ? Format("{0} ({1})", GameManager::MemoryCurrentMB(), GameManager::MemoryTotalMB()) : Str(""));
  }

  float sinceLook_ = 0;
};
LAYOUT_CLASS(UIElement_DeviceInfo);

// For layouts that show time, battery and network by pictures of their own.
struct UIElement_ClientInfo final : UIElement {
  Use<Label> timeLabel, batteryLabel, networkLabel;
  Use<Sprite> batterySprite;
  engine::Uses<Sprite, 3> networkSprite;
  FIELDS(timeLabel, batteryLabel, networkLabel, batterySprite, networkSprite)
};
SCREEN(UIElement_ClientInfo, "ClientInfo");

}  // namespace
