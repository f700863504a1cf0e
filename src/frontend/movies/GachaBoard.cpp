#include "frontend/movies/GachaBoard.h"

#include <algorithm>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Layers.h"
#include "foundation/Util/RAND.h"
#include "frontend/kit/Tables.h"
#include "frontend/sound/BankLoader.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/windows/UIGlobal.h"

using namespace engine;
using Gacha::Grade, Gacha::GachaUtil::ConvertGrade, Gacha::GachaUtil::ConvertDisplayGrade;

LAYOUT_CLASS(GachaBoard);

// Kupoles stand in the air, speak when they are opened and fly to their boards; fellows stand on the ground, and only the rarest speak.
struct GachaBoard::Partners {
  std::string_view Kind;
  const char *Stem, *Origin, *Line, *Board, *TypeColumn, *BoardSound, *GradeVoice, *VoiceTable, *VoiceName, *FrozenPose;
  std::vector<const char*> VoiceColumns;
  float Scale, Tilt;
  bool IsFellow;
};

namespace {

using enum Gacha::SceneState;
const std::vector<Gacha::Road> kRoads = {{None, {Init}},          {Init, {Intro, IntroShort, Result}},
                                         {Intro, {IntroOut}},     {IntroShort, {IntroOut}},
                                         {IntroOut, {PlayBoard}}, {PlayBoard, {OpenActor}},
                                         {PlayUR, {OpenActor}},   {OpenActor, {PlayUR, Result}},
                                         {Result, {Dissolve}}};

constexpr float kSpace = 1.3f;  // between boards
constexpr float kAhead = .5f;   // of his board
constexpr size_t kMostInLine = 6;

const char* WordOf(Grade grade) { return grade == Grade::UR ? "ur" : grade == Grade::R ? "r" : "sr"; }
// Of an effect's name.
const char* EndingOf(Grade grade) { return grade == Grade::UR ? "UR" : grade == Grade::R ? "R" : "SR"; }

}  // namespace

GachaBoard::GachaBoard() : GachaScene(kRoads) {}

void GachaBoard::Awake() {
  static const Partners kPartners[] = {{.Kind = "Vidaru",
                                        .Stem = "gacha_vidaru_",
                                        .Origin = "intro_vidaru_origin",
                                        .Line = "board_line",
                                        .Board = "kupoleboard_",
                                        .TypeColumn = "VidaruType",
                                        .BoardSound = "board_",
                                        .GradeVoice = "gacha_vidaru_grade",
                                        .VoiceTable = "VidaruVoice",
                                        .VoiceName = "gacha_vidaru_get_first",
                                        .FrozenPose = "std",
                                        .VoiceColumns = {"VidaruType", "VidaruSize"},
                                        .Scale = 1.3f,
                                        .Tilt = -15},
                                       {.Kind = "Fellow",
                                        .Stem = "gacha_fellow_",
                                        .Origin = "vidaru_origin",
                                        .Line = "weaponboard_line",
                                        .Board = "weaponboard_",
                                        .TypeColumn = "FellowType",
                                        .BoardSound = "weaponboard_",
                                        .GradeVoice = "gacha_fellow_grade",
                                        .VoiceTable = "FellowVoice",
                                        .VoiceName = "gacha_fellow_get_ur",
                                        .FrozenPose = "idle",
                                        .VoiceColumns = {"VoiceCategory", "VoiceType", "VoiceGender"},
                                        .Scale = 1,
                                        .IsFellow = true}};
  kind_ = &kPartners[Kind == "Fellow"];
  SetStem(kind_->Stem);
  GachaScene::Awake();
  handlers(*Sequences);
  introCamera_ = &GameObject::Create("IntroCamera", IntroBG).AddComponent<engine::Camera>();
  introCamera_->IsFlat = true;
  introCamera_->Layers = 1u << LayerOf("UI");
  introCamera_->Object().LocalPosition = {0, 0, 20};
  introCamera_->Object().LocalRotation = Quaternion::Euler(0, 180, 0);
}

// Preparations, before the scene is seen.

void GachaBoard::ShowBackground(const Ref<Asset>& background) { background_ = &background->MakeIn(*IntroBG); }
UIWindow& GachaBoard::OpenWindow() {
  ui_ = UIGlobal::OpenWindow<UIWindow_GachaBoard>();
  ui_->listner = this;
  ui_->SetAllVisible(false);
  ui_->SetVisibleLoading(true);
  return *ui_;
}
void GachaBoard::OnActorBuilt() { introActor_->Place(Places->GetPointByKey(kind_->Origin).pos); }

std::vector<Vector3> GachaBoard::MakeDeployPositions(const MapPoint& places, const Str& line, size_t count) {
  std::vector<Vector3> positions;
  const auto add = [&](int32_t number, size_t n) {
    const MapPoint::Point middle = places.GetPointByKey(Format("{0}{1}", line, number));
    for (size_t i = 0; i < n; ++i)
      positions.push_back(middle.pos + middle.dir * ((static_cast<float>(i) - static_cast<float>(n - 1) / 2) * kSpace));
  };
  if (count <= kMostInLine) return add(2, count), positions;
  add(1, count / 2), add(3, count - count / 2);
  return positions;
}
GachaBoard::Promised GachaBoard::SetMaxGrade(Grade grade, Util::Random& random) {
  if (grade != Grade::UR) return {ConvertDisplayGrade(grade), ConvertDisplayGrade(grade)};
  if (random.Next(10000) <= 1999) return {Grade::UR, Grade::UR};
  return {Grade::SR, random.Next(10000) < 1000 ? Grade::SR : Grade::UR};
}

void GachaBoard::Load(const std::vector<Gacha::GachaResult>& results) {
  entries_.clear();
  curVidaruIdx_ = -1, autoOpenMode_ = isPending_ = false;
  const auto positions = MakeDeployPositions(*Places, kind_->Line, results.size());
  Grade best = Grade::R;
  for (const auto& result : results) {
    const IES::IESClass& row = *result.Row;
    Entry& entry = entries_.emplace_back(
        Entry{result.Row, result.Reward, result.IsNew, ConvertGrade(row.GetIntOrDefault("Grade")), positions[entries_.size()]});
    best = std::max(best, entry.grade);
    if (const Str preset = row.GetStringOrDefault("ActorPresetGacha"); !preset.empty()) entry.partner = Models.Load(preset, true);
    if (const Str type = row.GetStringOrDefault(kind_->TypeColumn); !type.empty())
      entry.board = Models.Load(Format("{0}{1}", kind_->Board, type), true);

    const bool speaks = entry.IsUR() || (entry.grade == Grade::SR && !kind_->IsFellow);
    const auto voice = speaks ? IES::IESTableManager::GetClass(kind_->VoiceTable, row.ClassName()) : nullptr;
    if (!voice) continue;
    for (const char* column : kind_->VoiceColumns) entry.Voice.Add(voice->GetStringOrDefault(column));
    if (std::ranges::any_of(entry.Voice, [](const Str& each) { return each.empty(); })) {
      entry.Voice = {};
      continue;
    }
    SOUND::ReserveVoice(kind_->VoiceName, entry.Voice);
  }
  promised_ = SetMaxGrade(best, Util::RAND::Inst());
}
bool GachaBoard::IsLoading() const {
  std::vector<Str> figures;
  for (const Entry& entry : entries_)
    if (const Str name = entry.Row->GetStringOrDefault("QuorraName"); entry.IsUR() && !name.empty()) figures.push_back(name);
  const auto voices = PELBRINStudioBankAssetBundleLoader::instance();
  return !ui_->QuorraPreLoad(figures) || (voices && voices->IsLoadingAnySoundBanks());
}

// The way through it.

void GachaBoard::StartIntro() {
  for (Entry& entry : entries_) {
    const float height = kind_->IsFellow ? 0 : static_cast<float>(entry.Row->GetOrDefault("HeightGacha"));
    if (entry.partner) entry.partner->Place(entry.deployPos + Vector3{0, height, kAhead}, {kind_->Tilt, 0, 0}, kind_->Scale);
    if (entry.board) entry.board->Place(entry.deployPos);
  }
  const bool isShort = entries_.size() == 1;
  if (!ChangeSceneState(isShort ? IntroShort : Intro)) return;
  Camera->SetProjection(false);
  ui_->SetVisibleLoading(false);
  ui_->SetVisibleSkipBtn(true);
  Sequences->PlaySequence(isShort ? "IntroShort" : "Intro", [this] { OnEndIntro(); });
}
void GachaBoard::OnEndIntro() {
  if (ChangeSceneState(IntroOut)) Sequences->PlaySequence("IntroOut", [this] { OnEndIntroOut(); });
}
void GachaBoard::OnEndIntroOut() {
  if (!ChangeSceneState(SceneState::PlayBoard)) return;
  Camera->SetProjection(true);
  Sequences->PlaySequence("PlayBoard", [this] { ChangeSceneState(OpenActor); });
}
void GachaBoard::StartResult() {
  if (!ChangeSceneState(Result)) return;
  for (const Entry& entry : entries_) {
    if (entry.IsNew || !entry.Reward) continue;
    for (const auto& model : {entry.partner, entry.board})
      if (model) model->ApplyGrayscale();
    if (entry.partner) entry.partner->Freeze(kind_->FrozenPose);
    ui_->CreateItemIcon(*entry.Reward, Camera->ScreenPoint(entry.deployPos + Vector3{0, .8f, 0}));
  }
  Sound("check_reward");
  ui_->SetVisibleLoading(false), ui_->SetVisibleSkipBtn(false), ui_->SetVisibleNextBtn(false);
  ui_->SetVisibleResultBtnGroup(true);
}

void GachaBoard::SkipIntro() {
  PlayIntroCircleGradeSound();
  SOUND::SetPelbrinSoundParameter(HandleOf(Format("circle_{0}", WordOf(promised_.Circle))), "skip", 1);
  StopSounds({"start", "sprout", "sprout_ur", "circle_start"});
  Sequences->ForceStopSequence(State() == Intro ? "Intro" : "IntroShort");
}
void GachaBoard::OnClickSkip() {
  if (State() == Intro || State() == IntroShort) {
    SkipIntro();
    Effects->Return("Ray");
    Effects->Play("RaySkip");
  } else if (State() == OpenActor && !autoOpenMode_) {
    StartRoutine(AutoOpen(this));
    Sequences->PlaySequence("AutoOpen");
  }
}
void GachaBoard::OnBackButton() {
  const SceneState state = State();  // which each of these changes
  if (state == Intro || state == IntroShort) SkipIntro();
  if (state == OpenActor) ShowNextActor();
  if (state == SceneState::PlayUR) OnClickURExit();
  if (state == Result) StartDissolve();
}
void GachaBoard::OnClickNext() {
  if (State() == OpenActor) ShowNextActor();
}
void GachaBoard::OnClickURExit() { ui_->StopUR(kind_->IsFellow); }
void GachaBoard::OnClickExit() { State() == SceneState::PlayUR ? OnClickURExit() : StartDissolve(); }

// One board after the other.

Ptr<GachaBoard::Entry> GachaBoard::CurVidaru() {
  const auto index = static_cast<size_t>(curVidaruIdx_);
  return index < entries_.size() ? &entries_[index] : nullptr;
}
void GachaBoard::ShowNextActor() {
  const bool isLast = curVidaruIdx_ + 1 >= static_cast<int32_t>(entries_.size());
  if (autoOpenMode_) {
    if (isLast) waitingReward_ = false;
    return;
  }
  // A figure that is still on its way (isPending_) comes before the next one.
  if (isPending_) ShowVidaru();
  if (isLast) return StartResult();
  ++curVidaruIdx_;
  const Entry& entry = *CurVidaru();
  if (entry.IsUR()) return PlayUR();
  Speak(entry);
  OpenNext();
}
void GachaBoard::OpenNext() {
  isPending_ = true;
  Sequences->PlaySequence("ShowNextActor");
}
void GachaBoard::Speak(const Entry& entry) {
  if (!entry.Voice.empty()) Voice(kind_->VoiceName, entry.Voice);
}
void GachaBoard::ShowVidaru() {
  isPending_ = false;
  const auto entry = CurVidaru();
  if (!entry) return;
  if (entry->partner) entry->partner->Show();
  Effects->Play(Format("Actor{0}", EndingOf(entry->grade)), entry->deployPos);
  Sound("born");
}

Routine<Wait> GachaBoard::ShowBoard(Live<GachaBoard> self) {
  auto next = Wait::Seconds(.1f);
  for (size_t i = 0; i < self->entries_.size(); ++i) {
    const Entry& entry = self->entries_[i];
    if (entry.board) entry.board->Show(), entry.board->Play("active");
    self->Effects->Play(Format("Board{0}", EndingOf(entry.grade)), entry.deployPos);
    if (entry.grade != Grade::SSR) self->Sound(Format("{0}{1}", self->kind_->BoardSound, WordOf(entry.grade)));
    co_yield next;
  }
}

Routine<Wait> GachaBoard::AutoOpen(Live<GachaBoard> self) {
  self->autoOpenMode_ = self->waitingReward_ = true;
  if (self->isPending_) self->ShowVidaru();
  auto frame = Wait::Frame(), moment = Wait::Seconds(.1f), second = Wait::Seconds(1);
  co_yield frame;
  while (self->curVidaruIdx_ + 1 < static_cast<int32_t>(self->entries_.size())) {
    ++self->curVidaruIdx_;
    if (!self->CurVidaru()->IsUR()) {
      self->ShowVidaru();
      co_yield moment;
      continue;
    }
    self->PlayUR();
    auto untilSeen = Wait::While([self] { return self->State() == SceneState::PlayUR; });
    co_yield untilSeen;
    co_yield second;
  }
  co_yield frame;
  self->ui_->SetVisibleNextBtn(true);
  auto untilTouched = Wait::While([self] { return self->waitingReward_; });
  co_yield untilTouched;
  self->autoOpenMode_ = false;
  self->StartResult();
}

// The rarest ones.

void GachaBoard::SetActorsVisible(bool areVisible) { Camera->SetCullingMask(areVisible ? 1u << LayerOf(Gacha::kLayer) : 0); }
void GachaBoard::PlayUR() {
  if (!ChangeSceneState(SceneState::PlayUR)) return;
  const Entry& entry = *CurVidaru();
  const IES::IESClass& row = *entry.Row;
  const Str figure = row.GetStringOrDefault("QuorraName"), action = row.GetStringOrDefault("QuorraActionType");
  if (kind_->IsFellow) {
    const Str spawn = row.GetStringOrDefault("SpawnName");
    const auto npc = spawn.empty() ? nullptr : IES::IESTableManager::GetClass("Npc", spawn);
    ui_->SetInfo(npc ? IES::GetName(*npc) : Str(""), row.GetStringOrDefault("Description"), row.GetStringOrDefault("Dialog"));
    ui_->PlayUR(figure, action, static_cast<float>(row.GetOrDefault("QuorraHeight")), {});
    Speak(entry);
  } else if (figure.empty()) {
    Speak(entry);
    return OnExitUR();
  } else {
    ui_->SetInfo(IES::GetName(row), row.GetStringOrDefault("DescriptionGacha"), row.GetStringOrDefault("DialogGacha"));
    ui_->PlayUR(figure, action, 0, Camera->ScreenPoint(entry.deployPos));
  }
  SetActorsVisible(false);
  HideNextBtn(), HideSkipBtn();  // which would lie over what he says
}
void GachaBoard::OnPlayURVoice() {
  if (const auto entry = CurVidaru(); entry && entry->IsUR() && !kind_->IsFellow) Speak(*entry);
}
void GachaBoard::OnMoveURQuorra() { SetActorsVisible(true); }
void GachaBoard::OnExitUR() {
  SetActorsVisible(true);
  if (!autoOpenMode_) ShowNextBtn(), ShowSkipBtn();
  if (ChangeSceneState(OpenActor)) OpenNext();
}

// In each frame, and at the end.

void GachaBoard::Update() {
  GachaScene::Update();
  introCamera_->FlatSize = GachaCamera::Narrowness();
}
// The effects go along with what they belong to.
void GachaBoard::LateUpdate() {
  if (State() != Intro || !background_) return;
  for (const char* name : {"IntroSprout", "IntroStarBG", "IntroCircle"}) {
    const auto effect = Effects->Playing(name);
    const auto place = effect ? background_->Find(name) : nullptr;
    if (place) effect->Position(place->Position());
  }
}
void GachaBoard::ClearWindow() {
  if (ui_) ui_->Clear();
}
void GachaBoard::Clear() {
  GachaScene::Clear();
  HideIntroBG();
  HideResultBG();
  entries_.clear();
  curVidaruIdx_ = -1, autoOpenMode_ = isPending_ = false;
}

// Sequences.

void GachaBoard::ShowIntroVidaru() {
  if (introActor_) introActor_->Show(), introActor_->Play("gacha_vidaru_gacha");
}
void GachaBoard::ShowIntroVidaruShort() {
  if (introActor_) introActor_->Show(), introActor_->Play("gacha_vidaru_gacha_short");
}
void GachaBoard::HideIntroVidaru() {
  if (introActor_) introActor_->Hide();
}
void GachaBoard::HideAllVidaru() {
  for (const Entry& entry : entries_)
    for (const auto& model : {entry.partner, entry.board})
      if (model) model->Hide();
}
void GachaBoard::PlayVidaruVoice() { Voice(kind_->GradeVoice, {"ruta", WordOf(promised_.Circle)}); }
void GachaBoard::PlayIntroSprout() {
  Effects->Play(promised_.Sprout == Grade::UR ? "IntroSproutUR" : "IntroSprout");
  Sound(promised_.Circle == Grade::UR ? "sprout_ur" : "sprout");
}
void GachaBoard::PlayIntroCircle() { Effects->Play(Format("IntroCircle{0}", EndingOf(promised_.Circle))); }
void GachaBoard::PlayIntroCircleGradeSound() {
  const Str name = Format("circle_{0}", WordOf(promised_.Circle));
  if (!HasSounded(name)) Sound(name);
}
void GachaBoard::MoveBackground(const char* state, float share, float speed) {
  if (!background_) return;
  for (Animator* animator : background_->GetComponentsBelow<Animator>()) {
    animator->Play(Sym(state), share);
    animator->Step(0);
    animator->StepsItself = speed > 0;
  }
}
void GachaBoard::ShowSkipBtn() { ui_->SetVisibleSkipBtn(true); }
void GachaBoard::HideSkipBtn() { ui_->SetVisibleSkipBtn(false); }
void GachaBoard::ShowNextBtn() { ui_->SetVisibleNextBtn(true); }
void GachaBoard::HideNextBtn() { ui_->SetVisibleNextBtn(false); }
