// Helpers for the rules of the stand-in.
#pragma once

#include "rules/ServiceCommon/TextChecker.h"
#include "services/LocalServices/Conditions.h"
#include "services/LocalServices/Goods.h"
#include "services/LocalServices/Prices.h"
#include "services/LocalServices/WebGameServer.h"
#include "services/WebGameService/AllRecords.h"

namespace LocalServices {

// The item of a list whose member has that value, to change in place; null if there is none.
template <class List, class Id>
auto* Find(List& list, Id id, auto member) {
  for (auto& item : list.Edit())
    if (item.*member == id) return &item;
  return static_cast<decltype(&*list.Edit().begin())>(nullptr);
}

// The same, or else a new one with that value.
template <class List, class Id>
auto& FindOrAdd(List& list, Id id, auto member) {
  if (auto* found = Find(list, id, member)) return *found;
  auto& added = list.Add({});
  added.*member = id;
  return added;
}

// An answer that grants everything: lists that would be absent are empty.
template <class Answer>
Answer Granted() {
  Answer answer;
  answer.Success = true;
  for (const Field& field : RecordOf<Answer>().Fields) {
    void* value = reinterpret_cast<char*>(&answer) + field.Offset;
    if ((field.Kind == Kind::List || field.Kind == Kind::Map) && field.Of->Get(value).IsNull) field.Of->Resize(value, 0);
  }
  return answer;
}

template <class Answer>
Answer Refused(std::string_view why) {
  auto answer = Granted<Answer>();
  answer.Success = false;
  answer.Error = why;
  return answer;
}

using WebGameService::Contracts::Models::Persistency::DbItemObject;

// Applies the changes since the family's last request.
void PassTime(Account& account, const GameData& data);
// The same for its fellows, as long as none of them is in the field. Also tells what they are busy with.
void RestFellows(Account& account, const GameData& data);
// The same for one who isn't.
void RestFellow(Account& account, const GameData& data, WebGameService::Contracts::FellowData& fellow);
// A fellow is locked while he is out on a task, and summoned while he stays with one of the heroes.
void MarkBusyFellows(Account& account);
int32_t MaxStaminaOf(const GameData::Row* fellow);  // also of an unknown one

// Counts what happens here and not in a zone: for a daily quest, for all achievements of a kind, and for one.
void CountDaily(Account& account, const GameData& data, std::string_view quest, int64_t count = 1);
void CountSpending(Account& account, const GameData& data);  // since the last time
void CountAchievements(Account& account, const GameData& data, std::string_view sourceType, int64_t count);
void CountAchievement(Account& account, int32_t id, int64_t count);

// Lasts so much longer, if the family has it already.
WebGameService::Contracts::Models::Persistency::FamilyBuffData GiveFamilyBuff(Account& account, int32_t classId, double seconds);

// The error of a name that a player has chosen, or Ok.
ServiceCommon::TextChecker::EErrorCode CheckName(const GameData& data, ServiceCommon::TextChecker::ELengthType type, const Str& name);

// Of an item's row, as the tables of upgrades name them: "Grade3", and "Weapon" for a sword.
Str GradeOf(const GameData::Row& item);
std::string_view CategoryOf(const GameData::Row& item);
// Its own, or else what such things have at first.
int32_t DurabilityOf(const GameData& data, const GameData::Row& row, const DbItemObject& item);

// Of the player's items. Null if there is none.
DbItemObject* FindItem(Account& account, uint64_t guid);
// Takes that many off a stack, or the whole item. False, and nothing taken, if there are fewer.
bool TakeItem(Account& account, uint64_t guid, int32_t count);
// The whole of it, however many there are.
void RemoveItem(Account& account, uint64_t guid);

// The family's buff that multiplies and spares; null if it has none.
Ptr<const IES::IESClass> TokenOf(const Account& account, const GameData& data);

// The recipes that the family learns by having such an item, as a row of "CraftCategory". 0: none, or it knows them.
int32_t LearnFrom(Account& account, const GameData& data, int32_t itemClassId);

// As client and zone compute it, by that column of the table "Exp": the last level but one is the highest.
int32_t LevelOf(const GameData& data, std::string_view column, int64_t exp);
// The experience after such a gain, up to `most` if that isn't 0. Who has more already keeps it.
int64_t Grow(int64_t exp, int64_t gain, int64_t most);
// The character's experience from then on, which ends with the highest level; its level rises with it.
int64_t GainExp(Account& account, const GameData& data, int32_t exp);
// The same of its job, whose level the zone knows.
int32_t GainJobExp(Account& account, const GameData& data, int32_t exp);
// Without experience so far.
WebGameService::Contracts::Models::Persistency::DbJobObject& AddJob(Account::PcLoadInfo& player, uint64_t guid, int32_t classId);
// Adds the abilities that come with a job, and returns the new ones.
Dict<int32_t, WebGameService::Contracts::Models::Persistency::DbAbility> AddInnateAbilities(Account::PcLoadInfo& player,
                                                                                            const GameData& data, int32_t jobId);

// What the hero has earned in private fields within the running half hour. Once that is over, the next one begins with nothing.
WebGameService::Contracts::LocalRewardsInfo& EarningsOf(Account::PcLoadInfo& player);
// Counts what the hero has found there, by the limit that it falls under.
void CountFound(Account::PcLoadInfo& player, const GameData& data, int32_t itemClassId, int32_t count);

// Sets the state of the player's quest; its count begins anew.
WebGameService::Contracts::Models::Persistency::DbIESObject& SetQuest(Account& account, int32_t id,
                                                                      WebGameService::Contracts::Models::Quest::ProgressCheckerState state);
// The story's, in the table's order.
std::vector<const GameData::Row*> MainQuests(const GameData& data);
// Those of them that lead to `quest`, in their order.
std::vector<const GameData::Row*> MainQuestsBefore(const GameData& data, const GameData::Row& quest);

// The hero who stands for the family: the first one, unless it has chosen another. 0 if there is none.
uint64_t Representative(const Account& account);
// Heroes whose time is over are gone, the others know how much is left.
void CountDeletions(Account& account);

// The bonuses of the family's improved furniture for its heroes.
Seq<WebGameService::Contracts::PremiumFurniture> BonusesOf(const Account& account, const GameData& data);
// With the time that each still takes to be improved.
Seq<WebGameService::Contracts::BarrackFurniture> FurnitureOf(const Account& account);

// In which the stand-in's own families answer, in seconds.
inline constexpr double kTimeToAnswer = 20;

bool HasEnded(const ShopOffer& offer);

// What a mail brings, in the form in which mails are stored. Items are named; those that there aren't are left out.
Str Attachments(const GameData& data, const Dict<Str, int32_t>& items, int32_t gameMoney = 0, int32_t bonusTp = 0);
// What the family has bought on the market, and what came back from there.
Seq<ServiceCommon::Util::MailInfo> MarketMailsOf(const Account& account);

}  // namespace LocalServices
