// Shortcuts to the menu and to what players need most. What one of them has opened closes when another one is pressed.
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Session/Client.h"
#include "client/Web/ContentsRequests.h"
#include "client/World/FieldObject.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/hud/Menu.h"
#include "frontend/items/ItemState.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/publisher/WebView.h"
#include "frontend/rules/World.h"
#include "frontend/session/Events.h"
#include "frontend/widgets/DotComponent.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/GameCommon/Idspace.h"
#include "services/WebGameService/AllRecords.h"

namespace {

constexpr char kNews[] = "Login_Notice";

struct UIElement_Menu final : UIElement, Hears<UIEvent_TutorialTip> {
  Use<engine::Table> table;
  Use<engine::Grid> Offers;
  Use<Button> btnPlayContent;
  Use<Sprite> sprite_playcontent;
  Use<GameObject> obj_lockSkill, obj_itemLog, btn_package, btn_barrackCondition, Btn_Mail;
  Use<Label> label_itemLogCount;
  FIELDS(table, Offers, btnPlayContent, sprite_playcontent, obj_lockSkill, obj_itemLog, btn_package, btn_barrackCondition, Btn_Mail,
         label_itemLogCount)

  void OnClick_OpenMenu() {
    CloseOpenedQuickContent();
    UIGlobal::OpenWindow("UIWindow_Menu");
  }
  void OnClick_OpenInventoryByMainUI() { OpenInventory(false); }
  void OnClick_OpenJobInventoryByMainUI() {
    if (IsJobLocked()) return Warn(GetLockText(JobUnlock()));
    OpenQuickContent("SkillAbility", [] { OpenUI::OpenContentByUIName("Job"); });
  }
  void OnClick_OpenShopByMainUI() {
    OpenQuickContent("Shop", [] { OpenUI::OpenUIAtContentView("Shop", "", false); });
  }
  void OnClick_OpenBarrackInGame() {
    OpenQuickContent("BarrackProgressionInfoView", [] { Open("BarrackProgressionInfoView", {.HidesPrevious = false}); });
  }
  void OnClick_OpenPackagePopup() {
    OpenQuickContent("PackagePopup", [] { Open("PackagePopup"); });
  }
  void OnClick_OpenDailyQuest() {
    OpenQuickContent("DailyQuest", [] { OpenUI::OpenContentByUIName("DailyQuest"); });
  }
  void OnClick_OpenGameEvent() {
    OpenQuickContent("UIWindow_GameEvent", [] { OpenUI::OpenContentByUIName("GameEvent"); });
  }
  void OnClick_OpenItemLOg() {
    OpenQuickContent("ItemLog", [] { OpenUI::OpenContentByUIName("ItemLog"); });
  }
  void OnClick_OpenAlarm() {
    OpenQuickContent("RecommendedContentPopup", [] { OpenUI::OpenUIAtContentView("RecommendedContentPopup", "", false); });
  }
  void OnClick_OpenWebNotice() { WebViewPopup(kNews); }
  ACTIONS(OnClick_OpenMenu, OnClick_OpenInventoryByMainUI, OnClick_OpenJobInventoryByMainUI, OnClick_OpenShopByMainUI,
          OnClick_OpenBarrackInGame, OnClick_OpenPackagePopup, OnClick_OpenDailyQuest, OnClick_OpenGameEvent, OnClick_OpenItemLOg,
          OnClick_OpenAlarm, OnClick_OpenWebNotice)

  void On(const UIEvent_TutorialTip& event) override {
    using enum TutorialTipEventType;
    if (event.EventType == ClickMenu) OnClick_OpenMenu();
    if (event.EventType == ClickInventoryQuickBtn) OpenInventory(true);
    if (event.EventType == ClickJobQuickBtn) OnClick_OpenJobInventoryByMainUI();
  }

  // The buttons that come and go.
  void DrawButtons() {
    const auto& family = client().FamilyData;
    const auto hero = client().Player ? family->Chars->GetOrDefault(client().Player->Name) : nullptr;
    SetActive(btn_package, hero && family->ApplyBattlePass(hero->Guid));
    SetActive(btn_barrackCondition, family->GetBool("Unlock_BarrackCondition"));
    SetActive(obj_lockSkill, IsJobLocked());
    SetActive(Btn_Mail, HasWebView(kNews));
    if (table) table->Reposition();
  }

 private:
  static Str JobUnlock() {
    const auto row = FindRow("ContentManager", "Job");
    return row ? row->GetStringOrDefault("UnlockProperty") : Str("");
  }
  static bool IsJobLocked() {
    const Str unlock = JobUnlock();
    return !unlock.empty() && client().FamilyData->GetOrDefault(unlock, 0) == 0;
  }

  void OnShown() override {
    DrawButtons();
    DrawItemLog();
    client().FamilyData->FurnitureInven->RefreshReddotInvoke();
    Listen(OnPackageStateChanged, [this](const BattlePassChangedEventArgs& change) {
      if (change.Reload) {
        WebReqLoadBattlePass(client()).Then([](const auto&) { OnPackageStateChanged({}); }).Catch([] {});
      } else {
        DrawButtons();
      }
    });
    Listen(client().FamilyData->OnSetFamilyProperty, [this](GameCommon::EPropId property) {
      DrawButtons();
      if (property == GameCommon::EPropId::Unlock_Event && client().FamilyData->GetBool("Unlock_Event"))
        WebReqDailyEventsList(client()).Then([](const auto&) { RedDotTreeInvalidateEventHandler(); }).Catch([] {});
    });
    Listen(ItemLogChangedEventHandler, [this](const NewItemLogChangedEventArgs&) { DrawItemLog(); });
  }
  void Update() override {
    const bool canPlay = !ZoneBuilder::IsInstanceZone();
    if (btnPlayContent) btnPlayContent->Enabled(canPlay);
    if (sprite_playcontent) sprite_playcontent->Tint = canPlay ? engine::Color{1, 0.96f, 0.9f, 1} : engine::Color{0.5f, 0.5f, 0.5f, 1};
  }
  void DrawItemLog() {
    const size_t count = itemState().NewItemLog.ItemList().size();
    SetLabelText(label_itemLogCount, Grouped(count));
    SetActive(obj_itemLog, count > 0);
    if (Offers) Offers->Reposition();
  }

  void OpenInventory(bool isFromMenu) {
    OpenQuickContent("Inventory", [=] { OpenUI::OpenItemInventoryUI("CharacterEquipInfo", -1, isFromMenu); });
  }
  // A screen, or a window of its own.
  template <class F>
  void OpenQuickContent(const char* name, F open) {
    CloseOpenedQuickContent();
    open();
    opened_ = name;
  }
  void CloseOpenedQuickContent() {
    const Str name = std::exchange(opened_, "");
    if (UIGlobal::IsWindow(name)) UIGlobal::CloseWindow(name);
    if (const auto screen = UIGlobal::FindElement(name)) screen->Close();
  }
  Str opened_ = "";
};
LAYOUT_CLASS(UIElement_Menu);
LAYOUT_CLASS(DotComponent);  // on its buttons

Ptr<UIElement_Menu> Bar() {
  const auto window = UIGlobal::FindWindow("UIWindow_MainUI");
  const auto bars = window ? window->Object().GetComponentsBelow<UIElement_Menu>() : std::vector<UIElement_Menu*>();
  return bars.empty() ? nullptr : bars[0];
}

}  // namespace

bool Hud::SetShortcutDot(const Str& content, bool isOn, bool isRed) {
  const auto bar = Bar();
  const auto button = bar ? bar->Object().Find(Format("Btn_{0}", content)) : nullptr;
  const auto dot = button ? button->GetComponent<DotComponent>() : nullptr;
  if (!dot) return false;
  isRed ? dot->ActiveRedDot(isOn) : dot->ActiveNewDot(isOn);
  return true;
}

void LeftTopQuickButtonUnlockEvent(const Str& unlock) {
  if (unlock != "Unlock_BarrackCondition") return;
  OpenUI::Tutorial("BarrackCondition");
  if (const auto bar = Bar()) bar->DrawButtons();
}
