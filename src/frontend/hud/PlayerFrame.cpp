// The hero's own frame: life, mana, what he is worth, and what he is under.
#include <cmath>
#include <optional>

#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Ui/Effects.h"
#include "frontend/assets/Icons.h"
#include "frontend/hud/BuffIcon.h"
#include "frontend/hud/HudState.h"
#include "frontend/kit/PlayerWatch.h"
#include "frontend/kit/Screen.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/session/Events.h"
#include "frontend/windows/OpenUI.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Family.h"

namespace {

using ClientLib::FieldObject, engine::Bar, IES::IESProperty;

// A bar over another one. A loss shows at once, and is still seen below for a while; a gain fills up.
struct Gauge {
  static constexpr float kSeconds = 2;
  float From = 0, To = 0, Done = 0;

  void Set(const Use<Bar>& bar, float share) {
    From = bar ? bar->Fill : 0;
    To = share;
    Done = 0;
  }
  void Step(const Use<Bar>& bar, const Use<Bar>& below) {
    Done = std::min(Done + engine::Time::deltaTime() / kSeconds, 1.f);
    const float moving = From + (To - From) * Done;
    if (bar) bar->Fill = From > To ? To : moving;
    if (below) below->Fill = From > To ? moving : To;
  }
};

struct UIElement_PlayerHud final : UIElement {
  Use<Label> label_name, label_overAllPoint, playerHpLabel, playerMpLabel;
  Use<engine::Texture> texture_jobIcon;
  Use<Bar> Slider_playerHp, Slider_playerHpDelay, Slider_playerMp, Slider_playerMpDelay;
  Use<Grid> buffGrid;
  FIELDS(label_name, label_overAllPoint, playerHpLabel, playerMpLabel, texture_jobIcon, Slider_playerHp, Slider_playerHpDelay,
         Slider_playerMp, Slider_playerMpDelay, buffGrid)

  static void OnClick_BuffIcon() { OpenUI::OpenContentByUIName("BuffInfo"); }
  static void OnClick_FamilyInfo() { OpenUI::OpenUIAtContentView("MyFamilyInfo", ""); }
  ACTIONS(OnClick_BuffIcon, OnClick_FamilyInfo)

 private:
  // It follows the hero also while nobody sees it: level-ups are told all the same.
  void Awake() override {
    buffs_.Clicked = [](UIElement_HudBuffIcon&) { OnClick_BuffIcon(); };
    player_ = client().OnChangePlayer([this](const Ref<FieldObject>& player) {
      buffs_.Follow(player);
      if (!player) return;
      SetLabelText(label_name, player->Name);
      ShowWorth(player->GetIntOrDefault("OverAllPoint"));
    });
    watch_.emplace([this](Sym property, const IESProperty& from, const IESProperty& to) { Changed(property.Text(), from, to); });
  }
  void OnShown() override {
    if (const auto job = client().Character->Job()) DrawJob(*job);
    Listen(PlayerJobChangedEventHandler, [this](const PKS_ZC_JOB_CHANGE& packet) {
      for (const auto& job : client().Character->Jobs())
        if (job->Handle == packet.handle) DrawJob(*job);
    });
    Listen(PlayerJobAcquiredEventHandler, [this](const PKS_ZC_JOB_ACQUIRE& packet) {
      for (const auto& job : client().Character->Jobs())
        if (job->ClassId() == packet.jobClassId) DrawJob(*job);
    });
    Listen(FamilyLevelUpEventHandler, [this](const PKS_ZC_FAMILY_LEVEL_UP& packet) { RefreshFamilyBuffs(packet.Level); });
  }
  void Update() override {
    life_.Step(Slider_playerHp, Slider_playerHpDelay);
    mana_.Step(Slider_playerMp, Slider_playerMpDelay);
  }

  void Changed(const Str& property, const IESProperty& from, const IESProperty& to) {
    const FieldObject& player = *client().Player;
    if (property == "OverAllPoint") ShowWorth(static_cast<int32_t>(to.Get()));
    if (property == "HP" || property == "MaxHP") {
      life_.Set(Slider_playerHp, Share(player.HP(), player.MaxHP()));
      SetLabelText(playerHpLabel, Format("{0}/{1}", static_cast<int64_t>(player.HP()), static_cast<int64_t>(player.MaxHP())));
    } else if (property == "MP" || property == "MaxMP") {
      mana_.Set(Slider_playerMp, Share(player.MP(), player.MaxMP()));
      SetLabelText(playerMpLabel, Format("{0}/{1}", player.MP(), player.MaxMP()));
    } else if (IESProperty::IsEmpty(from)) {
      return;  // of a player who has just come
    } else if (property == "Level" && from.Get() < to.Get()) {
      const Str step = Format("CHA_LV_{0}", to.Get());
      if (to.Get() <= 50) FunnelLog(step);
      if (to.Get() <= 50 && std::fmod(to.Get(), 10) == 0) DrubekEventTracking(step);
      hudState().NoticeList.push_back({.noticeType = NoticeInfo::NoticeType::Levelup, .textMsg = to.GetString()});
    } else if (property == "OverAllPoint") {
      const auto before = static_cast<int32_t>(from.Get()), now = static_cast<int32_t>(to.Get());
      if (before == now) return;
      hudState().NoticeList.push_back(
          {.noticeType = NoticeInfo::NoticeType::Status, .textMsg = Format("{0}_{1}_{2}", property, before, now)});
    }
  }
  void ShowWorth(int32_t points) { SetLabelText(label_overAllPoint, Grouped(points)); }

  void DrawJob(const ClientLib::JobInstance& job) { SetItemIcon(*job.BaseClass, texture_jobIcon); }

  // The buffs that the family's level gives.
  void RefreshFamilyBuffs(int32_t level) {
    const auto effects = IES::IESTableManager::GetClass("FamilyLevelEffect", level);
    if (!client().Player || !effects) return;
    const Seq<Str> names = GetStringArray(*effects, "BuffName");
    for (const auto& buff : client().Player->BuffList)
      if (const auto icon = buffs_.Find(buff->Handle); icon && names.Contains(buff->ClassName())) icon->RefreshDescription(*buff, level);
  }

  Gauge life_, mana_;
  BuffIcons buffs_{buffGrid};
  Subscription player_;
  std::optional<PlayerWatch> watch_;
};
LAYOUT_CLASS(UIElement_PlayerHud);

}  // namespace
