/*
 * Leads presets past the eye, one actor at a time, to check how they are built, move, dress or
 * wear their hair. A button in Update calls Begin, which starts Run as a routine; for each fitting
 * row this builds the actor, gets its looks from LooksOf and shows them in turn. Meanwhile Update
 * advances the animation and writes the title and the look's name below the actor. Both work on
 * actor_, isPaused, title_ and state_, so Begin stops the old routine before it starts another.
 */
#include "frontend/tools/ActorReference.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Text.h"
#include "client/Control/ItemHelper.h"
#include "data/IES/DataFolder.h"
#include "data/IES/IESTable.h"
#include "data/IES/IESTableManager.h"
#include "engine/Application.h"
#include "engine/Device/Screen.h"
#include "engine/Drawing/Camera.h"
#include "engine/Log.h"
#include "engine/Ui/Layout.h"
#include "engine/Ui/Panel.h"
#include "engine/Ui/Widget.h"
#include "engine/Wait.h"
#include "frontend/shell/TimeScaleSetter.h"

using namespace engine;
namespace Tables = IES::IESTableManager;

LAYOUT_CLASS(ActorReference);

namespace {

constexpr float kLongest = 15;  // seconds that an actor may take to come
constexpr char kPresets[] = "ActorPresetList", kPlayers[] = "PC";

IES::RowList RowsOf(const char* table, const Str& category) {
  return Tables::Contains(table) ? Tables::GetTable(table)->GetByCategory(category) : IES::RowList{empty};
}

// The gender and the job that a player's preset is for, by its name: "male_fighter_1" or "fighter;m;1".
struct Player {
  Str Gender = "", Job = "";  // "M" or "F"; a category of jobs

  // Both "male_fighter_1" and "fighter;m;1" give "M" and "Fighter". A name with another number of
  // words leaves both fields empty; an unknown word for the gender leaves only Gender empty.
  explicit Player(std::string_view name) {
    const auto take = [this](std::string_view gender, std::string_view man, std::string_view woman, std::string_view job) {
      if (gender == man) Gender = "M";
      if (gender == woman) Gender = "F";
      std::string category = ToLower(job);
      if (!category.empty()) category[0] = ToUpper(category.substr(0, 1))[0];
      Job = category;
    };
    if (const auto words = Split(name, '_'); words.size() == 3) take(words[0], "male", "female", words[1]);
    if (const auto words = Split(name, ';'); words.size() == 3 || words.size() == 4) take(words[1], "m", "f", words[0]);
  }
};

// The slot of the first part that is hair.
int32_t HairSlot(const IES::IESClass& row) {
  // The parts are numbered without gaps here: the first missing number ends the search. Without
  // hair the result is 10.
  for (int32_t slot = 0; row.ContainsKey(Format("Part{0}", slot)); ++slot)
    if (Contains(row.GetStringOrDefault(Format("Part{0}", slot)), "hair")) return slot;
  return 10;
}
// The slot of the first part, which is its clothes.
int32_t BodySlot(const IES::IESClass& row) {
  int32_t slot = 0;
  while (slot < 10 && !row.ContainsKey(Format("Part{0}", slot))) ++slot;
  // If none of Part0 to Part9 is there, the loop ends at 10, which becomes slot 0.
  return slot % 10;
}

}  // namespace

void ActorReference::Awake() {
  // Outside the editor nothing is loaded here, and Run ends at once if the presets are missing.
  if (Application::Platform == Application::PlatformKind::Editor && !Tables::Contains(kPresets))
    IES::ParseDataFolder(Application::DataPath);
  Actor::OnChangeCamera(Camera::Main());
}

void ActorReference::Update() {
  // Set anew in each frame, so a changed speed works at once.
  TimeScaleSetter::SetTimeScale(TimeScaleSetter::TimeFactors::ActorStudio, speed);
  if (actor_ && !isPaused) actor_->Update_Animation(Time::deltaTime());
  DevPanel::Area({20, 20});
  for (const Check check : {Check::Build, Check::Attachment, Check::Animation, Check::Costume, Check::Hair}) {
    // Indexed by the value of Check, so the names must keep the order of the enum. Run has the
    // same list, to be changed along with this one.
    constexpr const char* kNames[] = {"Build", "Attachment", "Animation", "Costume", "Hair"};
    if (DevPanel::Button(kNames[static_cast<size_t>(check)], 24, {200, 44})) Begin(check);
  }
  if (DevPanel::Button(isPaused ? "Play" : "Pause", 24, {200, 44})) isPaused = !isPaused;
  if (DevPanel::Button("Stop", 24, {200, 44})) Stop();

  const auto camera = Camera::Main();
  if (!actor_ || !camera) return;
  const Vector2 place = camera->ToUi(actor_->Object().Position());
  const float width = Root::kHeight * Screen::Size().x / Screen::Size().y;
  // The camera's place counts from the middle of the screen with y upwards, the panel's from the
  // upper left corner with y downwards. Half the title's width is taken off to centre it.
  DevPanel::Area({width / 2 + place.x - DevPanel::SizeOf(title_, 24).x / 2, Root::kHeight / 2 - place.y + 20});
  DevPanel::Label(title_, 24);
  if (!state_.empty()) DevPanel::Label(state_, 24);
}

void ActorReference::Begin(Check check) {
  Stop();
  running_ = StartRoutine(Run(this, check));
}
// The routine ends before its actor is destroyed. The pause is lifted too, or the next check would
// wait before its first actor.
void ActorReference::Stop() {
  running_.Stop();
  if (actor_) actor_->Object().Destroy();
  isPaused = false;
}

// False if it isn't one of those that are wanted.
bool ActorReference::BuildActor(const IES::IESClass& row) {
  // A row needs all the columns named in containProperties; empty names there don't count, and an
  // empty list lets every row pass.
  if (std::ranges::any_of(containProperties, [&](const Str& column) { return !column.empty() && !row.ContainsKey(column); })) return false;
  actor_ = &GameObject::Create(row.ClassName()).AddComponent<Actor>();
  // Subscribed before the build begins, so that its end can't be missed. The callback captures
  // nothing and works on the actor it is handed.
  actor_->buildCallbacks.onControllerBuildFinish.SubscribeForever([](Actor& built) {
    built.ResetAnimationTrigger(Kv7AnimatorParameters::IDLE);
    built.ChangeAnimationParameter(Kv7AnimatorParameters::ISINTOWN, false);
    built.ChangeAnimationParameter(Kv7AnimatorParameters::IGNORETRANSITION, true);
    built.PlayAnimation("astd");
  });
  actor_->BuildActorViaPresetName(row.ClassName());
  // Clears the name of the last look, which belonged to the actor before.
  title_ = Format("[{0}] {1}", row.Category(), row.ClassName()), state_ = "";
  return true;
}

// Gathers what to show without touching the actor. Run calls the looks' functions after this
// method has returned, so they hold copies of names and slots, not references. An empty result
// means that the row has nothing for this check.
std::vector<ActorReference::Look> ActorReference::LooksOf(const IES::IESClass& row, Check check) const {
  std::vector<Look> looks;
  const Player player(row.ClassName());
  if (check == Check::Build) looks.push_back({"", [](Actor&) {}});
  // Animations in which the actor's controller differs from the usual one.
  const auto moves = Tables::Contains("AnimList") ? Tables::GetTable("AnimList") : nullptr;
  const auto own = moves ? moves->TryGet(row.GetStringOrDefault("Animator")) : nullptr;
  const auto usual = moves ? moves->TryGet("Kv7BaseAnimController") : nullptr;
  if (check == Check::Animation && own && usual)
    own->Foreach([&](Sym state, const IES::IESProperty& clip) {
      const Str name = state.Text();
      // The "length_" columns hold durations, not clips, and a clip that the usual controller has
      // as well needn't be seen again.
      if (name.view().starts_with("length_") || clip.GetString() == usual->GetStringOrDefault(name)) return;
      // The state "run" would take its time from "length_run"; if that isn't above zero, it is
      // shown for one second.
      const float seconds = static_cast<float>(own->GetOrDefault(Format("length_{0}", name)));
      looks.push_back({name, [name](Actor& actor) { actor.PlayAnimation(name); }, seconds > 0 ? seconds : 1});
    });
  if (check == Check::Costume) {
    using Row = Ptr<const IES::IESClass>;
    const IES::RowList jobs = RowsOf("Job", player.Job);
    for (const auto& costume : RowsOf("Item", "Costume")) {
      // One job of the player's category that can wear the costume is enough. If the category has
      // no jobs, every costume is passed over.
      if (std::ranges::none_of(jobs,
                               [&](const auto& job) { return ClientLib::Behaviors::ItemHelper::IsAvailableEquip(Row(costume), Row(job)); }))
        continue;
      Str model = costume->GetStringOrDefault("ModelPreset");
      // Without a common model, the column for gender and job is asked, such as
      // "ModelPreset_M_Fighter". In either text "{job}" then becomes "Fighter" and "{gender}"
      // becomes "M".
      if (model.empty()) model = costume->GetStringOrDefault(Format("ModelPreset_{0}_{1}", player.Gender, player.Job));
      model = Replace(Replace(model, "{job}", player.Job), "{gender}", player.Gender);
      if (!model.empty()) looks.push_back({model, [model, slot = BodySlot(row)](Actor& actor) { actor.ChangePart(slot, model); }});
    }
  }
  // The gender chooses the category of hair, so a preset whose name doesn't tell it gets no looks.
  if (check == Check::Hair && !player.Gender.empty()) {
    const IES::RowList hairs = RowsOf("CustomizeHair", player.Gender == "M" ? "Category_Male" : "Category_Female");
    for (const auto& hair : hairs) {
      const Str part = hair->GetStringOrDefault("Part"), color = hair->GetStringOrDefault("Color");
      if (part.empty()) continue;
      looks.push_back({hair->ClassName(), [part, color, slot = HairSlot(row)](Actor& actor) {
                         actor.ChangePart(slot, part);
                         actor.ChangeHairColor(color);
                       }});
    }
  }
  return looks;
}

// Each co_yield hands control back to the engine, and by the time it returns Stop or a button may
// have changed the members. So the pause and the actor are looked at again after waiting.
Routine<Wait> ActorReference::Run(Self self, Check check) {
  constexpr const char* kNames[] = {"Build", "Attachment", "Animation", "Costume", "Hair"};
  const char* name = kNames[static_cast<size_t>(check)];
  auto frame = Wait::Frame();
  if (check == Check::Attachment) co_return Log::Message("[Attachment] Not Existed");  // the program has no list of its models
  if (!Tables::Contains(kPresets)) co_return;
  const bool isOfPlayers = check == Check::Costume || check == Check::Hair;
  const IES::RowList rows = Tables::GetTable(kPresets)->Rows();
  size_t shown = 0;
  for (const auto& row : rows) {
    // Costumes and hair are for players' presets only, whatever targetCategories says. For the
    // other checks an empty targetCategories means all rows.
    const bool isMeant = isOfPlayers ? row->Category() == kPlayers
                                     : self->targetCategories.empty() || std::ranges::count(self->targetCategories, row->Category()) > 0;
    if (!isMeant) continue;
    while (self->isPaused) co_yield frame;
    if (!self->BuildActor(*row)) continue;
    const auto isLoading = [self] { return self->actor_ && self->actor_->IsInLoadingOperation(); };
    // Unscaled time keeps the limit at 15 real seconds at any speed. An actor that takes longer is
    // logged and its looks are still tried; one that has gone ends the wait.
    for (float waited = 0; waited < kLongest && isLoading(); waited += Time::unscaledDeltaTime()) co_yield frame;
    if (isLoading()) Log::Error(Format("[{0}] {1} doesn't come.", name, row->ClassName()));
    const std::vector<Look> looks = self->LooksOf(*row, check);
    for (const Look& look : looks) {
      while (self->IsHeld()) co_yield frame;
      if (!self->actor_) break;
      look.Show(*self->actor_);
      ++shown;
      self->state_ = look.Name;
      // A changed part may have to load first, so the look's seconds begin only after that.
      for (float waited = 0; waited < kLongest && isLoading(); waited += Time::unscaledDeltaTime()) co_yield frame;
      auto seen = Wait::Seconds(look.Seconds);
      co_yield seen;
    }
    while (self->isPaused) co_yield frame;
    // BuildActor overwrites actor_ without destroying the old one, which would otherwise stay in
    // the scene.
    if (self->actor_) self->actor_->Object().Destroy();
  }
  // Counts looks, not actors: rows that were built but had no looks still end here.
  if (shown == 0) co_return Log::Error(Format("[{0}] There was nothing to show.", name));
  Log::Message(Format("[{0}] Completed", name));
}
