// Modules that try scripts on test characters and log what fails: each buff, the skills of fellows and of jobs, each
// skill object. For an engine that checks its data: the game's own runs without them.
#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "base/Event.h"
#include "base/Str.h"
#include "zone/Contracts/IServerModule.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {
class FieldMap;
class GameEngine;
class SkillInstance;
}  // namespace ZoneServerLib

namespace ZoneServerLib::Modules::ScriptValidator {

class RunValidator : public IServerModule {
 public:
  void OnAdded(GameEngine& engine) override;
  virtual void EngineOnAfterInit() = 0;

 protected:
  // A character that tries its skills one after the other.
  struct Tester {
    Str Name;
    int32_t Handle = 0;
    std::vector<Str> Skills;
    size_t Index = 0;
  };

  // False if it must be called again in the next frame.
  virtual bool InitTargetInfo(FieldMap& map) = 0;
  virtual void Step(FieldMap& map, FieldObject& target) = 0;
  virtual bool NeedsClient() const { return true; }

  void OpenMap(int32_t zoneId);
  // The target of all buffs and skills. Null if there is no such NPC.
  Ptr<FieldObject> CreateTarget(FieldMap& map, double place, bool isStrong);
  static Ptr<FieldObject> Summon(FieldMap& map, FieldObject& target, Vec2 position, int32_t jobClassId, int32_t stanceClassId,
                                 const Str& faction = {});
  // A new skill of the user's, aimed at the target. Null if there is no such skill.
  std::shared_ptr<SkillInstance> GiveSkill(FieldObject& user, FieldObject& target, std::string_view skillName) const;
  static void ReleaseCharge(FieldObject& user);

  std::weak_ptr<FieldMap> map_;
  bool isDone_ = false;

 private:
  void EngineOnAfterUpdate(double elapsedSeconds);

  GameEngine* engine_ = nullptr;
  Subscription afterInit_, afterUpdate_;
  int32_t target_ = 0;
  double totalTime_ = 0;
  bool isReady_ = false;
};

class BuffScriptValidator final : public RunValidator {
 public:
  void EngineOnAfterInit() override;

 private:
  bool InitTargetInfo(FieldMap& map) override;
  void Step(FieldMap& map, FieldObject& target) override;

  std::vector<Str> buffNames_;  // one for each script
  size_t index_ = 0;
};

class FellowSkillScriptValidator final : public RunValidator {
 public:
  void EngineOnAfterInit() override { OpenMap(40012); }

 private:
  bool InitTargetInfo(FieldMap& map) override;
  void Step(FieldMap& map, FieldObject& target) override;

  std::vector<Tester> fellows_;
};

class PcSkillScriptValidator final : public RunValidator {
 public:
  void EngineOnAfterInit() override { OpenMap(40011); }

 private:
  bool InitTargetInfo(FieldMap& map) override;
  void Step(FieldMap& map, FieldObject& target) override;

  std::vector<Tester> jobs_;
};

class SkillObjectScriptValidator final : public RunValidator {
 public:
  void EngineOnAfterInit() override;

 private:
  bool InitTargetInfo(FieldMap& map) override;
  void Step(FieldMap& map, FieldObject& target) override;
  bool NeedsClient() const override { return false; }

  std::deque<std::pair<Str, Str>> skills_;  // with their skill objects
  int32_t user_ = 0, index_ = 0;
};

}  // namespace ZoneServerLib::Modules::ScriptValidator
