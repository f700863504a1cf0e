/*
 * Shows the row that is edited as an actor in the scene, and takes pictures of it. BuildActor
 * dresses one shared actor in the edited fields, while BuildTarget puts up a second one by its
 * preset's name. Captures are routines that last several frames: they point the camera at a
 * picture and hide objects, and Release undoes both. They start only while Globals::actorEnable is
 * set, which the scene's own component does for as long as it lives. A capture of a whole category
 * loads its rows into the same shared row, so it replaces what was edited there.
 */
#include "frontend/tools/Studio.h"

#include <algorithm>
#include <filesystem>
#include <pugixml.hpp>

#include "base/DateTime.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "data/IES/DataFolder.h"
#include "data/IES/IESTableManager.h"
#include "engine/Application.h"
#include "engine/Assets/Scenes.h"
#include "engine/Curves.h"
#include "engine/Device/Files.h"
#include "engine/Device/Input.h"
#include "engine/Drawing/Meshes.h"
#include "engine/Log.h"
#include "engine/Ui/Layout.h"
#include "engine/Wait.h"
#include "frontend/actors/ReusableActorQueue.h"
#include "frontend/effects/ClientUtil.h"
#include "frontend/shell/ZelkorUtil.h"
#include "frontend/sound/RuntimeManager.h"

using namespace engine;
namespace Tables = IES::IESTableManager;

namespace ActorStudio {

// Its settings.

namespace {

constexpr char kConfig[] = "ActorStudioConfig.xml";

// An attribute that is missing has an empty text in pugixml, so it gives 0 just as one that is no
// number does.
float Number(const pugi::xml_attribute& text) {
  float value = 0;
  return TryParse(std::string_view(text.value()), value) ? value : 0;
}
// All attributes of it, under the one that is its key. The first one of each counts.
void AddType(OrderedMap<Str, Ref<IES::IESClass>>& types, const pugi::xml_node& node, const char* key) {
  const Str name = node.attribute(key).value();
  if (types.contains(name)) return;
  const auto row = types[name] = Ref<IES::IESClass>::New();
  for (const auto& attribute : node.attributes()) row->ReplaceProperty(attribute.name(), attribute.value());
}

}  // namespace

const Config& Config::Now() {
  static Config config;
  static std::filesystem::file_time_type read;
  std::error_code error;
  const auto written = std::filesystem::last_write_time(kConfig, error);
  // Without a file this gives what was read last, or an empty config at first. The time is
  // compared on each call, so callers can ask in every frame.
  if (error || written == read) return config;
  // Noted before the file is parsed: a broken file is then reported once, and not again until it
  // is written anew.
  read = written;
  pugi::xml_document document;
  if (const auto result = document.load_file(kConfig); !result) {
    Log::Error(Format("{0}: {1}", kConfig, result.description()));
    return config;
  }
  // The other members start empty, so event types and cameras that were taken out of the file are
  // gone after this.
  Config now{.Paths = config.Paths};  // what the file no longer says stays
  for (const auto& node : document.document_element()) {
    const std::string_view name = node.name();
    if (name == "Path")
      for (const auto& attribute : node.attributes()) now.Paths[attribute.name()] = attribute.value();
    if (name == "EventType") AddType(now.EventTypes, node, "Type");
    if (name == "SkillObjectEventType") AddType(now.SkillObjectEventTypes, node, "EventType");
    if (name == "Camera")
      now.Cameras.push_back({ZelkorUtil::ToVector3(node.attribute("Position").value()), Number(node.attribute("Angle")),
                             Number(node.attribute("FOV")), Number(node.attribute("OrthoSize")), node.attribute("SyncScene").as_bool()});
  }
  // The same static object is filled anew, so references to it stay good, but pointers into its
  // maps, as Paths.Find gives them, shouldn't be kept across another call.
  return config = now;
}

std::vector<Ptr<IES::IESClass>> PresetsOf(const Str& category) {
  std::vector<Ptr<IES::IESClass>> rows;
  if (Tables::Contains("ActorPresetList"))
    for (const auto& row : Tables::GetTable("ActorPresetList")->Rows())
      if (row->Category().view() == category.view()) rows.push_back(row);
  return rows;
}

void OpenEvents(const Str& table) {
  const Str* folder = Config::Now().Paths.Find("AnimEvent");
  if (!folder || folder->empty()) return;
  const Str file = Format("{0}/{1}.xml", *folder, table);
  if (Files::Exists(file)) return void(Tables::Parse(file));
  // Without a file an empty table is made, and it joins the others only if it could be saved. A
  // table in memory thus has a file behind it.
  const auto made = Ref<IES::IESTable>::New(table, file);
  if (made->Save()) Tables::AddTable(made);
}

// Its actors.

namespace {

// The actor hangs below a dummy that has the place and the turn. Whoever removes the actor must
// therefore destroy its parent, or the dummy stays behind.
Actor& Stand(const char* name, Vector3 place, float degrees) {
  GameObject& dummy = GameObject::Create(name);
  dummy.Position(ClientUtil::GetGroundPosition(place));
  dummy.LocalRotation = Quaternion::Euler(0, degrees, 0);
  Actor& stands = GameObject::Create("Actor", &dummy).AddComponent<Actor>();
  ReusableActorQueue::GetShadow(stands);
  // Subscribed for good and not for one build, since BuildActor dresses the same actor again and
  // again, and each build has to end in the same pose.
  stands.buildCallbacks.onBuildFinish.SubscribeForever([](Actor& built) {
    built.ResetAnimationTrigger(Kv7AnimatorParameters::IDLE);
    built.ChangeAnimationParameter(Kv7AnimatorParameters::ISINTOWN, false);
    built.ChangeAnimationParameter(Kv7AnimatorParameters::IGNORETRANSITION, true);
    built.PlayAnimation("std");
  });
  return stands;
}

// The keys around the 5 turn a flat actor as they lie: 2 is the front.
struct Turner final : Component {
  void Update() override {
    using enum ActorBuild::ActorDirection;
    constexpr std::pair<Key, ActorBuild::ActorDirection> kKeys[] = {{Key::D2, FRONT},     {Key::D1, FRONT_LEFT},  {Key::D4, LEFT},
                                                                    {Key::D7, BACK_LEFT}, {Key::D8, BACK},        {Key::D9, BACK_RIGHT},
                                                                    {Key::D6, RIGHT},     {Key::D3, FRONT_RIGHT}, {Key::D5, NUM}};
    // The first key of the list that went down wins, so two in one frame don't turn the actor
    // twice.
    for (const auto& [key, direction] : kKeys)
      if (actor && Keys::WentDown(key)) return void(actor->actorDirection = direction);
  }
};

}  // namespace

void BuildActor() {
  // Made once and then reused: the reference is empty at first, and again once the scene has
  // destroyed the actor.
  if (!actor) {
    actor = &Stand("ActorDummy", {}, 0);
    actor->Object().AddComponent<Turner>();
  }
  // What the actor wore goes first, so that nothing of the row before is left. While the new parts
  // load it is hidden, and CaptureAll relies on that when it waits for the actor to be visible.
  actor->Clear();
  Actor::OnChangeCamera(Camera::Main());
  actor->WearPreset(edited.Fields());
  if (actor->IsInLoadingOperation()) actor->HideActor();
  Scenes::FreeUnused();
}
void BuildTarget(const Str& presetName) {
  if (presetName.empty()) return;
  // Unlike the edited actor, this one is made anew each time, so the old one goes first, together
  // with its dummy.
  if (target) target->Object().Parent()->Destroy();
  // Five units along z, and turned by half a circle, so that it looks back at the origin.
  target = &Stand("TargetDummy", {0, 0, 5}, 180);
  Actor::OnChangeCamera(Camera::Main());
  target->BuildActorViaPresetName(presetName);
}

namespace {

// The studio is on as long as its scene is there.
struct ActorStudioInitialize final : Component {
  void Awake() override {
    Globals::actorEnable = true;
    // The tables outlast the scene, so a second visit finds them and doesn't parse the folder
    // again.
    if (!Tables::Contains("ActorPresetList")) IES::ParseDataFolder(Application::DataPath);
  }
  void OnDestroy() override {
    Globals::actorEnable = false;
    // Either may be empty, for instance if no target was asked for.
    for (const auto& each : {actor, target})
      if (each) each->Object().Parent()->Destroy();
    Scenes::FreeUnused();
  }
};
LAYOUT_CLASS(ActorStudioInitialize);

// Hears as if it looked at the origin.
struct ListenerAutoRotator final : Component {
  void Update() override {
    const Vector3 place = Object().Position();
    // At the origin itself there is no direction to look in, so the rotation stays. From (0, 0, 5)
    // it looks along (0, 0, -5).
    if (!(place == Vector3())) Object().Rotation(LookAlong(place * -1));
    if (PELBRINZelkor::RuntimeManager::IsInitialized()) PELBRINZelkor::RuntimeManager::SetListenerLocation(0, Object());
  }
};
LAYOUT_CLASS(ListenerAutoRotator);

}  // namespace
}  // namespace ActorStudio

// Pictures.

using namespace ActorStudio;
LAYOUT_CLASS(ActorStudioCaptureScreen);

void ActorStudioCaptureScreen::Awake() {
  constexpr Color kBackground{.2f, .23f, .3f, 1};
  camera_ = Object().GetComponent<Camera>();
  // A camera that the object already has keeps its own settings and its rotation; the values below
  // are for a new one.
  if (camera_) return;
  camera_ = &Object().AddComponent<Camera>();
  camera_->IsMain = true;
  camera_->Degrees = 30;
  camera_->Background = kBackground;
  // It stands before the actor, which looks here.
  Object().Rotation(Quaternion::Euler(0, 180, 0));
}

bool ActorStudioCaptureScreen::IsWanted(const Str& name) const {
  // Compares in lower case on both sides. No include filter lets every name in, and an exclude
  // filter outweighs an include: with "wolf" wanted and "boss" not, "Wolf_Boss" is left out.
  const auto holds = [lower = ToLower(name)](const Str& text) { return Contains(lower, ToLower(text)); };
  return (includeFilters.empty() || std::ranges::any_of(includeFilters, holds)) && std::ranges::none_of(excludeFilters, holds);
}
Str ActorStudioCaptureScreen::FileName() const {
  const auto row = edited.Row();
  // Without a row the time serves as the name. With the folder "out", the prefix "a_" and the row
  // "Wolf" it is "out/a_Wolf.png".
  return Format("{0}/{1}{2}.png", basePath, prefix, row ? row->ClassName() : Str(Format("{0:yyyyMMdd_HHmmss}", DateTime::Now())));
}

void ActorStudioCaptureScreen::CaptureActor() {
  if (!Globals::actorEnable) return;
  // One capture at a time: the older one may still hold the camera and hidden objects, and Stop
  // gives them back before the new one takes them.
  Stop();
  capture_ = StartRoutine(Capture(this, FileName()));
}
void ActorStudioCaptureScreen::CaptureTargetActors() {
  if (!Globals::actorEnable) return;
  Stop();
  capture_ = StartRoutine(CaptureAll(this));
}
void ActorStudioCaptureScreen::Stop() {
  capture_.Stop();
  Release();
}
void ActorStudioCaptureScreen::Release() {
  // Also runs when nothing was captured and when the component is destroyed, so the camera may be
  // missing here.
  if (camera_) camera_->Target = nullptr, camera_->Background.a = 1;
  Hide(false);
}
void ActorStudioCaptureScreen::Hide(bool isHidden) {
  if (!isHidden) {
    // The list is emptied as it is taken, so a second call does nothing. An object may have been
    // destroyed since it was hidden.
    for (const auto& each : std::exchange(hidden_, {}))
      if (each) each->Enabled(true);
  } else if (hideObject) {
    // Only those that were on are noted, so what was off before the picture stays off after it.
    for (Renderer* each : hideObject->GetComponentsBelow<Renderer>())
      if (each->Enabled()) each->Enabled(false), hidden_.push_back(each);
  }
}

Routine<Wait> ActorStudioCaptureScreen::Capture(Self self, Str file) {
  const auto picture = Ref<Picture>::New(self->width, self->height);
  self->camera_->Target = picture;
  // With an alpha of 0 the background is see-through in the picture; Release sets it to 1 again.
  self->camera_->Background.a = 0;
  self->Hide(true);
  auto untilDrawn = Wait::Drawn();
  co_yield untilDrawn;
  // The component may have been destroyed during the wait. Its OnDestroy has then released the
  // camera already.
  if (!self) co_return;
  // Before the file is written, so that the scene is back whether or not that succeeds. The
  // picture is held here and doesn't need the camera any more.
  self->Release();
  if (Files::Write(file, picture->ToPng())) Log::Message(Format("[Screenshot] {0}", file));
}
Routine<Wait> ActorStudioCaptureScreen::CaptureAll(Self self) {
  constexpr float kLongest = 15;  // seconds
  auto frame = Wait::Frame();
  // The list is made once, so a change of the category during the run doesn't affect it.
  const auto rows = PresetsOf(self->category);
  for (const auto& row : rows) {
    if (!self->IsWanted(row->ClassName())) continue;
    edited.Load(row);
    BuildActor();
    const auto isThere = [] { return actor && !actor->IsInLoadingOperation() && actor->IsVisible(); };
    // Counts real time, so a game that is slowed or paused doesn't stretch the wait. At 60 frames
    // a second it gives up after about 900 frames.
    for (float waited = 0; waited < kLongest && !isThere(); waited += Time::unscaledDeltaTime()) co_yield frame;
    // Asked again because the loop also ends when the time is up. One actor that fails is skipped,
    // and the rest still get their pictures.
    if (!isThere()) {
      Log::Error(Format("[Screenshot] {0} can't be shown.", row->ClassName()));
      continue;
    }
    actor->EnableBlink(false);
    // One more frame, so that the blinking is off in what is drawn next.
    co_yield frame;
    // Steps through the single capture by hand and hands its waits on, so the next row is loaded
    // only after this one's file was tried. FileName takes the name from the row that was just
    // loaded.
    for (auto capture = Capture(self, self->FileName()); capture.Next();) {
      auto wait = capture.Current();
      co_yield wait;
    }
  }
}
