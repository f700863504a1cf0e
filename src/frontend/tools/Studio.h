// The studio for actors: what it shows is the row that is edited. Windows for it can be built upon this; its scene is "ActorStudio".
#pragma once

#include <ctime>
#include <vector>

#include "base/OrderedMap.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Picture.h"
#include "frontend/actors/Actor.h"
#include "frontend/tools/ActorStudio.h"
#include "frontend/tools/EditorActorInfo.h"

namespace ActorStudio {

// What the file "ActorStudioConfig.xml" says, in the folder from which the program was started.
struct Config {
  struct CameraSetting {
    engine::Vector3 position;
    float angle = 0, fov = 0, orthoSize = 0;
    bool syncScene = false;
  };
  // Folders and files, by the attributes of "Path": "AnimEvent", "ExportRoot" ...
  OrderedMap<Str, Str> Paths;
  OrderedMap<Str, Ref<IES::IESClass>> EventTypes, SkillObjectEventTypes;
  std::vector<CameraSetting> Cameras;

  // Read again once the file has changed. A file that can't be read changes nothing, and the log tells of it.
  static const Config& Now();
};

inline EditorActorInfo edited;
inline engine::Live<Actor> actor, target;

// All rows of a category; "" has those that are in none.
std::vector<Ptr<IES::IESClass>> PresetsOf(const Str& category);
// The edited row's actor, at the origin.
void BuildActor();
// Another actor, which faces it.
void BuildTarget(const Str& presetName);

}  // namespace ActorStudio

// Pictures of what its camera sees: of the actor that is there, or one after the other of a category.
class ActorStudioCaptureScreen final : public engine::Component {
 public:
  int32_t width = 320, height = 360;
  Str prefix = "", category = "Fellow", basePath = "";  // of the files: the last one is their folder
  engine::Live<engine::GameObject> hideObject;          // with all below it, while a picture is taken
  std::vector<Str> includeFilters, excludeFilters;      // texts that names must or mustn't hold

  void CaptureActor();
  void CaptureTargetActors();
  void Stop();
  bool IsRunning() const { return capture_.IsRunning(); }

 private:
  using Self = engine::Live<ActorStudioCaptureScreen>;
  void Awake() override;
  void OnDestroy() override { Release(); }
  bool IsWanted(const Str& name) const;
  Str FileName() const;
  void Release();
  void Hide(bool isHidden);
  static Routine<engine::Wait> Capture(Self self, Str file);
  static Routine<engine::Wait> CaptureAll(Self self);

  engine::Live<engine::Camera> camera_;
  std::vector<engine::Live<engine::Renderer>> hidden_;
  engine::RoutineHandle capture_;
};
