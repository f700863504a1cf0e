#include "zone/Combat/FocAggro.h"

#include <algorithm>

#include "rules/GameCommon/Battle.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Combat/FindOnMap.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Contracts/Scripting/INpcScript.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFellow.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

using AI::Component::TargetInfo;

namespace {

const Sym kResetDistance{"AggroResetDistance"}, kIgnoreDistance{"AggroIgnoreDistance"};

// A distance of 0 sets no limit.
bool IsBeyond(FieldObject& fo, FieldObject& other, int32_t distance) {
  return distance != 0 && fo.Position().SqrDistanceTo(other.Position()) > static_cast<double>(distance) * distance;
}

}  // namespace

// The aggro table that players were sent last.
struct FocAggro::Shown {
  Packet::Message::PKS_ZC_FIELDOBJECT_AGGRO_TABLE Packet;
  double CheckedAt = -1;               // the frame in which the packet was made
  OrderedMap<int32_t, double> SentAt;  // by player, since the table has changed
};

FocAggro::FocAggro() = default;
FocAggro::~FocAggro() = default;

TargetInfo& FocAggro::GetTargetInfo(int32_t handle) {
  const auto [info, isNew] = m_targetInfos.TryAdd(handle, nullptr);
  if (isNew) *info = std::make_unique<TargetInfo>(handle);
  return **info;
}

void FocAggro::RecordTakenDamage(double timestamp, int32_t attackerHandle, double damage, double aggroValue) {
  TargetInfo& info = GetTargetInfo(attackerHandle);
  info.damageTaken = {damage, timestamp, info.damageTaken.total + damage};
  AddAggro(attackerHandle, aggroValue + 1);
}
void FocAggro::RecordHitting(double timestamp, int32_t handle, double damage) {
  TargetInfo& info = GetTargetInfo(handle);
  info.damage = {damage, timestamp, info.damage.total + damage};
  AddAggro(handle, 1);
}

Ptr<FieldObject> FocAggro::FindHated(int32_t handle) {
  const auto fo = FindOnMap(*Parent(), handle);
  return fo && !fo->IgnoreAggro() ? fo : nullptr;
}

void FocAggro::AddAggro(int32_t handle, double amount) {
  if (!FindHated(handle)) return;
  GetTargetInfo(handle).aggro += amount;
  FieldObject& fo = *Parent();
  const bool isPlayer = fo.HasTag(EFOTag::PC);
  if (auto fellows = isPlayer ? fo.FellowInventory() : nullptr) {
    const auto share = [&](int32_t fellow) {
      if (const auto found = FindOnMap(fo, fellow)) found->AddAggro(handle, amount);
    };
    if (fellows->Equipped()) share(fellows->EquipFellowHandle());
    for (int32_t fellow : fellows->TmpFellowHandles()) share(fellow);
  }
  if (auto* script = dynamic_cast<Scripting::INpcScript*>(fo.ScriptClass().get())) script->OnAddAggro(handle, amount);
  if (isPlayer) return;

  auto battle = fo.Battle();
  if (!battle) return;
  const auto before = battle->ChaseTarget();
  const int32_t previous = before ? before->Handle() : 0;
  const auto target = FindOnMap(fo, GetMaxAggroHandle());
  battle->ChaseTarget(target);
  if (!target || !target->HasTag(EFOTag::PC) || target->Handle() == previous || !target->Client()) return;
  Packet::Message::PKS_ZC_FIELDOBJECT_UISPRITEEMOTION packet;
  packet.Handle = fo.Handle();
  packet.ClassId = 1;
  target->Client()->SendPacket(packet);
}

void FocAggro::SetAggro(int32_t handle, double val) {
  if (FindHated(handle)) GetTargetInfo(handle).aggro = val;
}
double FocAggro::GetAggro(int32_t handle) { return GetTargetInfo(handle).aggro; }
void FocAggro::DecayAggro(int32_t handle, double amount) {
  if (FindHated(handle)) GetTargetInfo(handle);
}

double FocAggro::GetMaxAggro() {
  double most = 0;
  for (const auto& [handle, info] : m_targetInfos) most = std::max(most, info->aggro);
  return most;
}
double FocAggro::GetMinAggro() {
  double least = 99999;
  for (const auto& [handle, info] : m_targetInfos) least = std::min(least, info->aggro);
  return least;
}
bool FocAggro::AnyAggroBiggerThan(int32_t tolerance) {
  RemoveTargetInvalid();
  for (const auto& [handle, info] : m_targetInfos)
    if (info->aggro > tolerance) return true;
  return false;
}

int32_t FocAggro::GetMaxAggroHandle() {
  RemoveTargetInvalid();
  double most = 0;
  int32_t found = 0;
  for (const auto& [handle, info] : m_targetInfos) {
    if (!info->isAbleTargeting || !(info->aggro > most)) continue;
    const auto fo = FindOnMap(*Parent(), handle);
    if (fo && fo->IsAlive()) most = info->aggro, found = handle;
  }
  return found;
}
int32_t FocAggro::GetMinAggroHandle() {
  RemoveTargetInvalid();
  const TargetInfo* least = nullptr;
  for (const auto& [handle, info] : m_targetInfos)
    if (info->isAbleTargeting && (!least || info->aggro <= least->aggro)) least = info.get();
  return least ? least->handle : 0;
}
Ptr<FieldObject> FocAggro::GetHighestAggroTarget() { return FindOnMap(*Parent(), GetMaxAggroHandle()); }

void FocAggro::ResetAggro() {
  for (const auto& [handle, info] : m_targetInfos) info->aggro = 0;
}
void FocAggro::ClearAggro() { m_targetInfos.clear(); }
void FocAggro::RemoveAggro(int32_t handle, bool msg) {
  m_targetInfos.Remove(handle);
  auto battle = Parent()->Battle();
  if (m_targetInfos.empty() && battle && !Parent()->HasTag(EFOTag::PC)) battle->ChaseTarget(nullptr);
}

Seq<Ptr<TargetInfo>> FocAggro::GetTargetInfos() {
  Seq<Ptr<TargetInfo>> infos{empty};
  for (const auto& [handle, info] : m_targetInfos) infos.Add(info.get());
  return infos;
}
Seq<GameCommon::HandleWithCost> FocAggro::CandidatesForNextAggroTargets() { return candidates_; }
void FocAggro::CandidatesForNextAggroTargets(const Seq<GameCommon::HandleWithCost>& value) { candidates_ = value; }
int32_t FocAggro::MaxAggroCount() { return 10; }

Seq<Ptr<FieldObject>> FocAggro::GetWhoAreTargetingMe() {
  if (!knowsWhoAreTargetingMe_) {
    knowsWhoAreTargetingMe_ = true;
    whoAreTargetingMe_.clear();
    for (const auto& [handle, info] : m_targetInfos) {
      const auto fo = FindOnMap(*Parent(), handle);
      const auto battle = fo ? fo->Battle() : nullptr;
      if (battle && battle->ChaseTargetHandle == Parent()->Handle()) whoAreTargetingMe_.push_back(handle);
    }
  }
  Seq<Ptr<FieldObject>> found{empty};
  for (int32_t handle : whoAreTargetingMe_)
    if (const auto fo = FindOnMap(*Parent(), handle)) found.Add(fo);
  return found;
}

bool FocAggro::IsInvalid(TargetInfo& info, Limits limits) {
  FieldObject& owner = *Parent();
  const auto fo = FindOnMap(owner, info.handle);
  if (!fo) return true;
  info.isAlive = fo->IsAlive();
  info.isAbleTargeting = limits.ignore == 0 || !(fo->IgnoreTargeting() || IsBeyond(owner, *fo, limits.ignore));
  if (info.aggro == 0 || fo->IsWatchingMovie()) return true;
  // A fellow stays as long as its player does.
  if (auto fellow = fo->Fellow(); fellow && fellow->OwnerHandle() != fo->Handle()) {
    const auto player = FindOnMap(owner, fellow->OwnerHandle());
    return player && player->IsWatchingMovie();
  }
  return IsBeyond(owner, *fo, limits.reset);
}

void FocAggro::RemoveTargetInvalid() {
  if (isCheckInvalid_ || m_targetInfos.empty()) return;
  isCheckInvalid_ = true;
  const Limits limits{Parent()->GetIntOrDefault(kResetDistance), Parent()->GetIntOrDefault(kIgnoreDistance)};
  std::vector<int32_t> invalid;
  for (const auto& [handle, info] : m_targetInfos)
    if (IsInvalid(*info, limits)) invalid.push_back(handle);
  for (int32_t handle : invalid) RemoveAggro(handle);
}

// Dead objects stay in the table, but with a little less than the highest aggro of a living one.
void FocAggro::Rebalance() {
  double most = 0;
  std::vector<TargetInfo*> dead;
  for (const auto& [handle, info] : m_targetInfos) {
    if (info->isAlive) {
      most = std::max(most, info->aggro);
    } else {
      dead.push_back(info.get());
    }
  }
  if (most == 0) return m_targetInfos.clear();
  for (TargetInfo* info : dead) info->aggro = std::max(0.0, most - 1);
}

void FocAggro::OnUpdate(double elapsedTime) {
  isCheckInvalid_ = knowsWhoAreTargetingMe_ = false;
  if (!m_targetInfos.empty()) {
    RemoveTargetInvalid();
    Rebalance();
  }
  if (AggroTableDebugMode) SendDebugTables();
}

void FocAggro::SendDebugTables() {
  constexpr double kRange = 20;
  const auto map = Parent()->CurrentMap();
  if (!map) return;
  const auto players = map->EnumeratePC(Parent()->Position(), kRange);
  if (players.empty()) return;
  for (const auto fc : map->EnumerateFC(Parent()->Position(), kRange))
    if (auto aggro = fc->AggroTable()) aggro->ShowTable(players);
}

// Called in every frame by every character nearby.
void FocAggro::ShowTable(const Seq<Ptr<FieldObject>>& players) {
  constexpr double kPause = 1;
  const double now = GetEngine()->Timestamp();
  if (!shown_) shown_ = std::make_unique<Shown>();
  if (Util::IsApart(now - std::exchange(shown_->CheckedAt, now))) {
    Dict<int32_t, double> table{empty};
    for (const auto& [handle, info] : m_targetInfos) table.Set(handle, info->aggro);
    if (table != shown_->Packet.AggroTable) shown_->SentAt.clear();
    shown_->Packet.Handle = Parent()->Handle();
    shown_->Packet.AggroTable = table;
  }
  for (const auto player : players) {
    if (!player->Client()) continue;
    const auto [sentAt, isNew] = shown_->SentAt.TryAdd(player->Handle(), now);
    if (!isNew && now < *sentAt + kPause) continue;
    *sentAt = now;
    player->Client()->SendPacket(shown_->Packet);
  }
}

}  // namespace ZoneServerLib::Components::Basic
