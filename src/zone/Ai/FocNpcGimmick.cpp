/*
 * Builds an NPC's gimmicks from the names in its NpcGimmick property and passes events on to them.
 * Init looks up each name's row, makes the object for its type and keeps those that initialize.
 * From then on each update reaches every gimmick kept. Entering a map subscribes to its arrivals
 * and departures if a gimmick wants them, and leaving ends the subscriptions and calls Destroy.
 */
#include "zone/Ai/FocNpcGimmick.h"

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "zone/Ai/NpcGimmicks.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components {

using namespace NpcGimmick::Logic;

static constexpr char m_logger[] = "FocNpcGimmick";

FocNpcGimmick::FocNpcGimmick() = default;
// Defined here because destroying the list's unique_ptrs needs the complete Gimmick, which the
// header only declares.
FocNpcGimmick::~FocNpcGimmick() = default;

std::unique_ptr<Gimmick> FocNpcGimmick::CreateGimmick(std::string_view gimmickType) {
  // The match is exact, so "Buff" would give null.
  if (gimmickType == "buff") return std::make_unique<BuffGimmick>();
  if (gimmickType == "summon") return std::make_unique<SummonGimmick>();
  if (gimmickType == "timer") return std::make_unique<TimerGimmick>();
  return nullptr;
}

void FocNpcGimmick::Init() {
  isTargetEvent_ = false;
  for (const Str& name : Util::StringParserNew::ToStringArraySafe(Parent()->GetStringOrDefault("NpcGimmick"))) {
    const auto row = IES::IESTableManager::GetClass("NpcGimmick", name);
    if (!row) {
      Logger::Log::Error(m_logger, "NpcGimmick.xml에 ClassName({0})이 없습니다. 데이터 확인 필요. There is no such NpcGimmick.", name);
      continue;
    }
    const Str type = row->GetStringOrDefault("GimmickType");
    auto gimmick = CreateGimmick(type);
    if (!gimmick) {
      Logger::Log::Error(m_logger, "ClassName({0}).GimmickType({1})은 구현되지 않음. 데이터 확인 필요. No code has this GimmickType.", name,
                         type);
      continue;
    }
    try {
      // False leaves the gimmick out with no log line from here; an exception is logged below.
      if (!gimmick->Init(Parent(), row)) continue;
    } catch (const std::exception& error) {
      Logger::Log::Error(m_logger, "{0}: {1}", name, error.what());
      continue;
    }
    // Counted only after a successful Init, so a gimmick left out can't cause a subscription.
    isTargetEvent_ |= gimmick->IsTargetEvent();
    m_npcGimmickList.push_back(std::move(gimmick));
  }
}

void FocNpcGimmick::OnUpdate(double elapsedTime) {
  for (const auto& gimmick : m_npcGimmickList) gimmick->Update(Parent());
}

void FocNpcGimmick::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (msgId == ServerMsg::enteredMap) {
    Parent()->Set("CreatedTime", GetEngine()->Timestamp());
    if (!isTargetEvent_) return;
    // Skill objects aren't reported.
    const auto tell = [this](void (Gimmick::*hear)(Ptr<FieldObject>, Ptr<FieldObject>)) {
      // The member pointer selects the handler, so both events share one filter. Once subscribed,
      // every gimmick in the list is told, even one that doesn't ask for target events.
      return [this, hear](Ptr<FieldObject> target) {
        if (target->HasTag(EFOTag::FieldSkill) || !Parent()) return;
        for (const auto& gimmick : m_npcGimmickList) (gimmick.get()->*hear)(Parent(), target);
      };
    };
    entered_ = Parent()->CurrentMap()->FieldObjectEntered.Subscribe(tell(&Gimmick::TargetEnteredMap));
    left_ = Parent()->CurrentMap()->FieldObjectLeave.Subscribe(tell(&Gimmick::TargetLeaveMap));
  } else if (msgId == ServerMsg::leavingmap) {
    // The subscriptions go first, so nothing that happens during Destroy is reported to the
    // gimmicks. They stay in the list afterwards.
    entered_ = Subscription();
    left_ = Subscription();
    for (const auto& gimmick : m_npcGimmickList) gimmick->Destroy(Parent());
  }
}

}  // namespace ZoneServerLib::Components
