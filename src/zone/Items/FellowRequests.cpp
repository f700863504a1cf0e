// Requests about fellows to the web game service. They carry totals, so there is one request
// about a fellow at a time, which reads them when its turn comes.
#include "data/IES/IESTableManager.h"
#include "rules/PureFormula/IESCache.h"
#include "rules/ServiceCommon/Services.h"
#include "services/WebGameService/Partners.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Crafting.h"
#include "zone/Contracts/ActionId.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/PromiseExtension.h"
#include "zone/Items/Confirm.h"
#include "zone/Items/FamilyItem.h"
#include "zone/Items/FellowInstance.h"
#include "zone/Items/FocCharInventory.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Quests/FocAchievement.h"

namespace ZoneServerLib::Components::Family {

using namespace Packet::Message;
using Extensions::Vow::PromiseExtension::FieldMapLvThen;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;
using NonFieldObject::FellowInstance;

namespace {

using FellowPtr = std::shared_ptr<FellowInstance>;
using Owner = std::weak_ptr<FieldObject>;

Str LoggerOf(const FellowInstance& fellow) { return Format("{0}:{1}", "FellowInstance", fellow.ClassId()); }

// These throw if the player has gone.
std::shared_ptr<FieldObject> PlayerOf(const Owner& owner) {
  // Steps run when an answer comes in, possibly after the player has left, so they hold the player
  // weakly. The throw rejects the promise, which skips the steps chained behind it and ends in the
  // caller's Catch.
  auto player = owner.lock();
  if (!player || !player->Client()) throw base::Error("player already disconnected");
  return player;
}
IPersistencyClient& ServiceOf(const Owner& owner) { return *PlayerOf(owner)->Client()->PersistencyClient(); }

// Steps of a request.

Promise<> SaveExp(const Owner& owner, const FellowPtr& fellow, const Str& actionId) {
  using Answer = Web::UpdateFellowExp::Response;
  // Read when the step runs, not when it was queued. `added` is fixed here because experience can
  // be gained while the request is under way: with 100 confirmed and 20 added it sends 120, and if
  // 5 more come before the answer, only 20 of the 25 are reported as saved.
  const int32_t exp = fellow->Exp(), added = fellow->AddedExp(), id = fellow->ClassId();
  // Resolved rather than rejected, so that a chained SaveStamina still runs.
  if (added == 0) return Promise<>::Resolved();
  if (exp < 0) Logger::Log::Fatal(LoggerOf(*fellow), "SaveExp fatal - exp always expected positive : {0}", exp);
  return ServiceOf(owner).Send(Web::UpdateFellowExp{actionId, id, fellow->PrevExp(), exp}).Then([=](const Answer& answer) {
    const auto player = owner.lock();
    // A refusal keeps the added experience counted, so a later save sends it again. The promise is
    // still fulfilled, so the steps that follow aren't held up.
    if (answer.Result != Answer::ResultCode::Success || !player || !player->FellowInventory()) return;
    if (answer.FellowId != id) return Error(LoggerOf(*fellow), "Not Matched FellowId. {0} : {1}", id, answer.FellowId);
    fellow->SyncExpByWeb(exp, added);
  });
}

// Deducts only what was spent when the request went out: with 3 spent then and 1 more before the
// answer, 4 - 3 = 1 is left for the next save. Unlike SaveExp it also sends when nothing was
// spent, so `activated` reaches the service in any case.
Promise<> SaveStamina(const Owner& owner, const FellowPtr& fellow, const Str& actionId, bool activated) {
  const int32_t spent = fellow->SpentStamina();
  return ServiceOf(owner).Send(Web::UpdateFellowStamina{actionId, fellow->ClassId(), fellow->Stamina(), activated}).Then([=] {
    fellow->StaminaSaved(spent);
  });
}

// Requests of players. At most one of each kind is under way.
struct Request {
  // A bit of FellowInstance::Requests, so kinds must be distinct powers of two. With 1 and 2 under
  // way the field is 3, and 3 & 4 is 0, so a level-up may still start.
  uint32_t kind;
  // Without a `logger`, errors are logged under the fellow's own name.
  const char *name, *logger, *failure;  // the format gets the name and the error
};
constexpr Request kByItem{1, "StaminaRecoveryByItem", nullptr, "{0} occured exception - {1}"},
    kByTp{2, "StaminaRecoveryByTp", nullptr, "{0} occured exception - {1}"},
    kLevelUp{4, "", "OnPacketReceive(PKS_CZ_FELLOW_LEVEL_UP)", "{1}"}, kRankUp{8, "", "OnPacketReceive(PKS_CZ_FELLOW_RANK_UP)", "{1}"};

// Puts a player's request in the fellow's queue. `send` builds it when its turn comes, `apply`
// takes over the answer and returns the packet for the player, and `failed` is the packet for an
// error. Callers test the kind's bit in Requests first.
template <class Out, class Send, class Apply>
void Ask(FocFamilyFellowInventory& inventory, const FellowPtr& fellow, const Request& request, const Out& failed, Send send, Apply apply) {
  // Made before InTurn rather than inside it, because the request may wait behind others and has
  // to count as under way during that time too.
  const auto hold = std::make_shared<WebHold>(inventory, fellow->Requests, request.kind, WebHold::Things{fellow});
  fellow
      ->InTurn([=] {
        // The answer is applied inside the turn, so the next request in the queue starts only
        // after that and reads totals that include it.
        return send(hold->Service()).Then([=](const auto& answer) {
          const auto player = hold->End();
          if (!player) return Error(LoggerOf(*fellow), "Client Disposed");
          player->SendPacket(apply(*player, answer));
        });
      })
      .Catch([=](const std::exception& error) {
        // Errors from `send`, from the service and from `apply` all end here, so the player gets a
        // reply in each case while still connected.
        Error(request.logger ? Str(request.logger) : LoggerOf(*fellow), request.failure, request.name, error.what());
        if (const auto player = hold->End()) player->SendPacket(failed);
      });
}

// A null list means that the answer brought no items and leaves the inventory alone; an empty list
// is still handed on.
void UpdateItems(FieldObject& player, const Seq<DbFamilyItem>& items) {
  if (const auto held = player.FamilyItems(); held && !items.IsNull()) held->Update(items);
}

}  // namespace

// Saving.

void FocFamilyFellowInventory::Save(const FellowPtr& fellow) {
  // While any request is pending this call does nothing; the unsaved amounts stay counted in the
  // fellow, and a later call can send them.
  if (fellow->IsAsking() || !Parent()->Client()) return;
  const Owner owner = Parent()->weak_from_this();
  const auto log = [fellow](const char* text) {
    return [fellow, text](const std::exception& error) { Error(LoggerOf(*fellow), text, error.what()); };
  };
  // The two saves take separate turns, so stamina is saved even if the experience request fails.
  // In SaveData they form one chain, where such a failure skips the stamina.
  if (fellow->AddedExp() != 0) fellow->InTurn([=] { return SaveExp(owner, fellow, nullptr); }).Catch(log("UpdateFellowExp.Catch - {0}"));
  if (fellow->SpentStamina() != 0)
    fellow->InTurn([=] { return SaveStamina(owner, fellow, nullptr, true); }).Catch(log("UpdateFellowStamina.Catch - {0}"));
}

// Unlike Save, this waits behind pending requests, and the caller learns the outcome from the
// promise. It is rejected without a player or client and resolved at once if no fellow is
// summoned. Both requests share one action id.
Promise<> FocFamilyFellowInventory::SaveData() {
  if (!Parent() || !Parent()->Client()) return Promise<>::Rejected(NullError("m_parent"));
  if (!EquipFellow()) return Promise<>::Resolved();
  const Owner owner = Parent()->weak_from_this();
  const Str actionId = NewActionId();
  const FellowPtr fellow = Get(summonedId_);
  return fellow->InTurn([=] { return SaveExp(owner, fellow, actionId).Then([=] { return SaveStamina(owner, fellow, actionId, false); }); });
}

// Coming and going.

void FocFamilyFellowInventory::UnsummonFellow() { Unsummon(UnsummonType::UserInteraction); }

// Saves experience and stamina first and dismisses the fellow afterwards, all in one turn. If a
// save is rejected, the dismissal isn't sent and the fellow stays summoned.
Promise<> FocFamilyFellowInventory::Unsummon(UnsummonType type, Str actionId) {
  using Answer = Web::UnSummonFellow::Response;
  // A call during a dismissal joins it, and its own `type` and `actionId` are dropped.
  if (dismissal_.IsPending()) return dismissal_;
  const FellowPtr fellow = Get(summonedId_);
  if (!fellow) return Promise<>::Resolved();
  // SummonFellow passes the id that its own request will carry, so that both halves of an exchange
  // share it.
  if (actionId.IsNull()) actionId = NewActionId();
  const Owner owner = Parent()->weak_from_this();
  const Str channel = Parent()->CurrentMap() ? Parent()->CurrentMap()->ChannelCode() : Str();
  const auto apply = [=](const Answer& answer) {
    auto& self = *PlayerOf(owner)->FellowInventory();
    if (answer.Result != Answer::ResultCode::Success) return Error(LoggerOf(*fellow), "UnSummonFellow Fail:{0}", answer.Result);
    if (const auto character = self.CharacterOf(*fellow)) character->Suicide();
    PKS_ZC_FELLOW_SUMMON packet;
    packet.fellowId = fellow->ClassId();
    packet.fellowHandle = fellow->FOHandle();
    packet.fellowStamina = fellow->Stamina();
    self.Parent()->SendPacket(packet);
    // Comes after the packet, which needs the character's handle: FOHandle() is 0 once the fellow
    // isn't summoned.
    fellow->Unequip();
    self.summonedId_ = 0;
  };
  // The Catch makes this promise resolve even when the dismissal failed, and a refusal by the
  // service only logs. Whoever waits for it must look at summonedId_ to learn whether the fellow
  // has gone.
  dismissal_ =
      fellow
          ->InTurn([=] {
            return SaveExp(owner, fellow, actionId).Then([=] { return SaveStamina(owner, fellow, actionId, false); }).Then([=] {
              return FieldMapLvThen(
                  ServiceOf(owner).Send(Web::UnSummonFellow{actionId, type, fellow->ClassId(), fellow->Level(), fellow->Rank()}), channel,
                  apply);
            });
          })
          .Catch([fellow](const std::exception& error) { Error(LoggerOf(*fellow), "UnSummonFellow exception:{0}", error.what()); });
  return dismissal_;
}

// The client reads any refusal as "no fellow is summoned".
void FocFamilyFellowInventory::RefuseSummon(int32_t fellowId, SummonError error) {
  PKS_ZC_FELLOW_SUMMON refusal;
  refusal.fellowId = fellowId;
  refusal.ErrorCode = error;
  Parent()->SendPacket(refusal);
  // Sent after the refusal, as the client would otherwise take the fellow that is still out for
  // dismissed.
  if (const auto still = EquipFellow()) Announce(*still);
}

// Dismisses the summoned fellow, if there is one, and then asks for the new one. summoningId_ bars
// other summons from here until the answer or an error.
void FocFamilyFellowInventory::SummonFellow(int32_t fellowId) {
  using Answer = Web::SummonFellow::Response;
  using Code = Answer::ErrorCode;
  if (fellowId < 1) return UnsummonFellow();
  const FellowPtr fellow = Get(fellowId);
  if (!fellow || !IsUsable() || !Parent()->Client()) return;
  // A repeat for the same fellow gets no reply, since the first call will still bring one. While 7
  // is being summoned, another 7 is dropped and a 9 is refused with InTask.
  if (summoningId_ != 0) {
    Logger::Log::Debug(LoggerOf(*fellow), "Summon dup");
    if (summoningId_ != fellowId) RefuseSummon(fellowId, SummonError::InTask);
    return;
  }
  summoningId_ = fellowId;
  const Owner owner = Parent()->weak_from_this();
  const Str channel = Parent()->CurrentMap()->ChannelCode(), actionId = summonedId_ ? NewActionId() : Str();
  const auto apply = [=](const Answer& answer) {
    auto& self = *PlayerOf(owner)->FellowInventory();
    // Reset before the result is looked at, because a value left behind would block each later
    // summon. The Catch below does the same for errors.
    self.summoningId_ = 0;
    if (answer.Error != Code::Ok)
      return self.RefuseSummon(
          fellowId, Translate({std::pair(Code::InTask, SummonError::InTask), {Code::ShortageStamina, SummonError::NotEnoughStamina}},
                              answer.Error, SummonError::Unknown));
    // SyncStaminaByWeb takes off what was spent here and not yet saved: an answer of 80 with 3
    // unsaved gives 77.
    fellow->SyncStaminaByWeb(answer.CurrentStamina);
    // Set before CreateFellow, which gets no id as an argument.
    self.summonedId_ = fellowId;
    if (!self.CreateFellow()) self.RefuseSummon(fellowId, SummonError::Unknown);
  };
  Unsummon(UnsummonType::OtherFellowSpawn, actionId)
      .Then([=] {
        // Unsummon resolves after a failure as well, so this check is what keeps two fellows from
        // being out at once.
        if (PlayerOf(owner)->FellowInventory()->summonedId_ != 0) throw base::Error("the other one stays");
        return fellow->InTurn([=] {
          return FieldMapLvThen(ServiceOf(owner).Send(Web::SummonFellow{actionId, fellowId, fellow->Level(), fellow->Rank()}), channel,
                                apply);
        });
      })
      .Catch([=](const std::exception& error) {
        Error(LoggerOf(*fellow), "Can't Set SummonFellow! : {0}, ex : {1}", fellowId, error.what());
        const auto player = owner.lock();
        if (!player || !player->Client()) return;
        auto& self = *player->FellowInventory();
        self.summoningId_ = 0;
        self.RefuseSummon(fellowId, SummonError::Unknown);
      });
}

// Stamina for items and for cash.

void FocFamilyFellowInventory::StaminaRecoveryByItem(int32_t fellowId, int32_t familyItemId) {
  using Answer = Web::FellowStaminaRecoveryItem::Response;
  using Reply = PKS_ZC_FELLOW_STAMINA_RECOVERY_ITEM_RESULT;
  // An unknown fellow gets no reply at all, while a request that can't be made is answered with
  // INVALID.
  const FellowPtr fellow = Get(fellowId);
  if (!fellow) return;
  const auto reply = [=](Reply::RESULT result, int32_t stamina = 0) {
    Reply packet;
    packet.fellowId = fellowId;
    packet.familyItemId = familyItemId;
    packet.resultStamina = stamina;
    packet.result = result;
    return packet;
  };
  // `item` is null whenever `row` is, so the category is read only if the row exists. A request of
  // the same kind under way counts as unusable too.
  const auto isUsable = [&] {
    if (fellow->Requests & kByItem.kind) return false;
    const auto row = GetClass("FamilyItem", familyItemId);
    if (!row) Error(LoggerOf(*fellow), "FellowStaminaRecoveryByItem error - not found familyItem : {0}", familyItemId);
    const auto items = row ? Parent()->FamilyItems() : nullptr;
    const auto item = items ? items->FindFamilyItem(familyItemId) : nullptr;
    return item && item->StackCount() > 0 && row->Category() == "Fellow_Stamina";
  };
  if (!isUsable()) {
    Parent()->SendPacket(reply(Reply::RESULT::INVALID));
    return;
  }
  Ask(
      *this, fellow, kByItem, reply(Reply::RESULT::FAILED),
      [=](IPersistencyClient& to) {
        return to.Send(Web::FellowStaminaRecoveryItem{fellowId, familyItemId});
      },
      [=](FieldObject& player, const Answer& answer) {
        if (answer.Result != Answer::ResultCode::Success) {
          Logger::Log::Warn(LoggerOf(*fellow), "{0} - {1}", kByItem.name, answer.Result);
          return reply(Reply::RESULT::FAILED);
        }
        fellow->SyncStaminaByWeb(answer.Stamina);
        if (answer.ResultItemInfo) UpdateItems(player, {*answer.ResultItemInfo});
        // Reports the fellow's stamina after the sync, not the number in the answer, which leaves
        // out what was spent here since the last save.
        return reply(Reply::RESULT::SUCCESS, fellow->Stamina());
      });
}

void FocFamilyFellowInventory::StaminaRecoveryByTp(int32_t fellowId) {
  using Answer = Web::FellowStaminaRecoveryTp::Response;
  using Reply = PKS_ZC_FELLOW_STAMINA_RECOVERY_TP_RESULT;
  const FellowPtr fellow = Get(fellowId);
  if (!fellow) return;
  const auto reply = [=](Reply::RESULT result, int32_t stamina = 0) {
    Reply packet;
    packet.fellowId = fellowId;
    packet.resultStamina = stamina;
    packet.result = result;
    return packet;
  };
  // Only an early check. The request carries no price, and the new balance is taken from the
  // answer if it has one.
  if (fellow->Requests & kByTp.kind || Parent()->Cash() < fellow->GetIntOrDefault("RecoveryStaminaCostTp")) {
    Parent()->SendPacket(reply(Reply::RESULT::INVALID));
    return;
  }
  Ask(
      *this, fellow, kByTp, reply(Reply::RESULT::FAILED),
      [=](IPersistencyClient& to) { return to.Send(Web::FellowStaminaRecoveryTp{fellowId}); },
      [=](FieldObject& player, const Answer& answer) {
        if (answer.Result != Answer::ResultCode::Success) {
          Logger::Log::Warn(LoggerOf(*fellow), "{0} - {1}", kByTp.name, answer.Result);
          return reply(Reply::RESULT::FAILED, answer.Stamina);
        }
        fellow->SyncStaminaByWeb(answer.Stamina);
        if (answer.CurrentCash) player.SetCash(*answer.CurrentCash);
        return reply(Reply::RESULT::SUCCESS, fellow->Stamina());
      });
}

// Levels and ranks.

void FocFamilyFellowInventory::LevelUpByItem(int32_t fellowId, int32_t familyItemId, int32_t count) {
  using Answer = Web::FellowLevelUp::Response;
  using Reply = PKS_ZC_FELLOW_LEVEL_UP;
  const FellowPtr fellow = Get(fellowId);
  // A second request during the first is dropped without a reply, unlike in the stamina
  // recoveries.
  if (!fellow || fellow->Requests & kLevelUp.kind) return;
  const auto reply = [](Reply::EResult result, int32_t exp = 0) {
    Reply packet;
    packet.Result = result;
    packet.CurrentExp = exp;
    return packet;
  };
  const auto family = Parent()->CharInventory();
  // A fellow can't be raised once it has reached the highest level in the family. If the player is
  // 35 and another character 40, a fellow of 39 may go on and one of 40 may not. Without the
  // family's list the player's own level counts.
  const int32_t highest = family ? family->HighestLevel() : Parent()->Level();
  if (fellow->Level() >= PureFormula::IESCache::Fellow().MaxLevel || fellow->Level() >= highest) {
    Parent()->SendPacket(reply(Reply::EResult::ALREADY_MAX_LEVEL));
    return;
  }
  if (!GetClass("FamilyItem", familyItemId)) {
    Parent()->SendPacket(reply(Reply::EResult::UNKNOWN));
    return;
  }
  Ask(
      *this, fellow, kLevelUp, reply(Reply::EResult::UNKNOWN),
      [=](IPersistencyClient& to) {
        return to.Send(Web::FellowLevelUp{fellowId, familyItemId, count});
      },
      [=](FieldObject& player, const Answer& answer) {
        if (answer.Error != Answer::ErrorCode::Ok) return reply(Reply::EResult::UNKNOWN);
        // `saved` stays 0 because this request saves none of the experience gained here; that part
        // remains counted on top of the new total.
        fellow->SyncExpByWeb(answer.CurrentExp);
        UpdateItems(player, answer.CurrentFamilyItems);
        return reply(Reply::EResult::SUCCESS, answer.CurrentExp);
      });
}

void FocFamilyFellowInventory::RankUpByItem(int32_t fellowId) {
  using Answer = Web::RankUpFellow::Response;
  using Code = Answer::ResultCode;
  using Reply = PKS_ZC_FELLOW_RANK_UP;
  const FellowPtr fellow = Get(fellowId);
  if (!fellow || fellow->Requests & kRankUp.kind) return;
  Ask(
      *this, fellow, kRankUp, Reply(), [=](IPersistencyClient& to) { return to.Send(Web::RankUpFellow{fellowId}); },
      [=](FieldObject& player, const Answer& answer) {
        if (answer.Result == Code::Success) {
          // The order matters: the bonuses are summed again with the new rank in place, and only
          // then is the recalculation of stats queued.
          fellow->RankUp(answer.Rank);
          auto& self = *player.FellowInventory();
          self.possession_.Sum(self.fellows_);
          player.RecalcByQueue({ScriptMsg::recalcStat});
          UpdateItems(player, answer.CurrentFamilyItems);
          auto achievements = player.Achievement();
          if (answer.RankUpAchievement && achievements) achievements->SyncFellowRankUpAchievement();
        }
        Reply packet;
        packet.fellowId = answer.FellowId;
        packet.rank = answer.Rank;
        // Codes without a pair of their own reach the client as UNKNOWN.
        packet.result = Translate({std::pair(Code::Success, Reply::Result::SUCCESS),
                                   {Code::NotFoundFellow, Reply::Result::NOT_FOUND_FELLOW},
                                   {Code::NotEnoughCost, Reply::Result::NOT_ENOUGH_COST},
                                   {Code::AlreadyMax, Reply::Result::ALREADY_MAX}},
                                  answer.Result, Reply::Result::UNKNOWN);
        return packet;
      });
}

}  // namespace ZoneServerLib::Components::Family
