/*
 * Turns a game master's choice into a command for the zone or for the web game service. For the
 * zone, the table of the chosen row selects a command and its kinds of argument from kLines, and
 * the finished text goes out as a line of chat; an empty text means that nothing is sent. Rows of
 * the table "CHEAT" bring their own command, and some of them read or write the quest captures
 * kept in Stowlet. For the web service, words in the command select the service's word and
 * arguments, which travel in a request that is either waited for or polled through a promise.
 */
#include "client/Chat/ClientCheats.h"

#include <algorithm>

#include "base/Json.h"
#include "base/Text.h"
#include "client/Chat/ChatOperations.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Globals.h"
#include "client/Web/WebCall.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "rules/ServiceCommon/CheatCommands.h"
#include "services/WebGameService/Cheat.h"
#include "services/WebGameService/QuestNames.h"

namespace Commands = ServiceCommon::StringNames::CheatCommands;

namespace ClientCheatLib {

using WebGameService::Contracts::Models::Quest::ProgressCheckerState;

namespace ZoneCheat {
namespace {

constexpr char kLatest[] = "QuestRecord_latest", kPrevious[] = "QuestRecord_previous";

// The kind of argument that follows the command.
enum class Is : uint8_t {
  // Has to stay first: slots left out of a row in kLines are zero-initialized, and zero must mean
  // that no argument follows.
  Nothing,
  Id,
  Name,
  Category,
  Text,
  One,
  Number,       // as it was given
  Count,        // 1 in place of 0
  Positive,     // 1 in place of all below it
  Positive2,    // the second number
  LevelOrRank,  // as the one before, but first of all the row's own
};
struct Line {
  const char* Table;
  const Sym& Command;
  Is Arguments[3] = {};
};
// Searched by Table, and the arguments are written in the order given here. A table without an
// entry, such as "Revelation", falls back to the "Command" of its own row. "MainQuest" and
// "NpcCategory" are keys that LineOf makes up from the row or the screen's category.
const Line kLines[] = {{"Item", Commands::createItem, {Is::Id, Is::Count}},
                       {"FamilyItem", Commands::createfamilyitem, {Is::Id, Is::Count}},
                       {"Vidaru", Commands::createkupole, {Is::Name, Is::Number}},
                       {"Zone", Commands::move_zone, {Is::Id}},
                       {"NpcCategory", Commands::createnpccategory, {Is::Category, Is::Positive, Is::Positive2}},
                       {"Npc", Commands::createmonster, {Is::Name, Is::LevelOrRank, Is::Positive2}},
                       {"MainQuest", Commands::changequest, {Is::Name}},
                       {"Quest", Commands::startsubquest, {Is::Name}},
                       {"Job", Commands::acquirejob, {Is::Name}},
                       {"Buff", Commands::addbuff, {Is::Id, Is::Positive}},
                       {"StaticNpc", Commands::createstaticnpc, {Is::Name}},
                       {"CollectingResource", Commands::createcollectingresource, {Is::Name}},
                       {"Unlock", Commands::unlock, {Is::Name, Is::One}},
                       {"FieldAchievement", Commands::field_achieve_complete, {Is::Id}},
                       {"Achievement", Commands::achievement_complete, {Is::Id, Is::Text}},
                       {"MasterAchievement", Commands::master_achievement_complete, {Is::Id, Is::Text}},
                       {"FamilyBuff", Commands::addfamilybuff, {Is::Id, Is::Count}},
                       {"Fellow", Commands::fellow_add, {Is::Id}},
                       {"Companion", Commands::createcompanion, {Is::Id}},
                       {"CraftCategory", Commands::learncraft, {Is::Id}},
                       {"CharacterTitle", Commands::learnchartitle, {Is::Id}},
                       {"SyncFamilyProperties", Commands::tutorial_reset, {Is::Id}}};

// Text refers to the caller's string, so a Given must not outlive the call of Request that made
// it.
struct Given {
  int32_t First, Second;
  const Str& Text;
};
Str Argument(Is kind, const IES::IESClass& row, const Given& given) {
  const auto positive = [](int32_t value) { return Format("{0}", std::max(value, 1)); };
  switch (kind) {
    case Is::Id:
      return Format("{0}", row.ClassId());
    case Is::Name:
      return row.ClassName();
    case Is::Category:
      return row.Category();
    case Is::Text:
      return given.Text;
    case Is::Number:
      return Format("{0}", given.First);
    case Is::Count:
      return Format("{0}", given.First ? given.First : 1);
    case Is::LevelOrRank:
      // A number below 1 means that none was chosen, so the row's own rank is taken. With Rank
      // "3", a given 0 yields "3" and a given 5 yields "5"; without a Rank, 0 yields "1".
      if (given.First < 1 && row.ContainsKey("Rank")) return row.GetStringOrDefault("Rank");
      return positive(given.First);
    case Is::Positive:
      return positive(given.First);
    case Is::Positive2:
      return positive(given.Second);
    // This is the case for One. Nothing doesn't get here, because LineOf skips it.
    default:
      return "1";
  }
}

// Of the table "CHEAT": what its command is about.
Str ArgumentOf(Client& client, const Str& name, const Str& given) {
  // The capture is only a side effect: no return follows, so the row's command still goes out with
  // the given text.
  if (name == "ETC_QuestCapture") CaptureQuest(client);
  if (name == "ETC_QuestLoadLatest") return LoadQuest_Latest();
  if (name == "ETC_QuestLoadOld") return LoadQuest_Previous();
  if (name == "ETC_ClearForce") return client.Quests->CurrentName();
  if (name == "setquestcount") return Format("{0} {1}", client.Quests->CurrentName(), given);
  if (name == "ETC_SelectQuestStartPos") return Format("{0}", client.Quests->CurrentId());
  return given;
}

// An empty result tells Request to send nothing, either because the work was done on the device or
// because the row isn't meant for a command.
Str LineOf(Client& client, const Str& cheatCategory, const Str& tableName, const IES::IESClass& row, const Given& given) {
  if (tableName == "CHEAT") {
    // Clearing concerns only the device, so the zone isn't told.
    if (row.ClassName() == "ETC_ClearCapture") return ClearCaptureData(), "";
    return Format("{0} {1}", row.GetStringOrDefault("Command"), ArgumentOf(client, row.ClassName(), given.Text));
  }
  // The table holds other categories too; only its tutorial rows may become a command.
  if (tableName == "SyncFamilyProperties" && row.Category() != "Tutorial") return "";
  // The table alone doesn't settle the command. A row of "Npc" is sent by its category if the
  // screen's category was "NpcCategory", and by its name otherwise; a row of "Quest" flagged as
  // MainQuest changes the main quest instead of starting a sub quest.
  const Str key = tableName == "Npc" && cheatCategory == "NpcCategory"        ? Str("NpcCategory")
                  : tableName == "Quest" && row.GetBoolOrDefault("MainQuest") ? Str("MainQuest")
                                                                              : tableName;
  const auto* line = std::ranges::find_if(kLines, [&](const Line& each) { return key == each.Table; });
  if (line == std::end(kLines)) return row.GetStringOrDefault("Command");
  std::string text = Format("@@{0}", line->Command);
  // For "Item" with class 1001 and value 0, Id adds " 1001", Count turns 0 into " 1", and the
  // unused third slot adds nothing.
  for (const Is kind : line->Arguments)
    if (kind != Is::Nothing) text += Format(" {0}", Argument(kind, row, given));
  return text;
}

// A stored empty text counts as nothing stored: both are logged and give "".
Str Load(const char* key) {
  auto& stored = ClientLib::Globals::Stowlet();
  const Str text = stored.Has(Stowlet::EKeyType::Global, key) ? stored.GetStringByGlobal(key, "") : Str("");
  if (text.empty()) Logger::Log::Error("", "저장 데이터가 존재하지 않습니다. Nothing is stored yet.");
  return text;
}

}  // namespace

void Request(Client& client, const Str& cheatCategory, const Str& tableName, int32_t classId, int32_t value, const Str& strValue,
             int32_t value2) {
  // The table is checked first, so an unknown table name ends here just as an unknown class does.
  const auto row = IES::IESTableManager::Contains(tableName) ? IES::IESTableManager::GetClass(tableName, classId) : nullptr;
  if (!row) return;
  const Str line = LineOf(client, cheatCategory, tableName, *row, {value, value2, strValue});
  if (!line.empty()) ReqZoneChat(client, 0, line);
}

// Groups the names of the quests by state, then moves the last capture to the previous place and
// stores the new one. After captures A, B and C, the latest is C, the previous is B, and A is
// gone.
void CaptureQuest(Client& client) {
  Dict<Str, Seq<Str>> quests{empty};
  constexpr std::pair<const char*, ProgressCheckerState> kLists[] = {{"Started", ProgressCheckerState::Started},
                                                                     {"Completed", ProgressCheckerState::Completed},
                                                                     {"NeverStarted", ProgressCheckerState::NeverStarted},
                                                                     {"Canceled", ProgressCheckerState::Canceled}};
  for (const auto& [name, state] : kLists) {
    Seq<Str> list{empty};
    // The main quest comes from the attached quests and goes first in its list. The loop over the
    // records below leaves main quests out, so it isn't listed twice.
    if (state == ProgressCheckerState::Started)
      if (const auto main = First(client.Quests->Attached(), [](const auto& quest) { return quest.GetBoolOrDefault("MainQuest"); }))
        list.Add(main->ClassName());
    for (const ClientLib::QuestRecord& record : client.Quests->Records()) {
      // Properties are kept as doubles, hence the cast of the state for the comparison. Records
      // without a status or without a row are passed over.
      const double* status = record.props.Find("Status");
      if (!status || !record.questClass || *status != static_cast<double>(state)) continue;
      const IES::IESClass& row = *record.questClass;
      // Child quests are left out, and so are quests whose row says that they aren't saved; a row
      // without SaveDB counts as saved.
      if (!row.GetBoolOrDefault("MainQuest") && !row.GetBoolOrDefault("IsChildQuest") && row.GetBoolOrDefault("SaveDB", true))
        list.Add(row.ClassName());
    }
    // A state without quests has no key in the JSON, so a reader must not expect all four.
    if (!list.empty()) quests.Add(name, list);
  }
  auto& stored = ClientLib::Globals::Stowlet();
  // The backup has to come before the new capture overwrites kLatest. If it fails, that is logged
  // and the new capture is stored all the same. An empty latest isn't copied, so it can't wipe out
  // the previous one.
  try {
    if (const Str latest = stored.GetStringByGlobal(kLatest, ""); !latest.empty()) stored.Set(kPrevious, latest);
  } catch (const std::exception& error) {
    Logger::Log::Error("ZoneCheat", "Fail Backup previous capture data - {0}", error.what());
  }
  stored.Set(kLatest, Str(Json::Encode(quests)));
}

Str LoadQuest_Latest() { return Load(kLatest); }
Str LoadQuest_Previous() { return Load(kPrevious); }
void ClearCaptureData() {
  for (const char* key : {kLatest, kPrevious}) ClientLib::Globals::Stowlet().Delete(Stowlet::EKeyType::Global, key);
}

}  // namespace ZoneCheat

namespace WebCheat {
namespace {

// Absent for unknown commands. The first argument is the command's own word.
Seq<Str> ArgumentsOf(const Str& command, const Seq<Str>& args, Str& word) {
  // Sets the word as soon as the part is found, so a call of it is more than a test: the
  // conditions below depend on where it stands in them.
  const auto is = [&](const char* part, const Sym& known) {
    if (!Contains(command, part)) return false;
    word = Str(known.view());
    return true;
  };
  // The whole command goes along as the name of the property, with "1" as its value.
  if (is("Unlock", Commands::familyproperty)) return {word, command, "1"};
  // The only command compared as a whole; the others match by a part of it. Without an argument it
  // falls through and stays unknown.
  if (command == "Tp" && !args.empty()) return word = Str(Commands::addfamilyproperty.view()), Seq<Str>{word, "TP", args[0]};
  // The arguments are checked first on purpose. The other way round, the word would be set even
  // without a number, and the callers would send the command with no arguments.
  if (!args.empty() && is("FamilyPoint", Commands::familylevelup)) return {word, args[0]};
  if (is("FamilyMail", Commands::familymailcheat) || is("CharacterMail", Commands::charmailcheat)) return {word};
  // Only the word matters here; the list stays empty. That is why the callers test the word, and
  // not the list, to tell whether a command is known.
  is("RemoveCharacters", Commands::removecharacters);
  return {};
}

}  // namespace

void Request(Client& client, const Str& command, const Seq<Str>& args) {
  Str word = "";
  const Seq<Str> all = ArgumentsOf(command, args, word);
  if (!word.empty()) WebReqCheat(client, word, all);
}
Promise<> RequestAsync(Client& client, const Str& command, const Seq<Str>& args) {
  Str word = "";
  const Seq<Str> all = ArgumentsOf(command, args, word);
  // An unknown command resolves at once, so the caller can't tell it from one that was carried
  // out.
  return word.empty() ? Promise<>::Resolved() : WebReqAsyncCheat(client, word, all);
}

}  // namespace WebCheat

}  // namespace ClientCheatLib

namespace ClientLib {
namespace {

Ref<Client::HttpRequest> NewRequest(const Client& client, const Str& command, const Seq<Str>& args) {
  const auto call = Ref<Client::HttpRequest>::New();
  const WebGameService::Contracts::CheatCommand record{command, args};
  call->Request = WebRequestHelper::RequestHelper::GetRequest(record);
  return call;
}
// Whether the service has done it.
bool Check(const Client::HttpRequest& call, const char* request) {
  // Any status but OK counts as refused, other codes of success included.
  if (call.Response.StatusCode == WebRequestHelper::HttpStatusCode::OK) return true;
  Logger::Log::Error("WebClient", "{0} Error, StatusCode : {1}", request, call.StatusName());
  return false;
}

}  // namespace

void WebReqCheat(Client& client, const Str& command, const Seq<Str>& args) {
  const auto call = NewRequest(client, command, args);
  // If the request can't be sent there is no answer to wait for, so this returns before Wait.
  if (!call->SendAtOnce(client)) return;
  call->Wait();
  Check(*call, "WebReqCheat");
}

Promise<> WebReqAsyncCheat(Client& client, const Str& command, const Seq<Str>& args) {
  const auto call = NewRequest(client, command, args);
  if (!call->SendAtOnce(client)) return Promise<>::Resolved();
  // Both lambdas hold their own reference to the call, which keeps it alive until the answer has
  // been checked. Throwing in the second one is what rejects the promise; a request that wasn't
  // sent resolves instead.
  return client.WaitUntil([call](const base::TimeData&) { return call->IsAnswered(); }).Then([call] {
    if (!Check(*call, "WebReqAsyncCheat")) throw Error(Format("StatusCode : {0}", call->StatusName()));
  });
}

}  // namespace ClientLib
