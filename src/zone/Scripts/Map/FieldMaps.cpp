// The scripts of field maps: buffs for whoever is there, war between players, and field bosses.
#include "base/Format.h"
#include "base/Numbers.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Contracts/FieldBossData.h"
#include "zone/Contracts/IFieldChar.h"
#include "zone/Contracts/IFieldMap.h"
#include "zone/Contracts/IGameEngine.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Contracts/Scripting/IFieldMapScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Scripting/FieldMapExtensions.h"
#include "zone/Scripting/ScriptUtil.h"

#define FIELD_MAP(Name, ...) SCRIPT_CLASS(FieldMapCommon, Name, __VA_ARGS__)

namespace ZoneServerLib::Scripting::Maps {
namespace {

struct FieldMapCommon : IFieldMapScript {
  Dict<Str, int32_t> fieldBuffList{empty};  // levels by name

  void OnCreate(Ptr<IFieldMap> self) override {
    if (self->ContainsKey("FieldBuffName")) fieldBuffList = GetStringIntDictionary(*self, "FieldBuffName");
  }
  void OnEnter(Ptr<IFieldMap>, Ptr<IFieldObject> player) override {
    const auto user = player->AsFieldChar();
    if (!user) return;
    for (const auto& [name, level] : fieldBuffList)
      if (!user->HasBuff(name)) BuffHelper::AddWithApply(user, name, {.buffLevel = level, .applyType = "Force"});
  }
  void OnLeave(Ptr<IFieldMap>, Ptr<IFieldObject> player) override {
    const auto user = player->AsFieldChar();
    if (!user) return;
    for (const auto& [name, level] : fieldBuffList)
      if (user->HasBuff(name)) BuffHelper::TryRemove(user, name);
  }
};

FIELD_MAP(FieldMap){};

FIELD_MAP(PvpZone){void OnEnter(Ptr<IFieldMap> self, Ptr<IFieldObject> player) override{FieldMapCommon::OnEnter(self, player);
player->Faction("PVP");
}  // namespace
void OnLeave(Ptr<IFieldMap> self, Ptr<IFieldObject> player) override {
  FieldMapCommon::OnLeave(self, player);
  player->Faction("Law");
}
};  // namespace ZoneServerLib::Scripting::Maps

// Enough special monsters killed bring the boss, who leaves again if nobody kills him in time.
FIELD_MAP(FieldBossEnableMap) {
  Str _fieldBossName = "";
  int32_t _fieldBossLevel = 1;
  Vec2 _fieldBossPosition;
  double _timeLimit = 0;
  bool _bossGenerated = false;
  int32_t _bossHandle = 0, _fieldBossClassId = 0;
  Str _noticeMessage = "";

  void OnCreate(Ptr<IFieldMap> self) override {
    FieldMapCommon::OnCreate(self);
    FieldBossData& boss = *self->FieldBossInfo();
    if (!boss.FieldBossEnable) return;
    const auto row = IES::IESTableManager::GetClass("FieldBossSPK", self->ClassName());
    if (!row) {
      Logger::Log::Error("FieldBossEnableMap", "not found spkData : {0}", self->ClassName());
      return;
    }
    _fieldBossName = row->GetStringOrDefault("FieldBossName");
    _fieldBossLevel = row->GetIntOrDefault("FieldBossLevel", 1);
    _fieldBossPosition = GetVec2(*row, "FieldBossPosition");
    _timeLimit = row->GetOrDefault("TimeLimit");
    boss.WaitTime = row->GetOrDefault("SPKWaitTime");
    boss.SPKMaxCountPhase = GetIntArrayOrDefault(*row, "SPKMaxCount");
    const auto maxPhase = IES::IESTableManager::GetClass("FieldBossSPK", "MaxPhase");
    boss.MaxPhase = maxPhase ? maxPhase->GetIntOrDefault("Value", 5) : 5;
    Reset(*self);
    FieldMapExtensions::AddSPKPacketProperty(*self);
  }

  void OnUpdate(Ptr<IFieldMap> self, double) override {
    if (!IsActive(*self)) return;
    FieldBossData& boss = *self->FieldBossInfo();
    const double now = self->GetEngine()->Timestamp();
    if (!boss.SPKCountCheckReady) {
      if (now < boss.LastKillTime + boss.WaitTime) return;
      boss.SPKCountCheckReady = true;
      FieldMapExtensions::SetSPKPhase(*self, 1, true);
    } else if (!_bossGenerated) {
      if (boss.SPKPhase < boss.MaxPhase)
        FieldMapExtensions::NextSPKPhase(*self);
      else
        CreateBoss(*self);
    } else if (boss.Kill) {
      Reset(*self);
    } else if (now > boss.LastGenTime + _timeLimit) {
      EndTime(*self);
      Reset(*self);
    }
  }

  void OnEnter(Ptr<IFieldMap> self, Ptr<IFieldObject> player) override {
    FieldMapCommon::OnEnter(self, player);
    if (!IsActive(*self)) return;
    const int32_t phase = self->FieldBossInfo()->SPKPhase;
    if (phase == 5 && !_noticeMessage.empty())
      NoticeHelper::SendNotice_Me(player, "FieldBoss_5", {_noticeMessage});
    else if (phase == 4)
      NoticeHelper::SendNotice_Me(player, "FieldBoss_Phase4");
  }

 private:
  // The boss is an affair of the zone servers.
  static bool IsActive(IFieldMap & self) { return !self.GetEngine()->IsLocal() && self.FieldBossInfo()->FieldBossEnable; }

  void Reset(IFieldMap & self) {
    _bossGenerated = false;
    _bossHandle = 0;
    FieldMapExtensions::ResetSPKPhase(self);
  }

  void CreateBoss(IFieldMap & self) {
    const auto boss = ScriptLib::Util::CreateNPC(self, _fieldBossName, _fieldBossPosition, 0, _fieldBossLevel);
    if (!boss) return;  // the next update tries again
    _fieldBossClassId = boss->ClassId();
    _noticeMessage = Format("[Npc:{0}]", _fieldBossClassId);
    _bossHandle = boss->Handle();
    _bossGenerated = true;
    FieldMapExtensions::SetSPKLastGenTime(self);
    NoticeHelper::SendNoticeBroadcast(&self, "FieldBoss_5", {_noticeMessage});
  }

  void EndTime(IFieldMap & self) {
    const auto boss = self.GetFieldObject(_bossHandle);
    if (!boss) return;
    FieldBossTimeOverMessage message;
    message.elapsedTimeSec = static_cast<int64_t>(_timeLimit);
    message.RemainHp = ToInt(boss->HP());
    message.fieldBossHandle = _bossHandle;
    message.fieldBossId = _fieldBossClassId;
    message.fieldBossLevel = _fieldBossLevel;
    message.fieldBossPosX = static_cast<float>(boss->Position().X);
    message.fieldBossPosY = static_cast<float>(boss->Position().Y);
    boss->Suicide();
    self.HandleMsg(FieldMapMsg::fieldbossTimeOver, &message);
  }
};

}  // namespace
}  // namespace ZoneServerLib::Scripting::Maps
