// Lines that go by themselves. Each kind has a place of its own, so they don't hide each other.
#include <algorithm>
#include <deque>

#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "engine/Tween.h"
#include "frontend/assets/Icons.h"
#include "frontend/dungeons/DungeonRun.h"
#include "frontend/hud/FieldPlaces.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Screen.h"
#include "frontend/quests/EpisodePopup.h"
#include "frontend/shop/RewardPopup.h"
#include "frontend/system/ShownPopups.h"
#include "frontend/windows/Fade.h"
#include "frontend/windows/UIGlobal.h"

namespace {

// Also while its picture fades.
bool IsOnTheWay() {
  const auto loading = UIGlobal::FindWindow("UIWindow_ZoneLoading");
  return loading && loading->Object().IsActiveInTree();
}

class TimedMessages : public SystemPopup {
 public:
  Use<GameObject> Frame{"_window"};
  Use<Label> Label_Message;
  FIELDS(Frame, Label_Message)

  virtual void Add(const Notice& notice) {
    if (!isInTurn_) waiting_.clear();
    waiting_.push_back(notice);
    Show();
    if (seconds_ <= 0 || !isInTurn_) Next();
    SetActive(Frame, IsItsTime() && IsInPlace());  // the next frame may be long, as at the end of a journey
  }

 protected:
  // While others wait, each is seen for `shortest` seconds only, if that is given.
  explicit TimedMessages(bool isInTurn, float shortest = 0) : isInTurn_(isInTurn), shortest_(shortest) {}

  virtual void Draw(const Notice& notice) { SetLabelText(Label_Message, notice.Text); }
  // A chapter's end, what people say, a film's words and what is told on the way to another land are read in peace; a film ends in the
  // dark.
  virtual bool IsItsTime() {
    return !IsEpisodePopupOpen() && !UIGlobal::IsOpen("UIWindow_Dialog") && !UIGlobal::IsOpen("UIWindow_Video") && !IsOnTheWay() &&
           !IsDark();
  }
  // Else it goes by unseen.
  virtual bool IsInPlace() const { return true; }
  // Once so many seconds are left.
  virtual void Goes(float) {}
  void OnHidden() override {
    waiting_.clear();
    seconds_ = 0;
  }

 private:
  void Next() {
    const Notice notice = waiting_.front();
    waiting_.pop_front();
    seconds_ = notice.Seconds;
    seen_ = 0;
    Draw(notice);
  }
  // Once all windows have opened that do so in this frame.
  void LateUpdate() override {
    const bool isItsTime = IsItsTime();
    SetActive(Frame, isItsTime && IsInPlace());
    if (!isItsTime) return;
    seconds_ -= engine::Time::deltaTime();
    seen_ += engine::Time::deltaTime();
    Goes(seconds_);
    if (seconds_ > 0 && (shortest_ == 0 || seen_ <= shortest_ || waiting_.empty())) return;
    if (waiting_.empty()) return Close();
    Next();
  }

  const bool isInTurn_;  // else a new one takes the old one's place
  const float shortest_;
  std::deque<Notice> waiting_;
  float seconds_ = 0, seen_ = 0;  // that are left of the one in sight; since it came
};

// He has buttons where messages stand.
bool HasFallen() { return UIGlobal::IsOpen("UIWindow_Dead"); }

void Restart(const Use<engine::Tween>& tween) {
  if (!tween) return;
  tween->Play();
  tween->Reset();
}

struct UIElement_WarningMsgPopup final : TimedMessages {
  static constexpr Place kPlace{.Name = "WarningPopup", .Depth = 2402, .OnBack = Back::Ignore};
  UIElement_WarningMsgPopup() : TimedMessages(false) {}

 private:
  static constexpr float kBelowButtons = -230;  // of questions and rewards
  void Awake() override { height_ = Frame->LocalPosition.y; }
  void Goes(float) override { Frame->LocalPosition.y = IsQuestionOpen() || IsRewardPopupOpen() ? kBelowButtons : height_; }
  float height_ = 0;
};
// What happens in the field, and means nothing later.
struct UIElement_SystemMsgPopup final : TimedMessages {
  static constexpr Place kPlace{.Name = "SystemMsgPopup", .Depth = 1800, .OnBack = Back::Ignore};
  UIElement_SystemMsgPopup() : TimedMessages(false) {}
  Use<Sprite> Back;
  FIELDS(Frame, Label_Message, Back)

  static inline engine::Live<UIElement_SystemMsgPopup> Inst;
  float End() const { return Frame->LocalPosition.y - Back->Size().y / 2; }

 private:
  void Awake() override { Inst = this; }
  void Draw(const Notice& notice) override {
    TimedMessages::Draw(notice);
    Back->Size({Back->Size().x, Label_Message->PrintedSize().y + 14});
  }
  bool IsInPlace() const override { return !UIGlobal::IsSomethingOpen() && !HasFallen(); }
};
struct UIElement_SimplePopup final : TimedMessages {
  static constexpr Place kPlace{.Name = "SimplePopup", .Depth = 2401, .OnBack = Back::Ignore};
  UIElement_SimplePopup() : TimedMessages(true) {}
  Use<Sprite> Back;
  FIELDS(Frame, Label_Message, Back)

 private:
  void Awake() override { place_ = Frame->LocalPosition; }
  void Draw(const Notice& notice) override {
    constexpr engine::Vector2 kMargin{90, 10};  // it fades out at both ends
    TimedMessages::Draw(notice);
    isCentered_ = notice.IsCentered;
    Back->Size(Label_Message->PrintedSize() + kMargin * 2);
  }
  // News of the field come after pages that the player reads, and after questions and rewards, whose buttons are there.
  bool IsItsTime() override {
    return TimedMessages::IsItsTime() && !(IsEpisodeDue() && IsFieldSeen()) && !UIGlobal::IsScreenOpen("RevelationDialog") &&
           !IsQuestionOpen() && !IsRewardPopupOpen() && !HasFallen();
  }
  // The login's last words would lie across the new hero.
  bool IsInPlace() const override { return !UIGlobal::IsOpen("UIWindow_CreateCharacter"); }
  // Below what the field tells at the same time.
  void Goes(float) override {
    const auto line = UIElement_SystemMsgPopup::Inst.get();
    Frame->LocalPosition = isCentered_ ? engine::Vector3() : place_;
    if (!isCentered_ && line && line->Frame->IsActiveInTree())
      Frame->LocalPosition.y = std::min(place_.y, line->End() - Back->Size().y / 2);
  }
  engine::Vector3 place_;
  bool isCentered_ = false;
};
// Items from the field come in quick succession. The chat keeps those that come while the player looks elsewhere.
struct UIElement_RareDropItemPopup final : TimedMessages {
  static constexpr Place kPlace{.Name = "RareDropItemPopup", .Depth = 1810, .OnBack = Back::Ignore};
  UIElement_RareDropItemPopup() : TimedMessages(true, 0.5f) {}
  Use<Sprite> Back;
  FIELDS(Frame, Label_Message, Back)

  void Add(const Notice& notice) override {
    if (IsFieldSeen()) TimedMessages::Add(notice);
  }

 private:
  // As long as its words, and beside the chat's lines.
  void Draw(const Notice& notice) override {
    constexpr float kFading = 50, kChat = -156;  // at each end; where the lines end
    TimedMessages::Draw(notice);
    const float size = Label_Message->PrintedSize().x + 2 * kFading;
    Back->Size({size, Back->Size().y});
    Frame->LocalPosition.x = std::max(0.f, kChat + size / 2);
  }
  bool IsItsTime() override { return HasTurn(FieldPlace::Below, this, &Back->Object()); }
};
// What is announced while a dungeon lasts means nothing beside its result.
struct UIElement_SystemNoticePopup final : TimedMessages {
  static constexpr Place kPlace{.Name = "SystemNoticePopup", .Depth = 2404, .OnBack = Back::Ignore};
  UIElement_SystemNoticePopup() : TimedMessages(true) {}
  Use<engine::Tween> tweenAlpha, tweenScale;
  FIELDS(Frame, Label_Message, tweenAlpha, tweenScale)

 private:
  bool IsInPlace() const override { return !IsDungeonResultShown(); }
  void Draw(const Notice& notice) override {
    TimedMessages::Draw(notice);
    Restart(tweenAlpha);
    Restart(tweenScale);
  }
};
// Somebody says it: his picture stands beside the text, which is written letter by letter.
struct UIElement_SystemNamedPopup final : TimedMessages {
  static constexpr Place kPlace{.Name = "SystemNamedPopup", .Depth = 2400, .OnBack = Back::CloseAble};
  UIElement_SystemNamedPopup() : TimedMessages(true) { TakesTouches = false; }
  Use<engine::Tween> tweenAlpha, tweenScale;
  Use<engine::Texture> texture;
  FIELDS(Frame, Label_Message, tweenAlpha, tweenScale, texture)

 private:
  bool IsInPlace() const override { return !IsDungeonResultShown(); }
  void Draw(const Notice& notice) override {
    TimedMessages::Draw(notice);
    if (const auto writer = Label_Message->Object().GetComponent<engine::Typewriter>()) writer->Restart();
    SetActive(texture, !notice.Picture.empty());
    if (!notice.Picture.empty()) RequestTexture("ui/illust/", notice.Picture, texture);
    Restart(tweenAlpha);
    Restart(tweenScale);
    isGoing_ = false;
  }
  void Goes(float left) override {
    if (left > 1 || isGoing_) return;
    isGoing_ = true;
    for (const auto* tween : {&tweenAlpha, &tweenScale})
      if (*tween) (*tween)->Play(false);
  }
  bool isGoing_ = false;
};

}  // namespace

void ShownPopups::Show(const Notice& notice) {
  switch (notice.Is) {
    case Notice::Kind::Toast:
      return Popup<UIElement_SimplePopup>().Add(notice);
    case Notice::Kind::Warning:
      return Popup<UIElement_WarningMsgPopup>().Add(notice);
    case Notice::Kind::System:
      return Popup<UIElement_SystemMsgPopup>().Add(notice);
    case Notice::Kind::RareItem:
      return Popup<UIElement_RareDropItemPopup>().Add(notice);
    case Notice::Kind::Banner:
      return Popup<UIElement_SystemNoticePopup>().Add(notice);
    case Notice::Kind::Named:
      return Popup<UIElement_SystemNamedPopup>().Add(notice);
  }
}
