// Lines that go by themselves. Each kind has a place of its own, so they don't hide each other.
#include <deque>

#include "engine/Tween.h"
#include "frontend/assets/Icons.h"
#include "frontend/kit/Screen.h"
#include "frontend/system/ShownPopups.h"

namespace {

class TimedMessages : public SystemPopup {
 public:
  Use<GameObject> Frame{"_window"};
  Use<Label> Label_Message;
  FIELDS(Frame, Label_Message)

  void Add(const Notice& notice) {
    if (!isInTurn_) waiting_.clear();
    waiting_.push_back(notice);
    Show();
    if (seconds_ <= 0 || !isInTurn_) Next();
  }

 protected:
  // While others wait, each is seen for `shortest` seconds only, if that is given.
  explicit TimedMessages(bool isInTurn, float shortest = 0) : isInTurn_(isInTurn), shortest_(shortest) {}

  virtual void Draw(const Notice& notice) { SetLabelText(Label_Message, notice.Text); }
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
  void Update() override {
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

void Restart(const Use<engine::Tween>& tween) {
  if (!tween) return;
  tween->Play();
  tween->Reset();
}

struct UIElement_WarningMsgPopup final : TimedMessages {
  static constexpr Place kPlace{.Name = "WarningPopup", .Depth = 2402, .OnBack = Back::Ignore};
  UIElement_WarningMsgPopup() : TimedMessages(false) {}
};
struct UIElement_SystemMsgPopup final : TimedMessages {
  static constexpr Place kPlace{.Name = "SystemMsgPopup", .Depth = 2403, .OnBack = Back::Ignore};
  UIElement_SystemMsgPopup() : TimedMessages(false) {}
  Use<Sprite> Back;
  FIELDS(Frame, Label_Message, Back)

 private:
  void Draw(const Notice& notice) override {
    TimedMessages::Draw(notice);
    Back->Size({Back->Size().x, Label_Message->PrintedSize().y + 14});
  }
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
    Frame->LocalPosition = notice.IsCentered ? engine::Vector3() : place_;
    Back->Size(Label_Message->PrintedSize() + kMargin * 2);
  }
  engine::Vector3 place_;
};
// Items from the field come in quick succession.
struct UIElement_RareDropItemPopup final : TimedMessages {
  static constexpr Place kPlace{.Name = "RareDropItemPopup", .Depth = 20, .OnBack = Back::Ignore};
  UIElement_RareDropItemPopup() : TimedMessages(true, 0.5f) {}
  Use<Sprite> Back;
  FIELDS(Frame, Label_Message, Back)

 private:
  // As long as its words.
  void Draw(const Notice& notice) override {
    constexpr float kFading = 50;  // at each end
    TimedMessages::Draw(notice);
    Back->Size({Label_Message->PrintedSize().x + 2 * kFading, Back->Size().y});
  }
};
struct UIElement_SystemNoticePopup final : TimedMessages {
  static constexpr Place kPlace{.Name = "SystemNoticePopup", .Depth = 2404, .OnBack = Back::Ignore};
  UIElement_SystemNoticePopup() : TimedMessages(true) {}
  Use<engine::Tween> tweenAlpha, tweenScale;
  FIELDS(Frame, Label_Message, tweenAlpha, tweenScale)

 private:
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
