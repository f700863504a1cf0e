/*
 * Keeps a family's kupoles and the equipped one, and reports changes to the client and the
 * persistency service. Equip and UnEquip take effect at once through Change, which records them;
 * OnUpdate later calls ConfirmEquip to ask the service. confirmedVidaruId_ holds the last
 * equipment loaded or accepted, and Refused goes back to it. Load and Update change the list,
 * queue the records in news_ and recompute the possession bonus. Answers arrive later, so a
 * request number and equipmentChanged_ tell whether the player has chosen again since.
 */
#include "zone/Items/FocFamilyVidarus.h"

#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "services/WebGameService/Commands.h"
#include "services/WebGameService/StoredFamily.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Contracts/Scripting/IVidaruScript.h"
#include "zone/Engine/Client.h"
#include "zone/Items/VidaruInstance.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Family {

using namespace Packet::Message;
using enum PKS_ZC_VIDARU_EQUIP_RESULT::Result;

static constexpr std::string_view kLogger = "FocFamilyVidarus";

FocFamilyVidarus::FocFamilyVidarus() : possession_("VidaruInventory") {}
FocFamilyVidarus::~FocFamilyVidarus() = default;

void FocFamilyVidarus::OnAdded() { possession_.Attach(*Parent()); }
void FocFamilyVidarus::OnDispose() {
  equipped_.reset();
  vidarus_.clear();
}

// The list.

FocFamilyVidarus::VidaruPtr FocFamilyVidarus::Get(int32_t classId) const {
  const auto found = std::ranges::find(vidarus_, classId, [](const auto& vidaru) { return vidaru->ClassId(); });
  return found == vidarus_.end() ? nullptr : *found;
}
Ptr<VidaruInstance> FocFamilyVidarus::Find(int32_t classId) { return Get(classId).get(); }
Ptr<VidaruInstance> FocFamilyVidarus::Find(std::string_view className) {
  const auto found = std::ranges::find_if(vidarus_, [&](const auto& vidaru) { return vidaru->ClassName() == className; });
  return found == vidarus_.end() ? nullptr : found->get();
}

// Null if there is no such class.
FocFamilyVidarus::VidaruPtr FocFamilyVidarus::Make(const DbFamilyVidaru& record) {
  const auto row = IES::IESTableManager::GetClass("Vidaru", record.ClassId);
  // Also appends the new instance to vidarus_, so Update calls it only when Get has found none
  // with this class id.
  return row ? vidarus_.emplace_back(std::make_shared<VidaruInstance>(*Parent(), *row, record)) : nullptr;
}

void FocFamilyVidarus::Load(const Seq<DbFamilyVidaru>& vidarus, int32_t equipVidaruId) {
  vidarus_.clear();
  news_ = empty;
  for (const DbFamilyVidaru& record : vidarus) {
    if (Make(record)) {
      news_.Add({record.ClassId, record.Exp, record.Rank});
      continue;
    }
    const auto client = Parent()->Client();
    Logger::Log::Error(kLogger, "[{0}]{1} - not found kupole class : {2}", client ? client->FamilyName() : Str(),
                       client ? client->CharacterName : Str(), record.ClassId);
  }
  loaded_ = true;
  // Get searches the list, so it has to be filled by now. An id that isn't in it leaves equipped_
  // null, and the confirmed id below becomes 0.
  equipped_ = Get(equipVidaruId);
  confirmedVidaruId_ = EquipVidaruId();
  ReCalc();
}

void FocFamilyVidarus::Update(const Seq<DbFamilyVidaru>& changedVidarus) {
  for (const DbFamilyVidaru& record : changedVidarus) {
    if (record.Exp < 0) {
      Logger::Log::Fatal(kLogger, "vidaru stack value negative");
      continue;
    }
    if (const auto held = Get(record.ClassId)) {
      held->Update(record);
    } else if (!Make(record)) {
      Logger::Log::Error(kLogger, "not found kupole class : {0}", record.ClassId);
      continue;
    }
    news_.Add({record.ClassId, record.Exp, record.Rank});
  }
  ReCalc();
  Parent()->RecalcByQueue({ScriptMsg::recalcStat});
}

// Sums first, so whoever reacts to the message meets the new totals.
void FocFamilyVidarus::ReCalc() {
  possession_.Sum(vidarus_);
  Parent()->OnReceiveScriptMsg(ScriptMsg::vidaruUpdated);
}

void FocFamilyVidarus::Cheat_CleanUpVidaru() {
  vidarus_.clear();
  equipped_.reset();
  confirmedVidaruId_ = 0;
  SendAll();
}
void FocFamilyVidarus::Cheat_SyncVidaruAction(int32_t classId) {
  if (equipped_) equipped_->Set("VidaruEmotionClassId", classId);
}

// The equipped kupole.

int32_t FocFamilyVidarus::EquipVidaruId() { return equipped_ ? equipped_->ClassId() : 0; }
Ptr<VidaruInstance> FocFamilyVidarus::EquipVidaru() { return equipped_.get(); }

void FocFamilyVidarus::EquipVidaruEmotion(bool celebrate) {
  const auto script = equipped_ ? equipped_->Script() : nullptr;
  if (!script) return;
  if (celebrate) {
    script->OnCelebrateEmotion();
  } else {
    script->OnFailureEmotion();
  }
}
void FocFamilyVidarus::Apply(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (const auto script = equipped_ ? equipped_->Script() : nullptr) script->OnApply(target, msgId, msgBody);
}

// The former kupole can veto the change: if its UnEquip returns false, equipped_ and the pending
// request state stay as they are. The new one is equipped before Change records it.
FocFamilyVidarus::EquipResult FocFamilyVidarus::Equip(int32_t vidaruId) {
  const auto next = Get(vidaruId);
  if (!next) return NotExist;
  if (next == equipped_) return AlreadyEquiped;
  if (equipped_ && !equipped_->UnEquip()) return UnequipFail;
  next->Equip();
  Change(next, Other);
  NotifyProgressMessage equipped;
  equipped.ClassNameOfTarget = next->ClassName();
  Parent()->OnReceiveQuestMsg(Parent(), QuestMsg::NotifyVidaruEquiped, &equipped);
  return Success;
}

bool FocFamilyVidarus::UnEquip() {
  if (!equipped_) return true;
  if (!equipped_->UnEquip()) return false;
  Change(nullptr, Unequip);
  return true;
}

// With nothing equipped, lastVidaruId_ and its type keep their values. Unequipping 7 and equipping
// 9 before the next OnUpdate thus sends one request, with 9 as the new id and 7 as the last.
void FocFamilyVidarus::Change(const VidaruPtr& next, UnequipType type) {
  if (equipped_) {
    lastVidaruId_ = EquipVidaruId();
    lastUnequipType_ = type;
  }
  equipped_ = next;
  equipmentChanged_ = true;
  Parent()->RecalcByQueue({ScriptMsg::recalcStat});
}

void FocFamilyVidarus::ConfirmEquip() {
  using Answer = WebGameService::Contracts::QueryVidaruEquip::Response;
  // The client sees the new choice before the service has answered; Refused sends the equipped id
  // again after a refusal.
  SendEquipped();
  const auto client = Parent()->Client();
  if (!client) return;
  // Copied into the handlers, since equipped_ and requests_ may have moved on by the time the
  // answer arrives.
  const int32_t id = EquipVidaruId(), request = ++requests_;
  const auto previous = Get(lastVidaruId_);
  // Null, with a line in the log, once the player has gone.
  const auto later = [owner = Parent()->weak_from_this()]() -> Ptr<FocFamilyVidarus> {
    // A weak pointer, so a pending request doesn't keep the player alive.
    const auto player = owner.lock();
    if (player && player->Client()) return player->VidaruInventory();
    Logger::Log::Error(kLogger, "Client Disposed");
    return nullptr;
  };
  const auto fail = [later, request](EquipResult result, std::string_view why) {
    Logger::Log::Error(kLogger, "Vidaru Equip fail. {0}", why);
    auto self = later();
    if (!self) return;
    PKS_ZC_VIDARU_EQUIP_RESULT reply;
    reply.result = result;
    self->Parent()->SendPacket(reply);
    self->Refused(request);
  };
  client->PersistencyClient()
      ->Send(Web::QueryVidaruEquip{id, equipped_ ? equipped_->Level() : 0, equipped_ ? equipped_->Rank() : 0, lastVidaruId_,
                                   previous ? previous->Level() : 0, previous ? previous->Rank() : 0, lastUnequipType_})
      .Then([=](const Answer& answer) {
        if (answer.Result != Answer::ResultCode::Success)
          return fail(answer.Result == Answer::ResultCode::NotFoundVidaru ? NotExist : Failed, EnumName(answer.Result));
        auto self = later();
        if (!self) return;
        // Set for older requests as well: if 7 is accepted and 9 is refused later, Refused returns
        // to 7.
        self->confirmedVidaruId_ = id;
        // A newer change may have put its own former id here, which must stay until that change is
        // settled.
        if (request == self->requests_ && !self->equipmentChanged_) self->lastVidaruId_ = 0;
        self->Parent()->SendPacket(PKS_ZC_VIDARU_EQUIP_RESULT());
      })
      .Catch([fail](const std::exception& error) { fail(Failed, error.what()); });
}

// Equips the former kupole again, unless the player has chosen another one since.
void FocFamilyVidarus::Refused(int32_t request) {
  if (request == requests_ && !equipmentChanged_) {
    if (equipped_) equipped_->TakeBack();
    // Assigned directly, not through Change, which would set equipmentChanged_ and send another
    // request for equipment the service already has.
    equipped_ = Get(confirmedVidaruId_);
    if (equipped_) equipped_->Equip();
    lastVidaruId_ = 0;
    Parent()->RecalcByQueue({ScriptMsg::recalcStat});
  }
  SendEquipped();
}

// Frames and maps.

void FocFamilyVidarus::SendEquipped() {
  PKS_ZC_FAMILY_VIDARUS packet;
  packet.equipVidaruId = EquipVidaruId();
  Parent()->SendPacket(packet);
}
void FocFamilyVidarus::SendAll() {
  PKS_ZC_FAMILY_VIDARUS packet;
  packet.loaded = true;
  packet.equipVidaruId = EquipVidaruId();
  for (const auto& vidaru : vidarus_) packet.kupoles.Add({vidaru->ClassId(), vidaru->Exp(), vidaru->Rank()});
  Parent()->SendPacket(packet);
}

// Gathers the changes of a frame in one packet.
void FocFamilyVidarus::OnUpdate(double elapsedTime) {
  // One call sends at most one of the three. With all of them pending, the first call sends the
  // news, the second confirms the equipment and the third sends the whole list, provided no new
  // records come in between.
  if (!news_.empty()) {
    PKS_ZC_FAMILY_VIDARUS packet;
    // Of the news packets, the first after Load is the one marked as loaded.
    packet.loaded = std::exchange(loaded_, false);
    packet.equipVidaruId = EquipVidaruId();
    packet.kupoles = std::exchange(news_, empty);
    Parent()->SendPacket(packet);
  } else if (std::exchange(equipmentChanged_, false)) {
    ConfirmEquip();
  } else if (std::exchange(mapChanged_, false)) {
    SendAll();
  }
  // The local copy keeps the kupole alive if its own OnUpdate leads to a change of equipped_.
  if (const auto equipped = equipped_) equipped->OnUpdate(elapsedTime);
}

void FocFamilyVidarus::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (!equipped_) return;
  if (msgId == ServerMsg::enteredMap) {
    equipped_->Equip();
    if (const auto script = equipped_->Script()) script->OnEnterMap();
  } else if (msgId == ServerMsg::leavingmap) {
    // equipped_ isn't cleared, so enteredMap equips the same kupole on the next map. Change isn't
    // involved and no request is sent.
    equipped_->UnEquip();
  }
}

}  // namespace ZoneServerLib::Components::Family
