#include "frontend/shop/RewardPopup.h"

#include <algorithm>
#include <deque>

#include "base/OrderedMap.h"
#include "base/Text.h"
#include "engine/Tween.h"
#include "engine/Ui/Effects.h"
#include "engine/Ui/Text.h"
#include "engine/Ui/Touch.h"
#include "frontend/hud/FieldPlaces.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Wait.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/system/ShownPopups.h"
#include "frontend/windows/UIGlobal.h"

namespace {

struct UIElement_RewardItem final : View {
  Use<engine::Tween> tweenAlpha, tweenScale;
  Use<Label> label_complete, label_names;
  Use<engine::ScrollView> ScrollView;
  Rows<UISlot_ItemView> Grid;
  Use<engine::UiParticles> Effect;
  FIELDS(tweenAlpha, tweenScale, label_complete, label_names, ScrollView, Grid, Effect)

  static constexpr size_t kPerRow = 8;

  void Init(const Rewards& rewards, const Str& text) {
    SetLabelText(label_complete, text);
    Rewards shown;
    for (const RewardInfo& reward : rewards)
      if (reward.Type != RewardType::TP && reward.Type != RewardType::Exp) shown.push_back(reward);
    const auto icons = IconsOf(shown);
    Grid.Fill(icons);
    ScrollView->Object().LocalPosition.y = icons.size() > kPerRow ? 12 : -30;  // one row stands in the middle, two end above the names
    SetLabelText(label_names, NamesOf(icons));
    ScrollView->ToStart();
    Effect->Play();
    SOUND::PlayPelbrinSound("eff_ui_rewardpopup");
    for (const auto* tween : {&tweenAlpha, &tweenScale}) {
      if (!*tween) continue;
      (*tween)->Play();
      (*tween)->Reset();
    }
  }

 private:
  // As many as two lines have room for, and how many more there are.
  Str NamesOf(const Seq<Ref<ViewModel::IconViewModel>>& icons) const {
    Str shown = "";
    std::vector<Str> names;
    for (const auto& icon : icons) {
      names.push_back(icon->ItemName());
      const size_t more = icons.size() - names.size();
      const Str all = Format("{0}{1}", Join(", ", names), more > 0 ? Str(Format(" +{0}", more)) : Str(""));
      const bool fits = !label_names || engine::BreakLines(all, {label_names->FontSize, label_names->LineWidth()}).size() <= 2;
      if (fits || names.size() == 1) shown = all;
    }
    return shown;
  }
};

struct UIElement_RewardPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "RewardPopup", .Depth = 2301};
  static constexpr float kSeconds = 5, kSecondsEach = 0.5f;  // for a batch, and for each thing in it beyond a few
  static constexpr float kSecondsToRead = 10;                // for recipes, which are more to read and come by themselves
  static constexpr size_t kFew = 3, kMany = 13;
  Use<UIElement_RewardItem> rewardItem;
  Use<engine::Tween> Buttons;
  Use<GameObject> Btn_Skip, Btn_Next;
  Use<Label> label_next;
  FIELDS(rewardItem, Buttons, Btn_Skip, Btn_Next, label_next)

  // What has the same heading is told together.
  void Add(const Rewards& rewards, const Str& text) {
    if (seconds_ <= 0 && Buttons) Buttons->Play(), Buttons->Reset();
    if (!IsActive()) isOfField_ = !UIGlobal::IsSomethingOpen();
    Show();
    if (waiting_.empty() && seconds_ > 0 && shown_.Text == text) waiting_.push_back(shown_), seconds_ = 0;
    if (waiting_.empty() || waiting_.back().Text != text) waiting_.push_back({{}, text});
    waiting_.back().Add(rewards);
    if (seconds_ <= 0) OnClick_Next();
    DrawButtons();
  }
  bool HasToldOf(const Str& item) const { return told_.contains(item); }

  void OnClick_Next() {
    if (waiting_.empty()) return Close();
    shown_ = waiting_.front();
    waiting_.pop_front();
    seconds_ =
        (IsToRead() ? kSecondsToRead : kSeconds) + kSecondsEach * static_cast<float>(std::clamp(shown_.What.size(), kFew, kMany) - kFew);
    for (const RewardInfo& reward : shown_.What)
      if (reward.Row) told_.Add(reward.Row->ClassName());
    if (UIGlobal::IsOpen("UIWindow_Event")) CloseGains();  // they are among these
    rewardItem->Init(shown_.What, shown_.Text);
    DrawButtons();
  }
  void OnClick_Skip() { Close(); }
  void OnReturn() override { OnClick_Next(); }
  // Recipes come by themselves: who touches something beside them means that.
  void OnClick_Shade() {
    const engine::Vector2 place = engine::Touches::Current() ? engine::Touches::Current()->Place : engine::Vector2();
    const bool isAsked = !IsToRead();
    OnClick_Next();
    if (isAsked || IsActive()) return;
    if (const auto meant = engine::Touches::Under(place)) engine::Touches::Click(*meant);
  }
  ACTIONS(OnClick_Next, OnClick_Skip, OnClick_Shade)

 private:
  bool IsToRead() const {
    return std::ranges::any_of(shown_.What, [](const auto& each) { return each.Type == RewardType::Craft; });
  }
  void DrawButtons() {
    const bool hasMore = !waiting_.empty();
    SetActive(Btn_Skip, hasMore);
    if (Btn_Next) Btn_Next->LocalPosition.x = hasMore ? 108 : 0;
    SetLabelText(label_next, Text(hasMore ? TextId(2287) : TextId(311)));
  }
  void Update() override {
    // Who was about to open a window as they came, or is attacked, reads of recipes later.
    if (isOfField_ && IsToRead() && (UIGlobal::IsSomethingOpen() || client().IsBattle)) return PutOff();
    if (Top().get() != this) return;  // nobody can read it
    seconds_ -= engine::Time::deltaTime();
    if (seconds_ < 0) OnClick_Next();
  }
  void PutOff() {
    std::deque<Batch> untold = std::exchange(waiting_, {});
    untold.push_front(shown_);
    Close();
    WhenCalm(
        IsTimeToRead,
        [untold] {
          for (const Batch& each : untold) ShowRewards(each.What, each.Text);
        },
        1);
  }
  void OnHidden() override {
    waiting_.clear();
    told_.clear();
    seconds_ = 0;
  }

  struct Batch {
    Rewards What;
    Str Text;
    void Add(const Rewards& rewards) {
      for (const RewardInfo& reward : rewards) {
        const auto same = std::ranges::find_if(What, [&](const auto& each) { return each.Type == reward.Type && each.Row == reward.Row; });
        same == What.end() ? What.push_back(reward) : void(same->Count += reward.Count);
      }
    }
  };
  std::deque<Batch> waiting_;
  Batch shown_;
  OrderedSet<Str> told_;
  float seconds_ = 0;
  bool isOfField_ = false;
};

}  // namespace

bool HasToldOfReward(const Str& item) { return Popup<UIElement_RewardPopup>().HasToldOf(item); }
bool IsRewardPopupOpen() { return Popup<UIElement_RewardPopup>().IsActive(); }
void ShownPopups::Show(const Rewards& rewards, const Str& text) { Popup<UIElement_RewardPopup>().Add(rewards, text); }
