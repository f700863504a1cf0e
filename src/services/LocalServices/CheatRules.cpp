// What operators change by their commands, as the stand-in keeps it. What has no rule succeeds, and changes nothing.
#include <algorithm>

#include "base/Numbers.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;

namespace {

// The experience with which a level ends.
int32_t ExpOf(const GameData& data, std::string_view column, int32_t level) {
  const auto* row = data.Find("Exp", level);
  return row ? row->Int(column) : 0;
}

}  // namespace

void WebGameServer::AddCheatRules() {
  const auto isOperator = [this](const Account& account) {
    return std::ranges::any_of(operators_, [&](const Str& name) { return name == "*" || name == account.Family.UserName; });
  };
  On<CheatAuthCheck>([isOperator](Account& account, const CheatAuthCheck&) { return CheatAuthCheck::Response{isOperator(account)}; });

  On<CheatCommand>([this, isOperator](Account& account, const CheatCommand& request) {
    // Whoever answers with an error ends the operator's connection: a refusal is an answer, too.
    CheatCommand::Response answer;
    answer.Items = empty;
    answer.Achievements = empty;
    answer.MasterAchievements = empty;
    if (!isOperator(account)) return answer;
    const auto number = [&](size_t index, int32_t otherwise = 0) {
      int32_t value;
      return index < request.Args.size() && TryParse(request.Args[index], value) ? value : otherwise;
    };
    const GameData& data = options_.Data;
    PcLoadInfo& player = account.Player();
    const std::string_view command = request.Command;
    answer.IsSuccess = true;
    if (command == "createitem") {
      answer.IsSuccess = data.Find("Item", number(1)) && number(2, 1) > 0;
      if (answer.IsSuccess) Gain(account, number(1), number(2, 1), answer.CreatedItems, answer.UpdatedItems);
    } else if (command == "levelup") {
      const int64_t exp = ExpOf(data, "CharExp", player.Level);
      answer.IsSuccess = exp > player.Exp;
      if (answer.IsSuccess) answer.Item = static_cast<int32_t>(GainExp(account, data, static_cast<int32_t>(exp - player.Exp)));
    } else if (command == "levelreset" || command == "setlevel") {
      player.Exp = command == "setlevel" ? ExpOf(data, "CharExp", std::min(number(1), 99)) : 0;
      player.Level = LevelOf(data, "CharExp", player.Exp);
    } else if (command == "joblevelup") {
      const int32_t exp = ExpOf(data, "JobExp1", player.JobLevel);
      answer.IsSuccess = exp > player.JobExp;
      if (answer.IsSuccess) answer.Item = GainJobExp(account, exp - player.JobExp);
    } else if (command == "addgamemoney") {
      const int64_t money = int64_t{account.Family.CurrentGameMoney} + number(1);
      account.Family.CurrentGameMoney = static_cast<int32_t>(std::clamp<int64_t>(money, 0, INT32_MAX));
      answer.Item = account.Family.CurrentGameMoney;
    }
    return answer;
  });
}

}  // namespace LocalServices
