// Tells what the player has now, one thing after the other. It goes 5 seconds after the last one came.
#include <deque>

#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Tween.h"
#include "engine/Ui/Effects.h"
#include "foundation/Logger/Log.h"
#include "frontend/assets/PictureArrival.h"
#include "frontend/house/Barrack.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Wait.h"
#include "frontend/rules/Grades.h"
#include "frontend/shop/RewardPopup.h"
#include "frontend/shop/ShopState.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/system/ShownPopups.h"
#include "frontend/widgets/ActorView.h"
#include "frontend/windows/UIGlobal.h"

namespace {

struct {
  int32_t Item, Count;
} lastInShop{};

struct ResultPopup : SystemPopup {
  static constexpr float kPatience = 2;
  Use<engine::Tween> tweenAlpha;
  Use<Label> label_itemName, label_itemDesc;
  Use<engine::Texture> texture_icon;
  Use<Sprite> Sprite_IconBack;
  Use<engine::UiParticles> Effect, Effect_Rare;
  Use<engine::FigureView> ModelView;
  FIELDS(tweenAlpha, label_itemName, label_itemDesc, texture_icon, Sprite_IconBack, Effect, Effect_Rare, ModelView)

  explicit ResultPopup(float seconds) : stay_(seconds) { TakesTouches = false; }  // one plays on beside it

  void Add(const Gain& gain) {
    waiting_.push_back(gain);
    seconds_ = stay_;
    if (Object().Active() || isAwaited_) return;
    Draw(gain);
    if (IsPartner(gain) || HasPicture(*texture_icon)) return Begin();
    // Until its picture is there, the popup would only be in the way.
    isAwaited_ = true;
    const auto begin = IfAlive([this] { Begin(); });
    WaitUntil([icon = engine::Live<engine::Texture>(&*texture_icon)] { return !icon || HasPicture(*icon); }, kPatience)
        .Then(begin)
        .Catch(begin);
  }
  void Drop() {
    waiting_.clear();
    Close();
  }
  void OnClick_Close() {
    if (waiting_.empty()) return Close();
    Next();
  }
  ACTIONS(OnClick_Close)

 private:
  static bool IsPartner(const Gain& gain) { return gain.Row->Idspace() == "Vidaru" || gain.Row->Idspace() == "Companion"; }
  void Draw(const Gain& gain) {
    if (IsPartner(gain)) return;
    const auto icon = IconOf(gain.Row);
    ShowIcon(*texture_icon, icon->IconName());
    Sprite_IconBack->Name = GradeFrame(icon->Grade());
  }
  void Begin() {
    isAwaited_ = false;
    if (waiting_.empty()) return;
    seconds_ = stay_;
    Show();
    Next();
  }
  void Next() {
    // The contents of a loot box are told after its film.
    if (shopState().isWatchingGachaMovie) return;
    const Gain gain = waiting_.front();
    waiting_.pop_front();
    SetLabelText(label_itemName, gain.Name);
    SetLabelText(label_itemDesc, gain.Text);
    const bool isPartner = IsPartner(gain);
    SetActive(ModelView, isPartner);
    SetActive(texture_icon, !isPartner);
    SetActive(Sprite_IconBack, !isPartner);
    if (isPartner) ShowActor(ModelView, *this, *gain.Row);
    Draw(gain);
    tweenAlpha->Reset();
    Effect->Clear();
    Effect_Rare->Clear();
    rare_ = TextIn("RareDropEffect", gain.Row->GetStringOrDefault("RareDropEffect"), "RewardEffectName");
    patience_ = isPartner ? 0 : kPatience;
    isComing_ = true;
    Appear();
  }
  // With its picture, which may have to be drawn first.
  void Appear() {
    if (patience_ > 0 && !HasPicture(*texture_icon)) return;
    isComing_ = false;
    tweenAlpha->Play();
    if (!rare_.empty()) Effect_Rare->Name(rare_);
    (rare_.empty() ? Effect : Effect_Rare)->Play();
    SOUND::PlayPelbrinSound("eff_ui_rewardpopup");
  }
  void Update() override {
    if (isComing_) {
      patience_ -= engine::Time::deltaTime();
      return Appear();
    }
    seconds_ -= engine::Time::deltaTime();
    if (seconds_ < 0) Close();
  }
  void OnHidden() override {
    waiting_.clear();
    lastInShop = {};
  }

  const float stay_;  // that it stays after the last one has come
  std::deque<Gain> waiting_;
  Str rare_ = "";  // the effect of what is rare
  float seconds_ = 0, patience_ = 0;
  bool isComing_ = false, isAwaited_ = false;
};
struct UIElement_ShopResultPopup final : ResultPopup {
  static constexpr Place kPlace{.Name = "ShopResultPopup", .Depth = 2311};
  UIElement_ShopResultPopup() : ResultPopup(5) {}
};
struct UIElement_NewJobPopup final : ResultPopup {
  static constexpr Place kPlace{.Name = "NewJobPopup"};
  UIElement_NewJobPopup() : ResultPopup(2.5f) {}
};

bool IsInSight(std::string_view window, std::string_view screen) {
  const auto found = UIGlobal::IsOpen(window) ? UIGlobal::FindWindow(window) : nullptr;
  if (!found) return false;
  for (const UIElement* element : found->ChildElements())
    if (element->Object().Name == screen) return element->Object().IsActiveInTree();
  return false;
}

// A purchase is told by its answer and by the change of the inventory.
bool WasTold(const IES::IESClass& item, int32_t count) {
  if (!UIGlobal::IsOpen("UIWindow_ContentView")) return UIGlobal::IsOpen("UIWindow_Event") && HasToldOfReward(item.ClassName());
  if (item.GetIntOrDefault("Grade") <= 2 || !IsInSight("UIWindow_ContentView", "Shop")) return false;
  const bool isSame = lastInShop.Item == item.ClassId() && lastInShop.Count == count;
  lastInShop = {};
  if (!isSame) lastInShop = {item.ClassId(), count};
  return isSame;
}

Str WithCount(const Str& name, int32_t count) { return count ? Str(Format("{0} x{1}", name, count)) : name; }
void Tell(Ptr<IES::IESClass> row, const Str& name, const Str& text) { Popups::Current().Show(Gain{row, name, text}); }

void TellOfFurniture(std::string_view table, const Str& name, int32_t count) {
  const auto row = IES::IESTableManager::GetClass(table, name);
  if (!row) return Logger::Log::Warn("ShopResultPopup", "Furniture IesClass Not Found! ::{0}", name);
  const Str bonus = row->GetBoolOrDefault("Premium") ? BarrackUIUtil::GetPremiumFunitureFirstLevelBuffInfo(*row) : Str("");
  Tell(row, WithCount(IES::GetName(*row), std::max(count, 1)), bonus.empty() ? Text(538) : bonus);
}

}  // namespace

void ShownPopups::Show(const Gain& gain) {
  gain.Row->Idspace() == "Job" ? Popup<UIElement_NewJobPopup>().Add(gain) : Popup<UIElement_ShopResultPopup>().Add(gain);
}
void CloseGains() { Popup<UIElement_ShopResultPopup>().Drop(); }

namespace kit {

void ItemPopup(Ptr<IES::IESClass> item, const Str& text, int32_t count) {
  if (!shopState().EnableItemPopup || WasTold(*item, count)) return;
  Tell(item, WithCount(IES::GetName(*item), count), text.empty() ? Text(538) : text);
}
void ItemPopup(const IES::RowList& items, const Str& text) {
  if (!shopState().EnableItemPopup) return;
  for (const auto& item : items) Tell(item, IES::GetName(*item), text.empty() ? Text(538) : text);
}
void FurnitureItemShopResultPopup(const Str& furniture, int32_t count) { TellOfFurniture("Furniture", furniture, count); }
void FurniturePackageResultPopup(const Str& package, int32_t count) { TellOfFurniture("Furniture_Shop", package, count); }
void CompanionPopup(const Seq<int32_t>& handles, const Str& text) {
  for (const int32_t handle : handles)
    for (const auto& companion : client().FamilyData->FamilyCompanions)
      if (companion->Handle == handle)
        Tell(companion->BaseClass, Format("{0} ({1})", companion->Name(), GetGradeName(companion->Grade())), text);
}
void VidaruPopup(const Dict<int32_t, int32_t>& counts, const Str& text) {
  for (const auto& [id, count] : counts)
    if (const auto row = FindRow("Vidaru", id)) Tell(row, Format("{0} ({1})", IES::GetName(*row), count), text);
}
void NewJobPopup(int32_t job) {
  if (const auto row = FindRow("Job", job)) Tell(row, IES::GetName(*row), Text(1860));
}

}  // namespace kit
