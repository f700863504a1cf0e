#include "frontend/hud/Balloons.h"

#include <algorithm>
#include <cmath>

#include "client/Account/FellowInventory.h"
#include "client/Chat/ChatOperations.h"
#include "client/World/FieldObject.h"
#include "engine/Device/Screen.h"
#include "engine/Drawing/DrawnSprites.h"
#include "frontend/assets/Icons.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"
#include "wire/Packet/Message/Social.h"

using engine::Tween;

namespace {

void Begin(Tween& fade) {
  fade.Play();
  fade.Reset();
}
// For so long, of which it fades at the end only: it is to be read.
void Begin(Tween& fade, float seconds) {
  constexpr float kFade = .5f;
  fade.Object().Active(true);
  fade.Delay = std::max(seconds - kFade, 0.f);
  fade.Seconds = std::min(seconds, kFade);
  Begin(fade);
}
// A balloon comes with its picture, which may have to load.
bool HasCome(const engine::Texture& picture) { return !picture.Name.empty() && picture.Name == picture.AssetName; }
void GoAfter(const Use<Tween>& fade, GameObject& balloon) {
  fade->OnFinish.SubscribeForever([balloon = engine::Live<GameObject>(&balloon)] { SetActive(Ptr<GameObject>(balloon.get()), false); });
}

}  // namespace

// Speech

static constexpr float kTail = 22, kMargin = 8, kRounding = 14;  // the tail ends where the paper's corner begins

void UIElement_SpeechBalloon::Awake() { GoAfter(tw, Object()); }

void UIElement_SpeechBalloon::Set(const Str& message, float seconds) {
  constexpr engine::Vector2 kMargin{26, 18}, kLeast{77, 40};
  Object().Active(true);
  tw->Object().Active(false);
  const auto [row, text] = ParseEmoticon(message);
  const engine::Vector2 picture = Emoticon ? Emoticon->Show(row) : engine::Vector2();
  label_message->Text = text;
  const engine::Vector2 printed = text.empty() ? engine::Vector2() : label_message->PrintedSize();

  // From the tail upwards: the text, and the picture over it.
  engine::Vector2 paper = printed + kMargin;
  if (row) {
    paper.x = std::max(paper.x, picture.x + TextureWidthSize);
    paper.y = picture.y + TextureHeightSize + (text.empty() ? 0 : printed.y + kMargin.y);
    Emoticon->Object().LocalPosition.y = paper.y - (picture.y + TextureHeightSize) / 2;
  }
  label_message->Object().LocalPosition.y = (printed.y + kMargin.y) / 2;
  paper = {std::max(paper.x, kLeast.x), std::max(paper.y, kLeast.y)};
  if (!row) label_message->Object().LocalPosition.y = paper.y / 2;
  sprite->Size(paper);
  seconds_ = seconds;
  isBegun_ = !row;
  if (isBegun_) Begin(*tw, seconds_);
}
void UIElement_SpeechBalloon::Update() {
  if (isBegun_ || !HasCome(*Emoticon->texture)) return;
  isBegun_ = true;
  Begin(*tw, seconds_);
}

// At the window's edges it moves to where it can be read, as long as whoever speaks is in sight, or a part of it would be.
void UIElement_SpeechBalloon::KeepInSight() {
  const engine::Vector3 head = Object().Parent()->LocalPosition;
  const engine::Vector2 edge = engine::Screen::InUnits() * .5f, paper = sprite->Size();
  const float top = head.y + kTail + paper.y, side = std::abs(head.x), room = edge.x - kMargin - paper.x / 2;
  const float inwards = side < edge.x + paper.x / 2 ? std::max(side - std::max(room, 0.f), 0.f) : 0;
  const float aside = std::copysign(inwards, -head.x), most = std::max(paper.x / 2 - kRounding, 0.f);
  tw->Object().LocalPosition.x = aside, tw->Object().LocalPosition.y = kTail - std::max(top - edge.y, 0.f);
  Tail->LocalPosition.x = std::clamp(-aside, -most, most);
}

// Skills

void UIElement_SkillBalloon::Awake() { GoAfter(tw, Object()); }

void UIElement_SkillBalloon::Set(const Str& skill) {
  Object().Active(true);
  label_message->Text = Format("{0}!!", skill);
  sprite->Size({std::max(98.f, static_cast<float>(static_cast<int32_t>(label_message->PrintedSize().x) + 26)), sprite->Size().y});
  Begin(*tw);
}

// Moods

void UIElement_PlayEmotion::Awake() { GoAfter(ta, Object()); }

void UIElement_PlayEmotion::Play(const Str& icon) {
  Object().Active(true);
  icon_ = icon;
  frameTime_ = time_ = 0;
  sprite_emoticon->Name = NameOf(count_);
  Begin(*ta);
}

void UIElement_PlayEmotion::Update() {
  if (time_ >= showTime) return;
  const float step = engine::Time::deltaTime();
  time_ += step, frameTime_ += step;
  if (frameTime_ * static_cast<float>(frameRate) <= 1) return;
  frameTime_ = 0;
  if (!engine::DrawnSprites::Has(NameOf(++count_))) count_ = 1;
  sprite_emoticon->Name = NameOf(count_);
}

// Partners' wishes

void Slot_PartnerSpeechBalloon::Awake() { GoAfter(tw, Object()); }

void Slot_PartnerSpeechBalloon::SetPartnerRequestEmotion(const PartnerWish& wish) {
  wish_ = wish;
  Object().Active(true);
  tw->Object().Active(false);
  SetItemIcon(*wish.Item, TargetTexture);
}
void Slot_PartnerSpeechBalloon::Update() {
  if (!tw->Object().Active() && HasCome(*TargetTexture)) Begin(*tw, wish_.DurationTime);
}

void Slot_PartnerSpeechBalloon::OnClick_Button() {
  const char* request = wish_.IsRankUp ? "RankUp" : "ExperienceUp";
  OpenUI::OpenUIAtContentView("Partner", Format("UISlot_Emoticon>{0}>{1}>{2}", wish_.Partner, request, wish_.Handle), false);
  Object().Active(false);
}

// Greetings

void UIElement_InteractiveCircle::Init(const Str& name, Func<void()> action) {
  Name->Text = name;
  action_ = action;
  Object().Active(true);
}
void UIElement_InteractiveCircle::OnClick_Touch() {
  if (action_) action_();
}

void UIElement_Community::Init(const ClientLib::FieldObject& owner) {
  for (const auto& circle : circles) SetActive(circle, false);
  if (owner.Category() == "StaticNpcClone") return;
  Object().Active(true);
  left_ = FadeOutDuration;
  Begin(*tw);
  if (owner.IdSpace() != "PC") return;
  constexpr struct {
    int32_t name, words;
  } kGreetings[] = {{TextId(758), TextId(290)}, {TextId(759), TextId(291)}, {TextId(760), TextId(292)}};
  for (size_t i = 0; i < std::min(circles.size(), std::size(kGreetings)); ++i)
    circles[i]->Init(Text(kGreetings[i].name), IfAlive([this, name = owner.Name, words = kGreetings[i].words] {
                       ReqZoneChat(client(), static_cast<int32_t>(Packet::Message::PKS_CZ_CHAT::GROUP::AROUND),
                                   Format("[ {0}{1}", name, Text(words)));
                       left_ = 0;
                     }));
}

void UIElement_Community::Update() {
  left_ -= engine::Time::deltaTime();
  if (left_ <= 0) Object().Active(false);
}
