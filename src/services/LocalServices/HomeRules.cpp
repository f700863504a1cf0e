// Life in the family's house: tasks, what furniture makes, rooms and who lives there, and what visitors write.
#include "services/LocalServices/HomeRules.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "data/IES/IESTable.h"
#include "foundation/Util/RAND.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/ServiceCommon/BarrackUtil.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;
using Row = GameData::Row;
namespace BarrackUtil = ServiceCommon::Util::BarrackUtil;

namespace {

Dict<int32_t, int32_t> CountsOf(const Seq<DbFamilyItem>& items) {
  Dict<int32_t, int32_t> counts{empty};
  for (const DbFamilyItem& item : items) counts.Set(item.ClassId, item.StackCount);
  return counts;
}
// Turns the names and counts in the row's ReqFamilyItem text into one price. A name the table
// doesn't know isn't skipped, as that would make the task cheaper; it's asked for under class id
// 0.
Price MaterialsOf(const GameData& data, const Row& task) {
  Price price;
  for (const auto& [name, count] : Util::StringParserNew::ToStringIntDictionary(task.Text("ReqFamilyItem"))) {
    const Row* item = data.Find("FamilyItem", name);
    price += {.FamilyItems = {{item ? item->ClassId : 0, count}}};  // nobody has what there isn't
  }
  return price;
}

// Points into the account's furniture and owns nothing. Both pointers are set or both are null,
// and they hold only until the furniture or the piece's task list changes.
struct Running {
  BarrackFurniture* Place = nullptr;
  const ProgressTask* Task = nullptr;
};
// Requests name a task by its guid alone, so the tasks of all pieces are searched. The list is
// opened with Edit because callers change the piece they get back.
Running FindTask(Account& account, uint64_t guid) {
  for (BarrackFurniture& place : account.Progress.Furniture.Edit())
    for (const ProgressTask& task : place.ProgressTask)
      if (task.TaskGuid == guid) return {&place, &task};
  return {};
}
// Ends a task for both cancelling and completing: it leaves its piece's list, and its end time
// leaves FurnitureUpgrades. Rewards and costs are the callers' business. Needs a task that was
// found, not an empty Running.
void Forget(Account& account, const Running& running) {
  // Copied first, because running.Task points into the list that is replaced below and mustn't be
  // read after that.
  const uint64_t guid = running.Task->TaskGuid;
  Seq<ProgressTask> others{empty};
  for (const ProgressTask& task : running.Place->ProgressTask)
    if (task.TaskGuid != guid) others.Add(task);
  running.Place->ProgressTask = others;
  account.Progress.FurnitureUpgrades.Remove(guid);
  MarkBusyFellows(account);
}
// Why those fellows can't go, or OK.
StartTask::Response::EErrorCode Refusal(Account& account, const Row& task, const Seq<int32_t>& fellowIds) {
  using enum StartTask::Response::EErrorCode;
  MarkBusyFellows(account);
  // The ids accepted so far, so that a fellow named twice is refused: with 7, 7 the second finds
  // the first here and gives AlreadyCharacterInTask.
  Seq<int32_t> going{empty};
  for (const int32_t id : fellowIds) {
    const auto* fellow = Find(account.Family.FamilyFellows, id, &FellowData::ClassId);
    if (!fellow) return NotFoundCharacter;
    if (fellow->Locked || fellow->Summoned || going.Contains(id)) return AlreadyCharacterInTask;
    if (fellow->Level < task.Int("CharLimitLevel")) return InvalidLimitCharLevel;
    going.Add(id);
  }
  // NeedCount is a minimum: where it's 2, one fellow gives NotEnoughCharacter, while two or three
  // may go.
  return static_cast<int32_t>(going.size()) < task.Int("NeedCount") ? NotEnoughCharacter : OK;
}
// Serves tasks and furniture upgrades alike, since both keep their end in FurnitureUpgrades under
// their own guid. An end that has passed, or that isn't there, gives 0 and not a negative number.
double SecondsLeft(const Account& account, uint64_t guid) {
  const DateTime* end = account.Progress.FurnitureUpgrades.Find(guid);
  return end ? std::max((*end - DateTime::UtcNow()).TotalSeconds(), 0.0) : 0;
}

// Takes the products that a piece of furniture has made since it was last emptied.
ProductComplete::Response Harvest(WebGameServer& server, Account& account, const GameData& data, uint64_t guid) {
  using enum ProductComplete::Response::ErrorCode;
  // The guid goes in before any check, so that a refusal within a batch also tells which piece
  // it's about.
  ProductComplete::Response answer{.FurnitureGuid = guid};
  auto* piece = Find(account.Progress.Furniture, guid, &BarrackFurniture::Guid);
  const Row* level = piece ? FurnitureLevelOf(data, *piece) : nullptr;
  const int32_t seconds = level ? level->Int("RewardTime") : 0;
  // Without a RewardTime there is nothing to collect, and the division below would be by zero. A
  // piece in the inventory is refused in the same way.
  if (!seconds || !(piece->Location == "barrack")) return answer.Error = NotFoundObject, answer;
  if (account.Progress.FurnitureUpgrades.contains(guid)) return answer.Error = BeOnLevelUp, answer;
  const int32_t flown = SecondsNow() - piece->ProductFlowTimeSec;
  // Only finished products count, up to MaxReward. With a RewardTime of 600 and a MaxReward of 5,
  // 1500 seconds give 2 products, and 7500 seconds give 5 instead of 12.
  const int32_t count = std::min(flown / seconds, level->Int("MaxReward"));
  if (count < 1) return answer.Error = NotYetTime, answer;
  answer.Error = Ok;
  answer.RewardFamilyItem = level->Int("RewardFamilyItem");
  answer.RewardFamilyItemCount = count;
  const Given given = server.Give(account, {{.Kind = GoodsKind::FamilyItem, .ClassId = answer.RewardFamilyItem, .Count = count}});
  answer.CurrentFamilyItemCount = given.FamilyItems[0].StackCount;
  CountDaily(account, data, "BarrackProduct", count);
  // The time spent on the unfinished product is kept: after 1500 seconds at 600 each, 300 remain,
  // and the stored start is set 300 seconds back from now. Whole products above MaxReward are
  // dropped, as only the remainder is carried over.
  answer.RestTimeSec = flown % seconds;
  piece->ProductFlowTimeSec = SecondsNow() - answer.RestTimeSec;
  return answer;
}

}  // namespace

// The furniture as a client sees it, with stored times turned into seconds relative to now. The
// result mustn't be stored back, because ProductFlowTimeSec has another meaning in it.
Seq<BarrackFurniture> FurnitureOf(const Account& account) {
  Seq<BarrackFurniture> all = account.Progress.Furniture;
  for (BarrackFurniture& piece : all.Edit()) {
    piece.IsUpgrade = account.Progress.FurnitureUpgrades.contains(piece.Guid);
    piece.RemainTimeSec = SecondsLeft(account, piece.Guid);
    for (ProgressTask& task : piece.ProgressTask.Edit()) task.RemainTimeSec = SecondsLeft(account, task.TaskGuid);
    // A stored piece keeps the moment at which production began, while the answer tells the
    // seconds since: begun at 1000 and asked at 1300, it's 300.
    piece.ProductFlowTimeSec = SecondsNow() - piece.ProductFlowTimeSec;
  }
  return all;
}

// Whole seconds since the start of 2020 in UTC. The type has room for about 68 years of them.
int32_t SecondsNow() { return static_cast<int32_t>((DateTime::UtcNow() - DateTime(2020, 1, 1)).TotalSeconds()); }

void AddHomeRules(WebGameServer& server, const GameData& data, GuestBooks& books) {
  server.On<StartTask>([&server, &data](Account& account, const StartTask& request) {
    using enum StartTask::Response::EErrorCode;
    StartTask::Response answer{.CurrentFamilyItems = empty};
    auto* place = Find(account.Progress.Furniture, request.FurnitureGuid, &BarrackFurniture::Guid);
    const Row* level = place ? FurnitureLevelOf(data, *place) : nullptr;
    const Row* task = data.Find("Task", request.ClassId);
    // The order decides which error is told, and later checks lean on earlier ones: place and task
    // are used only once both are known to exist. Refusal comes last, so fellows are looked at
    // only for a task that could otherwise start.
    answer.Error = !level                                                                           ? NotFoundFacility
                   : !task                                                                          ? NotFoundTask
                   : account.Progress.FurnitureUpgrades.contains(place->Guid)                       ? BeOnLevelUp
                   : static_cast<int32_t>(place->ProgressTask.size()) >= level->Int("MaxSlotCount") ? MaxSlotCount
                   : BarrackUtil::TaskLockCheck(*data.Table("Task").Get(task->ClassId), place->Level, account.Family.Props)
                       ? InvalidUnlockLevel
                       : Refusal(account, *task, request.FellowIds);
    if (answer.Error != OK) return answer;
    // Paid after all the other checks, so that a refused task costs nothing.
    const Paid paid = Pay(account, MaterialsOf(data, *task));
    if (!paid) return answer.Error = InvalidRestrictions, answer;
    answer.CurrentFamilyItems = CountsOf(paid.FamilyItems);
    const auto token = TokenOf(account, data);
    const int32_t seconds = BarrackUtil::GetTaskTotalSec(*data.Table("Task").Get(task->ClassId), token, static_cast<bool>(token));
    // The RemainTimeSec stored here is the whole duration and doesn't count down. What is really
    // left follows from the end time set below, which FurnitureOf reads.
    const ProgressTask running{place->Guid, request.ClassId, server.NextGuid(), static_cast<double>(seconds), request.FellowIds};
    // A piece may come with a null list of tasks, which becomes an empty one before the first is
    // added.
    if (place->ProgressTask.IsNull()) place->ProgressTask = empty;
    place->ProgressTask.Add(running);
    // Task guids share this dictionary with the guids of furniture being improved, so the two must
    // never coincide.
    account.Progress.FurnitureUpgrades.Set(running.TaskGuid, DateTime::UtcNow().AddSeconds(running.RemainTimeSec));
    MarkBusyFellows(account);
    answer.Task = Ref<ProgressTask>::New(running);
    return answer;
  });
  server.On<CancelTask>([](Account& account, const CancelTask& request) {
    using enum CancelTask::Response::EError;
    // Cancelling only forgets the task: the materials paid at the start aren't given back.
    const Running running = FindTask(account, request.TaskGuid);
    if (!running.Task) return CancelTask::Response{NotFoundTask};
    Forget(account, running);
    return CancelTask::Response{Ok};
  });
  server.On<CompleteTask>([&server, &data](Account& account, const CompleteTask& request) {
    using enum CompleteTask::Response::EErrorCode;
    CompleteTask::Response answer;
    const Running running = FindTask(account, request.TaskGuid);
    const Row* task = running.Task ? data.Find("Task", running.Task->TaskClassId) : nullptr;
    const auto rewards = data.OfCategory("TaskReward", task ? task->Text("RewardGroup") : "");
    // Also makes sure that there is at least one reward row to draw from below.
    if (rewards.empty()) return answer.Error = NotFoundTask, answer;
    const double left = SecondsLeft(account, request.TaskGuid);
    const bool isPaid = request.Type == CompleteTask::EType::Immediate;
    if (!isPaid && left > 0) return answer.Error = RemainedTime, answer;
    // Finishing at once costs one unit of cash for each hour begun: 5400 seconds are 1.5 hours and
    // cost 2, and a task whose time is over costs 0.
    if (isPaid && !PayCash(account, static_cast<int32_t>(std::ceil(left / 3600)))) return answer.Error = ShortageCash, answer;
    const Row* place = data.Find("Furniture", running.Place->ClassId);
    // Tasks at a piece of the Cook type have a daily count of their own; those at other pieces, or
    // at one without a row, go to BarrackTask.
    CountDaily(account, data, place && place->Text("FacilityType") == "Cook" ? "BarrackCookTask" : "BarrackTask");
    // From here on, running.Task mustn't be used. The row in task belongs to the game data and
    // stays usable, which is why the reward group can still be read.
    Forget(account, running);
    answer.Error = Ok;
    answer.CashInfo = account.Family.CurrentCash;
    answer.TaskRewardCategory = task->Text("RewardGroup");
    // One of the ways in which it may end.
    const Row& end = *rewards[static_cast<size_t>(Util::RAND::RangeInt(0, static_cast<int32_t>(rewards.size())))];
    answer.TaskRewardCondition = end.Int("Condition");
    const Given given = server.Give(account, GoodsIn(data, end, "RewardFamilyItems", GoodsKind::FamilyItem));
    answer.CurrentFamilyItems = CountsOf(given.FamilyItems);
    answer.RewardFamilyItems = given.FamilyItemCounts;
    return answer;
  });

  server.On<ProductComplete>(
      [&server, &data](Account& account, const ProductComplete& request) { return Harvest(server, account, data, request.FurnitureGuid); });
  server.On<ProductsComplete>([&server, &data](Account& account, const ProductsComplete& request) {
    ProductsComplete::Response answer;
    // Each piece is emptied on its own, so a refusal doesn't stop the rest. A guid that is listed
    // twice finds its clock already reset the second time.
    for (const uint64_t guid : request.FurnituresGuid) answer.Responses.Add(Harvest(server, account, data, guid));
    return answer;
  });

  server.On<BarrackExpand>([&data](Account& account, const BarrackExpand&) {
    using enum BarrackExpand::Response::ErrorCode;
    const int32_t* owned = account.Family.Props.Find("MaxBarrackSlot");
    // A family without the stored property has one slot.
    int32_t count = owned ? *owned : 1;
    const Row* next = data.Find("MaxBarrackSlot", count + 1);
    // PayCash takes the money as it's asked, so it stands behind the check that there is a next
    // slot. The row's id is the number of slots after buying: a family with 1 pays the CostTP of
    // row 2.
    const auto error = !next ? SlotOver : PayCash(account, next->Int("CostTP")) ? Ok : ShortageTP;
    if (error == Ok) account.Family.Props.Set("MaxBarrackSlot", ++count);
    return BarrackExpand::Response{error, account.Family.CurrentCash, count};
  });
  server.On<BarrackPartnerBatchSet>([](Account& account, const BarrackPartnerBatchSet& request) {
    // The requested list replaces what was kept for its slot, and the entries of other slots are
    // carried over. An empty list therefore clears the slot.
    Seq<BarrackPartnerBatch> partners = request.List;
    for (const BarrackPartnerBatch& partner : account.Progress.Partners)
      if (partner.Slot != request.Slot) partners.Add(partner);
    account.Progress.Partners = partners;
    return BarrackPartnerBatchSet::Response{true, request.List};
  });

  server.On<BarrackWallboardLoad>([&books](Account& account, const BarrackWallboardLoad& request) {
    using enum BarrackWallboardLoad::OrderType;
    BarrackWallboardLoad::Response answer;
    const auto* book = books.Find(request.OwnerFamilyName);
    // A family without a book gives an answer without memos, not an error.
    if (!book) return answer;
    for (BarrackWallboardMemo memo : *book) {
      // New asks for guids above OrderMemoIdx, and a type other than Standard and New for those
      // below. From 50, New takes memo 60, and the other takes memo 40. This needs later memos to
      // have greater guids.
      const bool isAsked = request.Type == Standard || (request.Type == New) == (memo.MemoGuid > request.OrderMemoIdx);
      // Depends on who is reading, so it's set anew in this loop's copy; the stored memo keeps the
      // value it was written with.
      memo.Mine = memo.WriterName == account.Family.FamilyName;
      // The memo at OrderMemoIdx itself is left out for each type, Standard included.
      if (isAsked && memo.MemoGuid != request.OrderMemoIdx) answer.Memos.Add(memo);
    }
    return answer;
  });
  server.On<BarrackWallboardWrite>([&books, &server](Account& account, const BarrackWallboardWrite& request) {
    BarrackWallboardWrite::Response answer{.Error = BarrackWallboardWrite::Response::ErrorCode::OK, .MemoGuid = server.NextGuid()};
    books.Edit()[request.OwnerFamilyName].Add({account.Family.FamilyName, true, answer.MemoGuid, request.Text, DateTime::Now()});
    return answer;
  });
  // By the memo's writer, or by the owner of the house.
  server.On<BarrackWallboardDelete>([&books](Account& account, const BarrackWallboardDelete& request) {
    using enum BarrackWallboardDelete::Response::ErrorCode;
    const Str& family = account.Family.FamilyName;
    // The request names a memo but no house, so all the books are searched.
    for (auto& [owner, memos] : books.Edit())
      for (size_t i = 0; i < memos.size(); ++i) {
        if (memos[i].MemoGuid != request.MemoGuid) continue;
        if (!(owner == family) && !(memos[i].WriterName == family)) return BarrackWallboardDelete::Response{NoPermission};
        memos.RemoveAt(i);
        // Leaves at once, as the list has just changed under the loop.
        return BarrackWallboardDelete::Response{OK};
      }
    // A guid that is in no book counts as deleted already, whether or not there ever was such a
    // memo.
    return BarrackWallboardDelete::Response{AlreadyDeleted};
  });
}

}  // namespace LocalServices
