#include "frontend/terminal/Journey.h"

#include <algorithm>
#include <set>

#include "base/Format.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/Chat/ChatOperations.h"
#include "client/Control/AutoMode.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestAutoPlayScript.h"
#include "client/Quests/QuestLog.h"
#include "client/Quests/QuestRequests.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "client/World/TaskManager.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/terminal/Evening.h"
#include "frontend/terminal/Session.h"
#include "wire/Packet/Message/Combat.h"

namespace Terminal {

using namespace ClientLib;
using IES::IESTableManager::GetClass;
using IES::IESTableManager::GetTable;

namespace {

constexpr int32_t kFirstOwn = 21000;  // rows of the world beyond the sample maps

// Whom and what the hero has met, by table.
class Diary {
 public:
  void Note(std::string_view table, std::string_view row) {
    if (!row.empty()) met_.emplace(table, row);
  }
  void Note(std::string_view table, int32_t id) {
    if (const auto row = id ? GetClass(table, id) : nullptr) Note(table, row->ClassName());
  }
  void LookAround(const Client& client) {
    for (const auto& [handle, fo] : client.GetFieldObjectList()) {
      Note(fo->IdSpace(), fo->ClassName());
      for (const auto& buff : fo->BuffList) Note("Buff", buff->ClassName());
    }
    for (const auto& item : *client.ItemInventory) Note("Item", item->ClassName());
    for (const auto& quest : client.Quests->Attached()) Note(quest->IdSpace(), quest->ClassName());
    for (const auto& job : client.Character->Jobs()) Note("Job", job->ClassName());
    if (const auto map = client.CurrentFieldMap) {
      Note("Zone", map->ClassName());
      Note("Dungeon", map->DungeonClassId);
    }
    if (const Ref<ITaskData> task = client.TaskManager->First(); task && task->type == TaskType::Dialog) Note("DIALOG", task->name);
  }
  Seq<Str> Unmet() const {
    Seq<Str> unmet;
    for (const char* name :
         {"Zone", "StaticNpc", "Npc", "CollectingResource", "Quest", "DIALOG", "Dungeon", "Item", "Job", "Skill", "Buff"}) {
      if (const auto table = GetTable(name))
        for (const auto row : table->Rows())
          if (row->ClassId() >= kFirstOwn && !met_.contains({name, row->ClassName()}))
            unmet.Add(Format("{0}: {1}", name, row->ClassName()));
    }
    return unmet;
  }

 private:
  std::set<std::pair<Str, Str>> met_;
};

class Traveller {
 public:
  explicit Traveller(Session& session) : session_(session), client_(session.Client), script_(*session.Client.QuestAutoPlay) {
    skills_ = client_.OnPacketReceived.Subscribe([this](const Packet::PacketHandler::PacketHandledEventArgs& args) {
      if (const auto* skill = dynamic_cast<const Packet::Message::PKS_ZC_SKILLOBJECT_SPAWNED*>(args.Packet.get()))
        diary_.Note("Skill", skill->SkillDataClassId);
    });
    script_.AcceptAllSubQuests = true;
    script_.IsQuestAutoPlaySkipMovie = true;
  }
  ~Traveller() {
    script_.IsQuestAutoPlay = script_.IsQuestAutoPlaySkipMovie = false;
    script_.AcceptAllSubQuests = false;
    script_.Preferred = 0;
  }

  Journey Play(double hours) {
    const double end = client_.Clock->Now() + hours * 3600;
    land_ = LandHere();
    while (client_.Clock->Now() < end) {
      const int32_t quest = ChooseQuest();
      if (quest == 0) break;
      PlayQuest(quest);
    }
    Tell();
    Pause();
    PlayDungeons();
    journey_.Unmet = diary_.Unmet();
    return std::move(journey_);
  }

 private:
  static constexpr double kPatience = 600;  // without progress

  // One second, with eyes open.
  void Step() {
    session_.Run(1);
    if (!client_.Player) return;
    if (const Ref<ITaskData> task = client_.TaskManager->First()) task->Process();  // somebody speaks: the script will answer
    diary_.LookAround(client_);
    const bool isAlive = client_.Player->IsAlive();
    if (wasAlive_ && !isAlive) ++falls_;
    wasAlive_ = isAlive;
    if (const Str land = LandHere(); !land.empty() && land != land_ && known_.insert(land).second) {
      Tell();
      land_ = land;
    }
  }
  Str LandHere() const {
    const auto zone = client_.CurrentFieldMap && !client_.IsDungeon() ? GetClass("Zone", client_.CurrentFieldMap->ClassId()) : nullptr;
    return zone && !zone->GetBoolOrDefault("IsTown") ? zone->ClassName() : Str("");
  }
  void Tell() {
    const auto land = GetClass("Zone", land_);
    if (!land || !client_.Player) return;
    std::string worn;
    for (const auto& [slot, handle] : client_.Character->EquipSlots())
      if (const auto item = client_.ItemInventory->FindByHandle(handle)) worn += Format("{0}{1}", worn.empty() ? "" : ", ", item->Name());
    session_.Tell(Format("{0} lies behind: {1:0.0} hours of the game, level {2}, {3} experience, {4} silver, {5} falls; worn: {6}.",
                         IES::GetName(*land), (client_.Clock->Now() - begin_) / 3600, client_.Player->Level(),
                         client_.Player->GetIntOrDefault("Exp"), client_.FamilyData->GameMoney, falls_, worn.empty() ? "nothing" : worn));
  }

  // Side quests that are open here come first, then the story.
  int32_t ChooseQuest() {
    const auto isLeft = [this](int32_t id) { return !given_.contains(id); };
    const auto isHere = [this](const IES::IESClass& quest) {
      const Str zone = quest.GetStringOrDefault("Zone");
      return zone.empty() || zone == LandHere();
    };
    for (int32_t tries = 20; tries > 0; --tries) {
      for (const auto& quest : client_.Quests->Attached())
        if (!quest->GetBoolOrDefault("MainQuest") && isLeft(quest->ClassId()) && isHere(*quest->BaseClass)) return quest->ClassId();
      const auto open = std::ranges::find_if(client_.Quests->Records(), [&](const QuestRecord& record) {
        return record.state < 2 && !record.questClass->GetBoolOrDefault("MainQuest") && isLeft(record.questId) &&
               isHere(*record.questClass);
      });
      if (open != client_.Quests->Records().end()) return open->questId;
      for (const auto& quest : client_.Quests->Attached())
        if (quest->GetBoolOrDefault("MainQuest") && isLeft(quest->ClassId())) return quest->ClassId();
      Step();  // the next one may be on its way
    }
    return 0;
  }

  // All that changes while it is played.
  std::string Progress(int32_t id) const {
    std::string progress = Format("{0} {1}", client_.ZoneId(), client_.Player ? client_.Player->Level() : 0).c_str();
    for (const auto& quest : client_.Quests->Attached())
      progress += Format(" {0}:{1}:{2}", quest->ClassId(), quest->GetIntOrDefault("Value"), quest->GetIntOrDefault("Status"));
    return progress;
  }
  bool IsOver(const IES::IESClass& quest) const { return client_.Quests->IsCompleted(quest.ClassName()); }

  void PlayQuest(int32_t id) {
    const auto quest = GetClass("Quest", id);
    const Str name = Format("{0} ({1})", quest->ClassName(), quest->GetStringOrDefault("QuestType"));
    session_.Tell(Format("{0}: {1}.", name, IES::GetName(*quest)));
    Train(*quest);
    if (First(client_.Quests->Attached(), [id](const auto& each) { return each.ClassId() == id; }) == nullptr)
      ReqStartSubQuest(client_, id);
    script_.Preferred = id;
    script_.IsQuestAutoPlay = true;
    std::string progress;
    double since = client_.Clock->Now();
    const int32_t falls = falls_;
    while (!IsOver(*quest)) {
      if (falls_ > falls + 5) return GiveUp(id, Format("{0}: the hero falls again and again", name));
      if (std::string now = Progress(id); now != progress) {
        progress = std::move(now);
        since = client_.Clock->Now();
      } else if (client_.Clock->Now() > since + kPatience) {
        return GiveUp(id,
                      Format("{0}: nothing moves at {1}", name, client_.Player ? client_.Player->Position().ToString() : Str("no place")));
      }
      Step();
    }
    given_.insert(id);
  }
  void GiveUp(int32_t id, const Str& why) {
    session_.Tell(why);
    journey_.Stuck.Add(why);
    given_.insert(id);
    ReqZoneChat(client_, 0, Format("@@questclearforce {0}", id));
    for (int32_t i = 0; i < 5; ++i) Step();
  }

  void Pause() {
    script_.IsQuestAutoPlay = false;
    client_.AutoPlay->Stop();
    session_.WaitUntil(
        "player in the field", [this] { return session_.IsPlayerReady(); }, 60);
  }
  // Who is too weak for the quest's land fights where he is.
  void Train(const IES::IESClass& quest) {
    const auto zone = GetClass("Zone", quest.GetStringOrDefault("Zone"));
    const int32_t level = zone ? zone->GetIntOrDefault("RecommendedLevel") : 0;
    if (!client_.Player || client_.Player->Level() >= level || LandHere().empty() || LandHere() == zone->ClassName()) return;
    Pause();
    session_.Tell(Format("{0} is for level {1}: the hero practises.", IES::GetName(*zone), level));
    const double end = client_.Clock->Now() + 3600;
    while (client_.Player->Level() < level && client_.Clock->Now() < end) {
      if (!client_.Player->IsAlive()) session_.Resurrect();
      session_.Fight(session_.FindMonster());
      Step();
    }
  }

  // Each once that is open.
  void PlayDungeons() {
    for (const auto dungeon : GetTable("Dungeon")->Rows()) {
      if (dungeon->ClassId() < kFirstOwn) continue;
      try {
        if (!client_.Player->IsAlive()) session_.Resurrect();
        if (!EnterDungeon(session_, dungeon->ClassName())) continue;
        diary_.LookAround(client_);
        const bool isCleared = FightThroughDungeon(session_);
        diary_.LookAround(client_);
        session_.Tell(Format("{0} is {1}.", dungeon->ClassName(), isCleared ? "cleared" : "lost"));
        LeaveDungeon(session_);
      } catch (const Failure& failure) {
        journey_.Stuck.Add(Format("{0}: {1}", dungeon->ClassName(), failure.what()));
        if (client_.IsDungeon()) LeaveDungeon(session_);
      }
    }
  }

  Session& session_;
  Client& client_;
  Behaviors::QuestAutoPlayScript& script_;
  Subscription skills_;
  Diary diary_;
  Journey journey_;
  std::set<int32_t> given_;  // quests that were played or given up
  std::set<Str> known_;
  Str land_;
  const double begin_ = client_.Clock->Now();
  int32_t falls_ = 0;
  bool wasAlive_ = true;
};

}  // namespace

Journey PlayJourney(Session& session, double hours) { return Traveller(session).Play(hours); }

}  // namespace Terminal
