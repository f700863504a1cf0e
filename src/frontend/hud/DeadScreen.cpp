/*
 * Shows the hero's death and the ways back to life, in the field or in a dungeon. A dungeon death
 * comes through OpenInDungeon with its seconds and callbacks; without one, the screen offers the
 * field's choices and sends the chosen one to the zone. While it runs, it counts a wait down by
 * the zone's clock and follows the number of crystals, and a dungeon ends by itself when its time
 * is up. Closing for good forgets the dungeon death and, if the hero lives again, puts his figure
 * back to idle.
 */
#include "frontend/hud/DeadScreen.h"

#include <cmath>

#include "client/Account/ItemInventory.h"
#include "client/Control/Targeting.h"
#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "engine/Tween.h"
#include "foundation/Logger/Log.h"
#include "frontend/assets/Icons.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/hud/Recommendations.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/World.h"
#include "frontend/tutorials/Tutorials.h"
#include "frontend/windows/UIGlobal.h"
#include "wire/Packet/Message/Character.h"

namespace {

constexpr char kCrystal[] = "Soul_Crystal";

struct DungeonDeath {
  float Seconds = 0;
  Func<void()> End, Resurrect;
};

struct Slot_DeadRecommendContent final : Slot {
  Use<engine::Texture> textureIcon;
  Use<Label> labelTitle, labelDescription;
  FIELDS(textureIcon, labelTitle, labelDescription)

  void UpdateSlot(const RecommendContents::Recommendation& what) {
    if (what.Group == "Dungeon") {
      // Without a boss picture for the dungeon, a fixed one is used.
      const Str boss = GetDungeonBossTexturePath(what.PropValue);
      RequestTexture2(boss.empty() ? Str("ui/icon/mon/craft_dungeon") : boss, textureIcon);
    } else {
      RequestTexture(what.AssetBundleName, what.AssetName, textureIcon);
    }
    SetLabelText(labelTitle, what.TitleText);
    SetLabelText(labelDescription, what.DescriptionText);
  }
};

struct UIElement_Dead final : UIElement, Hears<DungeonDeath> {
  Use<engine::Tween> tweenAlpha;
  Use<GameObject> Obj_Normal, Obj_BtnTown, Obj_Dungeon, Obj_FreeBtnMask, Obj_RecommendTitle, Obj_BtnResurInDungeon;
  Use<Label> label_FreeResurrection, Label_SoulCrystalStackCount, Label_TipMsg, Label_DungeonEndTime, Label_DungeonSoulCrystalStackCount;
  Use<Sprite> Btn_ChargedResurrection, Btn_DungeonResurrection;
  Use<engine::Table> Table_NormalBtn, Table_Btn;
  Rows<Slot_DeadRecommendContent> Grid_RecommendSlot;
  FIELDS(tweenAlpha, Obj_Normal, Obj_BtnTown, Obj_Dungeon, Obj_FreeBtnMask, Obj_RecommendTitle, Obj_BtnResurInDungeon,
         label_FreeResurrection, Label_SoulCrystalStackCount, Label_TipMsg, Label_DungeonEndTime, Label_DungeonSoulCrystalStackCount,
         Btn_ChargedResurrection, Btn_DungeonResurrection, Table_NormalBtn, Table_Btn, Grid_RecommendSlot)

  UIElement_Dead() { OpenBannerKey = "9"; }

  void On(const DungeonDeath& death) override {
    isDungeon_ = true;
    dungeon_ = death;
    // Kept as a point in time, not as a remainder, so the count stays right even if the screen
    // isn't updated for a while.
    dungeonEnd_ = client().Clock->Now() + death.Seconds;
  }

  // In the field.

  void OnClick_ChargedResurrection() { CrystalCount() > 0 ? Choose("1") : ShopPopup(kCrystal); }
  void OnClick_ResurrectionAtTown() { Choose("2"); }
  void OnClick_FreeResurrection() { Choose("3"); }
  // Only a failed crystal resurrection, "1", leads to the shop; for the other ways the failure is
  // just logged.
  void OnFailed(float restCooldown) {
    Logger::Log::Debug("Zelkor", "Resurrection \"{0}\" failed: {1}", lastClick_, restCooldown);
    if (lastClick_ == "1") ShopPopup(kCrystal);
  }

  // In a dungeon.

  void OnClick_EndDungeon() {
    Ask(Text(1240), Text(1172), [this] { EndDungeon(); });
  }
  void OnClick_DungeonResurrection() {
    // Without a Resurrect callback there is no rising here, so the tap ends the dungeon.
    if (!dungeon_.Resurrect) return EndDungeon();
    if (CrystalCount() == 0) return ShopPopup(kCrystal);
    // A copy, so that the function outlives dungeon_ being cleared by OnHidden while it runs.
    const auto resurrect = dungeon_.Resurrect;
    resurrect();
    UIGlobal::CloseFocusWindow();
  }
  ACTIONS(OnClick_ChargedResurrection, OnClick_ResurrectionAtTown, OnClick_FreeResurrection, OnClick_EndDungeon,
          OnClick_DungeonResurrection)

 private:
  void OnShown() override {
    CloseTutorialPopup();
    if (tweenAlpha) tweenAlpha->Reset(), tweenAlpha->Play();
    // A dungeon death counts only inside a dungeon: the flag drops if the hero is no longer in
    // one.
    isDungeon_ &= client().IsDungeon();
    SetActive(Obj_Normal, !isDungeon_);
    SetActive(Obj_BtnTown, !client().IsDungeon());  // no way leads out of the battleground
    SetActive(Obj_Dungeon, isDungeon_);
    // -1 is neither a crystal count nor a value that Update stores for the time, so the call below
    // writes the labels anew.
    shownCrystals_ = shownLeft_ = -1;
    // The zone's wait is told once, and runs on while other windows cover this one.
    if (const auto& death = client().PendingDeadDialog; !isDungeon_ && death && death->respawnWaitTime > 0)
      free_ = client().Clock->Now() + death->respawnWaitTime;

    const bool mayRise = isDungeon_ && dungeon_.Resurrect;
    std::vector<RecommendContents::Recommendation> advice;
    // Advice is given where the dungeon's resurrect button is not: in the field, and in a dungeon
    // that offers no rising.
    if (!mayRise) advice = RecommendContents::Recommend();
    Grid_RecommendSlot.Fill(advice, &Slot_DeadRecommendContent::UpdateSlot);
    SetActive(Obj_RecommendTitle, !advice.empty());
    SetLabelText(Label_TipMsg, isDungeon_ ? Text(mayRise ? 1993 : 1994) : advice.empty() ? Text(2130) : Str(""));
    SetActive(Obj_BtnResurInDungeon, mayRise);
    for (const auto* table : {&Table_NormalBtn, &Table_Btn})
      if (*table) (*table)->Reposition();
    Update();
  }

  void Update() override {
    ShowCrystals();
    const double left = (isDungeon_ ? dungeonEnd_ : free_) - client().Clock->Now();
    if (isDungeon_ && left <= 0) return EndDungeon();
    SetActive(Obj_FreeBtnMask, left > 0);
    // -2 stands for a wait that is over. It differs from the -1 of a fresh screen, so the label is
    // still written once in that case. With 12.3 s left it shows 12, and with 0.4 s it shows 0
    // until the wait is over.
    const auto seconds = left > 0 ? static_cast<int32_t>(std::nearbyint(left)) : -2;
    if (std::exchange(shownLeft_, seconds) == seconds) return;
    const Str what = Text(isDungeon_ ? 1172 : 911);
    SetLabelText(isDungeon_ ? Label_DungeonEndTime : label_FreeResurrection, left > 0 ? Str(Format("{0} : {1}", what, seconds)) : what);
  }

  static int32_t CrystalCount() {
    const auto crystal = client().ItemInventory->FindByClassName(kCrystal);
    return crystal ? crystal->StackCount() : 0;
  }
  void ShowCrystals() {
    const int32_t count = CrystalCount();
    if (std::exchange(shownCrystals_, count) == count) return;
    const Str text = Format("{0}/1", AppendColor(Format("{0}", count), count > 0 ? LabelColorType::SkyBlue : LabelColorType::LightRed));
    SetLabelText(Label_SoulCrystalStackCount, text);
    SetLabelText(Label_DungeonSoulCrystalStackCount, text);
    // Without one it only leads to the shop.
    for (const auto* button : {&Btn_ChargedResurrection, &Btn_DungeonResurrection})
      if (*button) (*button)->Name = count > 0 ? "btn_Mint" : "btn_Plain";
  }

  // The way is "1" for a crystal, "2" for the town and "3" for free. It is remembered because
  // OnFailed isn't told which one failed.
  void Choose(const char* way) {
    lastClick_ = way;
    ReqZoneResurrectChoice(client(), way, true);
  }
  void EndDungeon() {
    // Taken out before the window closes, as OnHidden clears dungeon_. It also makes the callback
    // run once, even if Update comes here again with the time already up.
    const auto end = std::exchange(dungeon_.End, {});
    UIGlobal::CloseFocusWindow();
    if (end) end();
  }

  void OnHidden() override {
    if (ParentWindow() && ParentWindow()->IsWanted()) return;  // it only waits out of sight
    isDungeon_ = false;
    dungeon_ = {};
    const auto& player = client().Player;
    // Only a hero who lives again is put in order; if he is still dead or has no agent, his
    // targets and figure are left alone.
    const auto agent = player && player->IsAlive() ? FieldObjectGenerator::GetAgent(player->Handle) : nullptr;
    if (!agent) return;
    client().Targets->Clear();
    agent->SetShadowEnable(true);
    if (agent->actor) agent->actor->SetAnimationTrigger(Sym("Idle"));
  }

  bool isDungeon_ = false;
  DungeonDeath dungeon_;
  double free_ = 0, dungeonEnd_ = 0;  // by the zone's clock: when one can rise for free, and when the dungeon is over
  Str lastClick_;
  int32_t shownCrystals_ = -1, shownLeft_ = -1;
};
SCREEN(UIElement_Dead, "OnDead", "UIWindow_Dead");
HOST_WINDOW(UIWindow_Dead, Normal);

}  // namespace

namespace DeadScreen {

void OpenInDungeon(float seconds, Func<void()> end, Func<void()> resurrect) {
  if (!UIGlobal::IsOpen("UIWindow_Dead")) UIGlobal::OpenFocusWindow("UIWindow_Dead", "OnDead");  // with what it asks over it
  Open("OnDead", DungeonDeath{seconds, end, resurrect});
}
void OnFailed(float restCooldown) {
  // Without the screen there is nobody to tell. The cast holds because "OnDead" is registered for
  // UIElement_Dead.
  if (const auto screen = UIGlobal::FindElement("OnDead")) static_cast<UIElement_Dead&>(*screen).OnFailed(restCooldown);
}

}  // namespace DeadScreen
