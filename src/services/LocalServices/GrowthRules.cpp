// Jobs with their experience, and abilities, as the stand-in keeps them.
#include <algorithm>
#include <optional>

#include "foundation/Util/StringParserNew.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;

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
    if (!row || player.Abilities.Find(row->ClassId)) continue;
    player.Abilities.Set(row->ClassId, {row->ClassId, level});
    added.Set(row->ClassId, {row->ClassId, level});
  }
  return added;
}

// How many of which of the player's items pay for one more job. Nothing if he lacks some.
static std::optional<Dict<uint64_t, int32_t>> PriceOfNextJob(const PcLoadInfo& player, const GameData& data) {
  Dict<uint64_t, int32_t> price{empty};
  const auto rows = data.OfCategory("JobAcquire", "default");
  const auto next = static_cast<int32_t>(player.Jobs.size()) + 1;
  const auto row = std::ranges::find_if(rows, [&](const auto* each) { return each->Int("NextJobCount") == next; });
  if (row == rows.end()) return price;
  for (const auto& [name, count] : Util::StringParserNew::ToStringIntDictionary((*row)->Text("ReqItems"), 1)) {
    const auto* kind = data.Find("Item", name.view());
    int32_t missing = count;
    for (const DbItemObject& item : player.Items) {
      if (missing == 0) break;
      if (!kind || item.ClassId != kind->ClassId) continue;
      const int32_t taken = std::min(missing, item.StackCount());
      price.Set(item.Guid, taken);
      missing -= taken;
    }
    if (missing > 0) return {};
  }
  return price;
}

void WebGameServer::AddGrowthRules() {
  On<QueryUpdateCharacterJobProps>([this](Account& account, const QueryUpdateCharacterJobProps& command) {
    PcLoadInfo& player = account.Player();
    DbJobObject* job = Find(player.Jobs, command.ClassId, &DbJobObject::ClassId);
    if (!job) job = &AddJob(player, NextGuid(), command.ClassId);
    auto answer = Granted<QueryUpdateCharacterJobProps::Response>();
    answer.AddedExp = command.AddExp;
    answer.CurExp = job->JobExp() + command.AddExp;
    job->Props.Set("JobExp", answer.CurExp);
    EarningsOf(player).JobExp += std::max(command.AddExp, 0);
    job->Props.Set("JobLastStanceClassId", command.JobLastStanceClassId);
    if (player.JobId == command.ClassId) {
      player.JobExp = answer.CurExp;
      player.JobLevel = command.JobLevel;
    }
    return answer;
  });
  On<QueryUpdateCharacterJobStance>([](Account& account, const QueryUpdateCharacterJobStance& command) {
    if (DbJobObject* job = Find(account.Player().Jobs, command.JobId, &DbJobObject::ClassId))
      job->Props.Set("JobLastStanceClassId", command.JobLastStanceClassId);
    return Granted<QueryUpdateCharacterJobStance::Response>();
  });
  On<QueryUpdateCharacterJobChange>([](Account& account, const QueryUpdateCharacterJobChange& command) {
    PcLoadInfo& player = account.Player();
    player.JobId = command.NextJob;
    player.JobLevel = command.NextJobLevel;
    const DbJobObject* job = Find(player.Jobs, command.NextJob, &DbJobObject::ClassId);
    player.JobExp = job ? job->JobExp() : 0;
    return Granted<QueryUpdateCharacterJobChange::Response>();
  });
  On<AcquireJob>([this](Account& account, const AcquireJob& request) {
    AcquireJob::Response answer;
    PcLoadInfo& player = account.Player();
    answer.Result = AcquireJob::Response::ResultCode::Failed;
    if (Find(player.Jobs, request.ClassId, &DbJobObject::ClassId)) return answer;
    const auto price = PriceOfNextJob(player, options_.Data);
    if (!price || !PayWith(account, *price, answer.UpdateItems, answer.RemovedItems, 0)) return answer;
    answer.Result = AcquireJob::Response::ResultCode::Success;
    answer.JobIESObject = Ref<DbIESObject>::New(AddJob(player, NextGuid(), request.ClassId));
    answer.AddAbilities = AddInnateAbilities(player, options_.Data, request.ClassId);
    return answer;
  });
  On<LearnAbility>([this](Account& account, const LearnAbility& request) {
    LearnAbility::Response answer;
    answer.Result = LearnAbility::Response::ResultCode::FailedLowMoney;
    answer.ClassId = request.ClassId;
    auto& abilities = account.Player().Abilities;
    const DbAbility* known = abilities.Find(request.ClassId);
    answer.NextLevel = (known ? known->Level : 0) + 1;
    const auto* ability = options_.Data.Find("Ability", request.ClassId);
    int32_t price = 0;
    for (const auto* level : options_.Data.OfCategory("AbilityLevelUp", ability ? ability->Text("LevelUpCategory") : ""))
      if (level->Int("Level") == answer.NextLevel) price = level->Int("CostGameMoney");
    if (PayWith(account, request.Materials, answer.UpdatedItems, answer.RemovedItems, price)) {
      answer.Result = LearnAbility::Response::ResultCode::Success;
      answer.LevelUpSuccess = true;
      abilities.Set(request.ClassId, {request.ClassId, answer.NextLevel});
    }
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    return answer;
  });
}

}  // namespace LocalServices
