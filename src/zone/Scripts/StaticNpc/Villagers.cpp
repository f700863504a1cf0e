// NPCs of villages and fields: they chat, tell fortunes, protect, and help with quests.
#include <span>
#include <vector>

#include "base/Event.h"
#include "base/Routine.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Util/RAND.h"
#include "services/WebGameService/QuestNames.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Quests/FocDialogManager.h"
#include "zone/Scripting/QuestUtil.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Npc/NpcTools.h"
#include "zone/Scripts/ScriptRows.h"
#include "zone/Scripts/StaticNpc/StaticNpcBase.h"

namespace ZoneServerLib::Scripting::StaticNpc {

// Shows a basic dialogue chosen by class name. Scripts below derive from it to keep this chat
// beside their own work.
STATIC_NPC(no_react) {
  void OnRecv_click_dialog(FieldObject& pc) override { ShowDialogAndMovieWithoutTrigger(pc); }
};
STATIC_NPC(d_cmine_com, no_react) {};

// Speaks whenever the place around it is entered by a player while nobody else is there.
STATIC_NPC(common_speech, no_react) {
  // The notice is the NoticeMsg row whose StaticNpcName list contains this class name. It is
  // searched for once, so that updates need only the stored name.
  void OnInitialize() override {
    const auto notice = IES::IESTableManager::GetTable("NoticeMsg")->GetOrDefault([this](int32_t, IESClass& row) {
      return IES::GetStringArray(row, "StaticNpcName").Contains(Self->ClassName());
    });
    speechClassName = notice.second->ClassName();
  }
  void OnUpdate(double) override {
    // An empty name means that there is nothing to say, and spares the count of players.
    if (!speechClassName.empty()) Greet(speechClassName);
  }

 protected:
  Str speechClassName;

 private:
  // Sends on the change from empty to occupied only. If one player comes, a second joins and both
  // leave, the notice goes out once; after an update that saw nobody, the next arrival triggers it
  // again.
  void Greet(const Str& notice) {
    const bool isOccupied = Self->CurrentMap()->EnumeratePCCount(Self->Position(), 3) > 0;
    if (isOccupied && !hasGreeted_) NoticeHelper::SendNoticeBroadcastRange(Self, notice);
    hasGreeted_ = isOccupied;
  }

  bool hasGreeted_ = false;
};

STATIC_NPC(gstar_npc, common_speech) {
  // Replaces the table search of common_speech with a fixed name; the inherited OnUpdate greets
  // with it.
  void OnInitialize() override { speechClassName = "gstar_npc"; }
  void OnRecv_click_dialog(FieldObject& pc) override {
    const auto dialogs = ClickDialog();
    if (!dialogs.empty()) ShowDialogAndMovieWithoutTrigger(pc, dialogs[0], Self->GetStringOrDefault("ClickMovie"));
  }
};

STATIC_NPC(dadidura_fortune, common_speech) {
  void OnInitialize() override { speechClassName = "dadidura_fortune"; }
  void OnRecv_click_dialog(FieldObject& pc) override {
    const auto dialogs = ClickDialog();
    // Entry 0 is the question and the fortunes follow, so a shorter list has nothing to tell.
    // OnAnswer indexes the list without a check of its own and relies on this one.
    if (dialogs.size() >= 2) Ask(pc, dialogs[0]);
  }
  Str OnAnswer(FieldObject&, const Str& question, const Str& answer) override {
    const auto dialogs = ClickDialog();
    // A fortune is itself shown as a question, so closing it leads back here with the fortune's
    // name; the empty result then ends the talk.
    if (question != dialogs[0] || answer != "1") return "";
    // The last of several dialogues is never drawn.
    return dialogs[_generator.RangeInt(1, static_cast<int32_t>(dialogs.size()) - 1)];
  }

 private:
  Util::RANDInstance _generator;
};

// Adds a buff to the players around it.
STATIC_NPC(statue_zemina_normal) {
  static constexpr std::string_view kBless = "StatueBuff_Bless", kProtection = "StatueBuff_Protection";

  void OnEnterInRange(Ptr<FieldObject> target) override {
    if (!target->HasTag(EFOTag::PC)) return;
    // The blessing goes before the protection is given, so that a player who enters doesn't keep
    // both. One who already has the protection isn't given it again.
    if (target->HasBuff(kBless)) BuffHelper::TryRemove(target, kBless);
    if (!target->HasBuff(kProtection)) GiveBuff(target, target, kProtection);
  }
  void OnLeaveInRange(Ptr<FieldObject> target) override {
    // Needs no check for players: whoever doesn't hold the buff is left alone.
    if (target->HasBuff(kProtection)) BuffHelper::TryRemove(target, kProtection);
  }
  void OnRecv_click_dialog(FieldObject& pc) override {
    const auto dialogs = ClickDialog();
    if (!dialogs.empty()) Ask(pc, dialogs[0]);
  }
  Str OnAnswer(FieldObject&, const Str& question, const Str& answer) override {
    const auto dialogs = ClickDialog();
    // With a single dialogue in the row the talk ends after the answer; the size check keeps index
    // 1 in range.
    return question == dialogs[0] && answer == "1" && dialogs.size() >= 2 ? dialogs[1] : Str("");
  }
};

// Quests.

// Spawns the monsters that a quest asks for, one group at a time.
struct QuestSpawner : no_react {
  // Npc is compared with the class name of the clicked NPC, which lets one table serve several
  // NPCs.
  struct Rule {
    std::string_view Npc, Quest, Monster;
    int32_t Count;
    Vec2 Centre;
    double Radius, Level;
  };

  void Spawn(FieldObject& pc, std::span<const Rule> rules) {
    for (const Rule& rule : rules) {
      // living_ is tested anew for each rule, so once a rule has spawned its group, the later ones
      // are passed over, and further clicks spawn nothing until the whole group is disposed of. If
      // no monster could be made, living_ is still 0 and the next fitting rule gets its turn.
      if (Self->ClassName() != rule.Npc || !QuestExtensions::HasQuestProgressChecker(pc, rule.Quest) || living_ > 0) continue;
      // No monster of the last group is left here, so its subscriptions have done their work.
      deaths_.clear();
      FieldMap& map = *Self->CurrentMap();
      for (int32_t i = 0; i < rule.Count; ++i) {
        const Vec2 place = BattleFunc::GetRandomPosition(map, rule.Centre, rule.Radius);
        const auto monster = ScriptLib::Util::CreateNPC(*Self, map, rule.Monster, place, 0, rule.Level);
        // Counts only monsters that were really made; a failed one would never report its end and
        // would block the spawner for good.
        if (!monster) continue;
        ++living_;
        // The handler captures this, so its subscription is kept in a member that goes away
        // together with the script.
        deaths_.push_back(monster->Disposed.Subscribe([this] { --living_; }));
      }
    }
  }

 private:
  int32_t living_ = 0;
  std::vector<Subscription> deaths_;
};

STATIC_NPC(f_gele_57_basic, QuestSpawner) {
  void OnRecv_click_dialog(FieldObject& pc) override {
    // For example, a click on f_gele_57_3_obj5 by a player on quest me09_24 asks for seven
    // monsters of level 18 within 8 of (-54.04, -44.62).
    static constexpr Rule kRules[] = {
        {"f_gele_57_1_obj2", "me07_15", "grummer_gele_57_1", 7, {82.98, 3.91}, 15, 15},
        {"f_gele_57_3_obj5", "me09_24", "deadbornscab-mage_gele_57_3", 7, {-54.04, -44.62}, 8, 18},
        {"f_gele_57_4_obj1", "me10_6", "rodellin_gele_57_4", 10, {59.82, -37.24}, 15, 20},
        {"f_gele_57_4_obj2", "me10_8", "panto-archer_gele_57_4", 7, {36.7, -70.9}, 15, 20},
        {"f_gele_57_4_obj3", "me10_15", "panto-javelin-elite_gele_57_4", 1, {112.57, -51.4}, 3, 20},
    };
    Spawn(pc, kRules);
    // The usual chat follows whether or not anything has spawned.
    QuestSpawner::OnRecv_click_dialog(pc);
  }
};

STATIC_NPC(f_zarododu_basic, QuestSpawner) {
  void OnRecv_click_dialog(FieldObject& pc) override {
    static constexpr Rule kRules[] = {
        {"siaul_out_obj1", "sub03_40", "jukopus_siaulai_out", 5, {58.2, 80.7}, 15, 9},
        {"siaul_out_obj2", "sub03_120", "chupacabra_siaulai_out", 5, {-68, 48}, 15, 9},
    };
    // The count of living monsters belongs to the script of one NPC, so a group at siaul_out_obj1
    // doesn't hold back the one at siaul_out_obj2.
    Spawn(pc, kRules);
    QuestSpawner::OnRecv_click_dialog(pc);
  }
};

// Lets the player continue a quest, or skip to a later one.
struct QuestChoice : no_react {
  struct Row {
    std::string_view Name, Quest, FollowUp, NextQuest;
  };
  // Must point to the NPC's own row before the first click, as both methods below read it
  // unchecked.
  const Row* row = nullptr;

  void OnRecv_click_dialog(FieldObject& pc) override {
    const auto dialogs = ClickDialog();
    // The question is queued ahead of the usual dialogue, which comes in either case.
    if (dialogs.size() >= 2 && QuestExtensions::HasQuestProgressChecker(pc, row->Quest)) Ask(pc, dialogs[1]);
    no_react::OnRecv_click_dialog(pc);
  }
  // At the first question "1" completes Quest with no next quest, and "2" opens FollowUp. There
  // "2" completes Quest and names NextQuest, while "1" changes nothing. At siaul_est_npc1, "2" and
  // "2" again thus completes me02_30 with me02_180 as the next.
  Str OnAnswer(FieldObject& pc, const Str& question, const Str& answer) override {
    const bool isFollowUp = question == row->FollowUp;
    if (answer == "2" && !isFollowUp) return row->FollowUp;
    if (answer == (isFollowUp ? "2" : "1")) QuestUtil::AutoQuestComplete(Self, &pc, row->Quest, isFollowUp ? Str(row->NextQuest) : Str());
    return "";
  }
};
SCRIPT_ROWS(QuestChoice, {"siaul_est_npc1", "me02_30", "siaul_est_npc1_JumpTaskTalk", "me02_180"},
            {"siaul_out_npc1", "me03_35", "siaul_out_npc1_JumpTaskTalk", "me03_190"});

// Takes the items that quests ask for.
STATIC_NPC(siaul_west_swapbox) {
  void OnInitialize() override { Self->Set("Level", 1); }
  void OnRecv_click_dialog(FieldObject& pc) override {
    static constexpr const char* kDialog = "siaul_west_swapbox";
    const auto dialogs = pc.DialogManager();
    if (!dialogs) return;
    for (const Str& quest : IES::GetStringArray(*Self, "Quest")) {
      ProgressCheckerState status{};
      if (!QuestUtil::TryGetQuestStatus(pc, quest, status) || status != ProgressCheckerState::Started) continue;
      // Quests whose items are still missing are passed over silently. Those that remain get a
      // task each, so one click can hand in several.
      if (!QuestUtil::HasQuestItem(pc, quest)) continue;
      // The task runs after this loop has moved on, so it holds its own copy of the quest's name
      // and a Ptr to the player instead of references.
      dialogs->AddTask(kDialog, {}, [npc = Self->Handle(), player = Ptr<FieldObject>(&pc), quest] {
        return QuestUtil::QuestCompleteDialog(npc, player, quest, kDialog);
      });
    }
  }
};

}  // namespace ZoneServerLib::Scripting::StaticNpc
