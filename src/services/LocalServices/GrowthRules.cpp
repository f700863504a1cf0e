// Jobs with their experience, and abilities, as the stand-in keeps them.
#include <algorithm>

#include "foundation/Util/StringParserNew.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;

// Doesn't look whether the player has the job, so callers search first. The player's current job
// stays as it is; QueryUpdateCharacterJobChange switches it.
DbJobObject& AddJob(PcLoadInfo& player, uint64_t guid, int32_t classId) {
  DbJobObject& job = player.Jobs.Add({});
  job.Guid = guid;
  job.ClassId = classId;
  job.Idspace = "Job";
  job.Props.Set("JobExp", 0);
  return job;
}

Dict<int32_t, DbAbility> AddInnateAbilities(PcLoadInfo& player, const GameData& data, int32_t jobId) {
  Dict<int32_t, DbAbility> added{empty};
  const auto* job = data.Find("Job", jobId);
  if (!job) return added;
  for (const auto& [name, level] : Util::StringParserNew::ToStringIntDictionary(job->Text("DefaultAbility"))) {
    const auto* row = data.Find("Ability", name.view());
    // An ability the player has keeps its level: one at 4 isn't set back to a default of 1, and it
    // is missing from the returned ones, which are just those added here.
    if (!row || player.Abilities.Find(row->ClassId)) continue;
    player.Abilities.Set(row->ClassId, {row->ClassId, level});
    added.Set(row->ClassId, {row->ClassId, level});
  }
  return added;
}

// In the player's items.
static Price PriceOfNextJob(const PcLoadInfo& player, const GameData& data) {
  Price price;
  // Counts the job about to be learned, so a player with two jobs pays by the row whose
  // NextJobCount is 3. This has to be worked out before AddJob makes the list longer. Without such
  // a row the price stays empty.
  const auto next = static_cast<int32_t>(player.Jobs.size()) + 1;
  for (const auto* row : data.OfCategory("JobAcquire", "default")) {
    if (row->Int("NextJobCount") != next) continue;
    for (const auto& [name, count] : Util::StringParserNew::ToStringIntDictionary(row->Text("ReqItems"), 1)) {
      const auto* item = data.Find("Item", name.view());
      price.Items[item ? item->ClassId : 0] += count;  // nobody has what there isn't
    }
    break;
  }
  return price;
}

void WebGameServer::AddGrowthRules() {
  On<QueryUpdateCharacterJobProps>([this](Account& account, const QueryUpdateCharacterJobProps& command) {
    PcLoadInfo& player = account.Player();
    DbJobObject* job = Find(player.Jobs, command.ClassId, &DbJobObject::ClassId);
    // The first report about a job that the player lacks creates it, so its experience has a place
    // to go.
    if (!job) job = &AddJob(player, NextGuid(), command.ClassId);
    auto answer = Granted<QueryUpdateCharacterJobProps::Response>();
    answer.AddedExp = command.AddExp;
    answer.CurExp = static_cast<int32_t>(Grow(job->JobExp(), command.AddExp, INT32_MAX));
    job->Props.Set("JobExp", answer.CurExp);
    // A loss lowers the job's experience above but counts as 0 among the earnings.
    EarningsOf(player).JobExp += std::max(command.AddExp, 0);
    job->Props.Set("JobLastStanceClassId", command.JobLastStanceClassId);
    // The player's own JobExp and JobLevel mirror the current job, so news of another job must not
    // touch them. The level is taken from the command and not worked out from the experience.
    if (player.JobId == command.ClassId) {
      player.JobExp = answer.CurExp;
      player.JobLevel = command.JobLevel;
    }
    return answer;
  });
  On<QueryUpdateCharacterJobStance>([](Account& account, const QueryUpdateCharacterJobStance& command) {
    // An unknown job is passed over, and the command is granted all the same.
    if (DbJobObject* job = Find(account.Player().Jobs, command.JobId, &DbJobObject::ClassId))
      job->Props.Set("JobLastStanceClassId", command.JobLastStanceClassId);
    return Granted<QueryUpdateCharacterJobStance::Response>();
  });
  On<QueryUpdateCharacterJobChange>([](Account& account, const QueryUpdateCharacterJobChange& command) {
    PcLoadInfo& player = account.Player();
    player.JobId = command.NextJob;
    player.JobLevel = command.NextJobLevel;
    const DbJobObject* job = Find(player.Jobs, command.NextJob, &DbJobObject::ClassId);
    // Brings the mirrored experience in line with the job switched to; without a record of that
    // job it starts at 0.
    player.JobExp = job ? job->JobExp() : 0;
    return Granted<QueryUpdateCharacterJobChange::Response>();
  });
  On<AcquireJob>([this](Account& account, const AcquireJob& request) {
    AcquireJob::Response answer;
    PcLoadInfo& player = account.Player();
    // Set before the checks so that the early returns below carry it.
    answer.Result = AcquireJob::Response::ResultCode::Failed;
    // Stands before the payment, so nobody is charged for a job they have. The job in turn is
    // added after the payment, so a failed one leaves the player's jobs unchanged.
    if (Find(player.Jobs, request.ClassId, &DbJobObject::ClassId)) return answer;
    const Paid paid = Pay(account, PriceOfNextJob(player, options_.Data));
    if (!paid) return answer;
    answer.UpdateItems = paid.UpdatedItems;
    answer.RemovedItems = paid.RemovedItems;
    answer.Result = AcquireJob::Response::ResultCode::Success;
    answer.JobIESObject = Ref<DbIESObject>::New(AddJob(player, NextGuid(), request.ClassId));
    answer.AddAbilities = AddInnateAbilities(player, options_.Data, request.ClassId);
    return answer;
  });
  On<LearnAbility>([this](Account& account, const LearnAbility& request) {
    using enum LearnAbility::Response::ResultCode;
    LearnAbility::Response answer;
    answer.ClassId = request.ClassId;
    auto& abilities = account.Player().Abilities;
    const DbAbility* known = abilities.Find(request.ClassId);
    // An ability not yet learned counts as level 0. From level 3 the row for level 4 is sought.
    answer.NextLevel = (known ? known->Level : 0) + 1;
    const auto* ability = options_.Data.Find("Ability", request.ClassId);
    const GameData::Row* cost = nullptr;
    for (const auto* level : options_.Data.OfCategory("AbilityLevelUp", ability ? ability->Text("LevelUpCategory") : ""))
      if (level->Int("Level") == answer.NextLevel) cost = level;
    // Remains the answer if no row has the next level, for example once the highest one is
    // reached. Nothing is paid then.
    answer.Result = InvalidLevel;
    if (cost) {
      const Paid paid = PayUpgrade(account, options_.Data, *cost, request.Materials, cost->Int("CostGameMoney"));
      // Missing money has a result of its own; any other lack is reported as missing items.
      answer.Result = paid ? Success : paid.Missing == Lack::GameMoney ? FailedLowMoney : FailedLowItem;
      answer.LevelUpSuccess = static_cast<bool>(paid);
      answer.UpdatedItems = paid.UpdatedItems;
      answer.RemovedItems = paid.RemovedItems;
      // The new level is stored only once the price is paid, so a failed attempt leaves the
      // ability as it was.
      if (paid) abilities.Set(request.ClassId, {request.ClassId, answer.NextLevel});
    }
    // Read after the payment so that it shows what is left. It is filled in for failures, too.
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    return answer;
  });
}

}  // namespace LocalServices
