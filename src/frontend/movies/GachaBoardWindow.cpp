// The window over the scene in which loot boxes open.
#include <algorithm>

#include "base/Format.h"
#include "engine/Curves.h"
#include "engine/Log.h"
#include "engine/Tween.h"
#include "frontend/assets/Icons.h"
#include "frontend/assets/QuorraResourceManager.h"
#include "frontend/movies/GachaBoard.h"
#include "frontend/sound/SoundManager.h"

using namespace engine;

namespace {

// Names both the sequence and the clip to fall back on.
constexpr char kDefault[] = "default";
constexpr float kDialogFades = .3f;

// The first tween takes no time and only sets the starting alpha, so a fade doesn't depend on what
// an earlier one left behind. The second does the fading.
void Dim(GameObject& object, float from, float to) {
  Tween::Begin(object, Tween::What::Alpha, {from}, 0);
  Tween::Begin(object, Tween::What::Alpha, {to}, kDialogFades);
}

}  // namespace

WINDOW(UIWindow_GachaBoard, Normal);

void UIWindow_GachaBoard::Awake() {
  handlers(*Sequences);
  // Each dissolve shares its name with the handler that fades the same part in; the last argument
  // tells the two registrations apart.
  Sequences->Handler("DialogBackground", this, &UIWindow_GachaBoard::DissolveDialogBackground, true);
  Sequences->Handler("DialogLabel", this, &UIWindow_GachaBoard::DissolveDialogLabel, true);
  SetAllVisible(false);
}
// The scene decides what the back key does.
bool UIWindow_GachaBoard::HideCheck() {
  if (listner) listner->OnBackButton();
  // The window refuses to close by itself, whatever the scene has done.
  return false;
}
void UIWindow_GachaBoard::SetAllVisible(bool isVisible) {
  SetVisibleLoading(isVisible), SetVisibleNextBtn(isVisible), SetVisibleSkipBtn(isVisible), SetVisibleResultBtnGroup(isVisible);
  SetURVisible(isVisible);
}
void UIWindow_GachaBoard::SetURVisible(bool isVisible) {
  for (const auto& part : {&go_urDialogBackground, &go_urBackground, &go_btnURExit}) kit::SetActive(*part, isVisible);
  for (const auto& label : {&label_dialog, &label_name, &label_desc}) kit::SetActive(*label, isVisible);
}

// Buttons.

void UIWindow_GachaBoard::TouchBackScreen() {
  if (listner) listner->OnTouchBackScreen();
}
void UIWindow_GachaBoard::ClickNext() {
  if (listner) listner->OnClickNext();
}
void UIWindow_GachaBoard::ClickSkip() {
  if (listner) listner->OnClickSkip();
}
void UIWindow_GachaBoard::ClickAgain() {
  SOUND::PlayPelbrinSound("button_l1_7");
  if (listner) listner->OnClickAgain();
}
void UIWindow_GachaBoard::ClickExit() {
  SOUND::PlayPelbrinSound("button_l1_10");
  if (listner) listner->OnClickExit();
}
void UIWindow_GachaBoard::ClickURExit() {
  if (listner) listner->OnClickURExit();
}

// The figures that come out to the player.

bool UIWindow_GachaBoard::QuorraPreLoad(const std::vector<Str>& names) {
  // An empty list counts as loaded.
  bool areThere = true;
  for (const Str& name : names) {
    // A new name gets an empty entry here. A name given twice meets the same entry, so it can't be
    // pooled twice.
    Figure& figure = quorraPool_[name];
    // Settled names are passed over; the others are asked for again on every call, so the caller
    // has to repeat the call until it returns true.
    if (figure.Object || figure.IsMissing) continue;
    using enum QuorraResourceManager::State;
    figure.IsMissing = QuorraResourceManager::instance().GetQuorraFromAssetBundle(name, *quorraParking, figure.Object) == NotFound;
    if (figure.IsMissing) Log::Message(Format("[Quorra][NotFound] {0}", name));
    // A missing figure counts as settled, or one unknown name would hold up the loading. With one
    // loaded, one missing and one on its way, only the last makes this false.
    areThere &= figure.Object || figure.IsMissing;
  }
  return areThere;
}
void UIWindow_GachaBoard::SetInfo(const Str& name, const Str& description, const Str& dialog) {
  label_name->Text = name, label_desc->Text = description, label_dialog->Text = dialog;
}

void UIWindow_GachaBoard::PlayUR(const Str& quorraName, const Str& actionType, float height, Vector3 target) {
  // Refused before anything is changed, so a figure that is already out keeps its sequence and
  // target.
  if (state_ != UIState::None) return Log::Error(Format("Abort PlayUR. state : {0}", state_));
  state_ = UIState::Opening;
  // Must come before quorra_ is replaced, since it parks the figure of the last time.
  HideQuorra();
  const Figure* figure = quorraPool_.Find(quorraName);
  quorra_ = figure ? figure->Object : nullptr;
  if (quorra_) {
    // The last flight left the root moved and shrunk, so it starts again from the middle at full
    // size.
    quorraRoot->LocalPosition = {}, quorraRoot->LocalScale = {1, 1, 1};
    quorra_->Parent(quorraRootAni, false);
    quorra_->LocalPosition = {0, height, 0};
    // Stays unseen until the sequence calls PlayQuorraRootAni.
    quorra_->Active(false);
  } else {
    // The sequence plays on without a figure, and StopUR then ends it with no flight.
    Log::Error(Format("no quorra in pool. {0}", quorraName));
  }
  curRootAni_ = actionType;
  curSequenceName_ = Sequences->ContainsSequence(actionType) ? actionType : Str(kDefault);
  quorraMovePosition_ = target;
  moving_.Stop();
  Sequences->PlaySequence(curSequenceName_, [this] {
    // Clear may have set None in the meantime; the test keeps a late end from turning that into
    // Wait.
    if (state_ == UIState::Opening) state_ = UIState::Wait;
  });
}
void UIWindow_GachaBoard::StopUR(bool skipMoving) {
  if (state_ == UIState::Opening || state_ == UIState::Moving) return;
  Sequences->ForceStopSequence(curSequenceName_);
  StopBGEffect();
  // Without a figure there is nothing to fly, but the scene still has to hear of the end through
  // EndUR.
  if (skipMoving || !quorra_) return EndUR();
  state_ = UIState::Moving;
  if (listner) listner->OnMoveURQuorra();
  moving_ = StartRoutine(MoveQuorraToTarget(this));
}
void UIWindow_GachaBoard::EndUR() {
  HideQuorra();
  SetURVisible(false);
  // Set before the scene is told, because PlayUR is refused in every state but None.
  state_ = UIState::None;
  if (listner) listner->OnExitUR();
}

// The texts about the figure fade, then it flies to its board.
Routine<Wait> UIWindow_GachaBoard::MoveQuorraToTarget(Live<UIWindow_GachaBoard> self) {
  auto next = Wait::Frame();
  Panel& panel = *self->Object().GetComponent<Panel>();
  for (float time = 0; time < self->urFadeOutTime; time += Time::deltaTime()) {
    // With the default of .25 seconds, the alpha is .6 after .1 seconds.
    panel.Alpha = 1 - time / self->urFadeOutTime;
    co_yield next;
  }
  // The texts are switched off before the alpha returns to 1, otherwise they would flash up again
  // during the flight.
  self->SetURVisible(false);
  panel.Alpha = 1;
  for (float time = 0; time < self->quorraMoveTime; time += Time::deltaTime()) {
    // The eased share drives both place and size. At a share of .5 and a final scale of .35, the
    // size is .675 and the figure is halfway to its target.
    const float share = Curve::Ease(0, 1).At(time / self->quorraMoveTime), size = 1 + (self->quorraMoveScale - 1) * share;
    self->quorraRoot->LocalPosition = self->quorraMovePosition_ * share;
    self->quorraRoot->LocalScale = {size, size, 1};
    co_yield next;
  }
  // The loop may stop just short of the target, which isn't seen, as the figure is hidden here
  // without another frame.
  self->EndUR();
}

void UIWindow_GachaBoard::CreateItemIcon(const IES::IESClass& item, Vector3 place) {
  GameObject& icon = itemIconPreset.Make(*itemRoot);
  icon.LocalPosition = place;
  if (const auto textures = icon.GetComponentsBelow<Texture>(); !textures.empty()) SetItemIcon(item, textures.front());
}

void UIWindow_GachaBoard::Clear() {
  // Sequence and flight are stopped first, so that neither works on figures that are about to be
  // returned.
  Sequences->Close();
  moving_.Stop();
  quorra_ = nullptr;
  for (auto& [name, figure] : quorraPool_) QuorraResourceManager::instance().ReturnQuorraFromAssetBundle(name, figure.Object);
  // This also forgets which names were missing, so the next draw asks for them again.
  quorraPool_.clear();
  // Walks a copy, since destroying a child can change the list it stands in. Everything under
  // itemRoot goes, so nothing lasting belongs there.
  for (const auto& icon : std::vector(itemRoot->Children())) icon->Destroy();
  for (const auto& effect : {&lightEff, &bgEff}) kit::SetActive(*effect, false);
  // A flight stopped during its fade leaves the panel half transparent.
  Object().GetComponent<Panel>()->Alpha = 1;
  SetAllVisible(false);
  // Set directly and not through EndUR, so the scene gets no OnExitUR.
  state_ = UIState::None;
}

// Sequences.

void UIWindow_GachaBoard::DialogBackground() {
  kit::SetActive(go_urDialogBackground, true);
  Dim(*go_urDialogBackground, 0, 1);
}
void UIWindow_GachaBoard::DissolveDialogBackground() { Dim(*go_urDialogBackground, 1, 0); }
void UIWindow_GachaBoard::DialogLabel() {
  kit::SetActive(label_dialog, true);
  Dim(label_dialog->Object(), 0, 1);
}
void UIWindow_GachaBoard::DissolveDialogLabel() { Dim(label_dialog->Object(), 1, 0); }
void UIWindow_GachaBoard::PlayQuorraRootAni() {
  if (!quorra_) return;
  quorra_->Active(true);
  kit::SetActive(quorraRootAni, true);
  // The default clip steps in when no action was named or the clip for it can't be played.
  if (curRootAni_.empty() || !Clip::Play(*quorraRootAni, curRootAni_)) Clip::Play(*quorraRootAni, kDefault);
}
// Parks the figure rather than returning it, so it can come out again without loading. The
// animated root is switched off even when there is no figure.
void UIWindow_GachaBoard::HideQuorra() {
  kit::SetActive(quorraRootAni, false);
  if (!quorra_) return;
  quorra_->Parent(quorraParking, false);
  quorra_->Active(false);
}
void UIWindow_GachaBoard::PlayLightEffect() {
  kit::SetActive(lightEff, true);
  if (lightEff) lightEff->Play();
}
void UIWindow_GachaBoard::PlayBGEffect() {
  kit::SetActive(bgEff, true);
  if (bgEff) bgEff->Play();
}
void UIWindow_GachaBoard::StopBGEffect() {
  if (bgEff) bgEff->Clear();
}
void UIWindow_GachaBoard::URSound(int32_t number) { SOUND::PlayPelbrinSound(Format("gacha_fellow_ur_transition_{0}", number)); }
void UIWindow_GachaBoard::PlayURVoice() {
  if (listner) listner->OnPlayURVoice();
}
