// Test NPCs that gather players for a battle. The map's own script runs it by the map's "PVPSequence", "PVESequence" and
// "StartTime", and by the places of the teams, which are properties of the NPC.
#include <span>

#include "base/Format.h"
#include "base/Numbers.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Npc/NpcTools.h"
#include "zone/Scripts/StaticNpc/StaticNpcBase.h"

namespace ZoneServerLib::Scripting::StaticNpc {

struct BattleMenu : StaticNpcBase {
 protected:
  // Each team has five places, from 1 on, with the handles of its players.
  int32_t PlaceOf(std::string_view team, int32_t handle) {
    // A place that was never set reads as 0, the same as a free one. So a search for handle 0
    // finds the first free place, while a player's handle finds that player's place. The result 0
    // means that there is none, which is why places start at 1.
    for (int32_t place = 1; place <= 5; ++place)
      if (Self->GetIntOrDefault(Format("{0}{1}", team, place)) == handle) return place;
    return 0;
  }
  // Places beyond the fifth are reached only by a caller that asks for them, as the PvP NPC does
  // when it is initialized.
  void Clear(std::string_view team, int32_t places = 5) {
    for (int32_t place = 1; place <= places; ++place) Self->Set(Format("{0}{1}", team, place), 0);
  }
  // Gives the player the first free place, if there is one.
  void Join(FieldObject& pc, std::string_view team, std::string_view notice) {
    const int32_t place = PlaceOf(team, 0);
    // A full team is left as it is, without a notice. Whether the player already has a place isn't
    // checked here; the callers must do that first.
    if (place == 0) return;
    Self->Set(Format("{0}{1}", team, place), pc.Handle());
    Announce(notice, pc);
  }
  // "Ann,Bob"
  Str Members(std::string_view team) {
    std::string names;
    for (int32_t place = 1; place <= 5; ++place) {
      const int32_t handle = Self->GetIntOrDefault(Format("{0}{1}", team, place));
      const auto member = handle ? Self->CurrentMap()->GetFieldObject(handle) : nullptr;
      // A handle can outlast its player's stay on the map. Such a place is left out of the list,
      // but it isn't freed here.
      if (!member || !member->HasTag(EFOTag::PC)) continue;
      if (!names.empty()) names += ',';
      names += member->Name();
    }
    return names;
  }
  // The player's family name becomes the only argument of the notice.
  void Announce(std::string_view notice, FieldObject& pc) { Announce(notice, Seq<Str>{FamilyNameOf(pc)}); }
  void Announce(std::string_view notice, const Seq<Str>& args = Seq<Str>(empty)) {
    NoticeHelper::SendNoticeBroadcast(Ptr<FieldObject>(Self), notice, args);
  }
  bool IsBattleOn() {
    const auto map = Self->CurrentMap();
    // Either kind of battle counts, so a running one keeps the menus of both NPCs closed on that
    // map.
    return map->GetIntOrDefault("PVPSequence") >= 1 || map->GetIntOrDefault("PVESequence") >= 1;
  }
  void Start(std::string_view sequence) {
    // The time is set before the sequence, so that it is in place when the battle counts as
    // started. From then on IsBattleOn is true and a click opens no menu.
    Self->CurrentMap()->Set("StartTime", 5);
    Self->CurrentMap()->Set(sequence, 1);
  }
  static void Leave(FieldObject& pc) { ScriptLib::Util::Warp(pc, "zarododu", {33.7, 53.7}, pc.LookDirection()); }
};

STATIC_NPC(npc_5vs5_pvp_test, BattleMenu) {
  static constexpr std::string_view kBlue = "BlueTeam", kRed = "RedTeam";

  void OnInitialize() override {
    for (const auto team : {kBlue, kRed}) Clear(team, 10);
    Self->Set("PVPSequence", 0);
  }
  void OnRecv_click_dialog(FieldObject& pc) override {
    if (!IsBattleOn()) Ask(pc, "npc_5vs5_pvp_test");
  }
  // The lists are built from the places on each call, so they show who is on the map at that time.
  Dict<Str, Str> Arguments() override { return {{"BlueMembers", Members(kBlue)}, {"RedMembers", Members(kRed)}}; }
  Str OnAnswer(FieldObject& pc, const Str&, const Str& answer) override {
    if (answer == "1" || answer == "2") {
      const bool isBlue = answer == "1";
      // Both teams are searched, so a player can't join twice or change sides. The way out of a
      // team is answer 4, which empties both.
      if (!PlaceOf(kBlue, pc.Handle()) && !PlaceOf(kRed, pc.Handle()))
        Join(pc, isBlue ? kBlue : kRed, isBlue ? "TeamBattle_1" : "TeamBattle_2");
    } else if (answer == "3") {
      Start("PVPSequence");
    } else if (answer == "4") {
      // The places are emptied before the notice goes out, so players who read it can join again
      // at once.
      for (const auto team : {kBlue, kRed}) Clear(team);
      Announce("TeamBattle_3");
    } else if (answer == "5") {
      Leave(pc);
    }
    return "";
  }
};

namespace {

// The spans only point to the arrays below, which last as long as the program. The random lists
// can therefore differ in length, here from 2 to 10 names.
struct Episode {
  std::span<const std::string_view> Fixed, Random;
};

// The order matters: choice 1 of the episode's menu takes the first name, choice 4 the last. A
// fixed list needs four names for that reason.
constexpr std::string_view kFixed1[] = {"golem_questdungeon_zarododu", "woodspirit_questdungeon_zarododu",
                                        "bube-warrior_questdungeon_zarododu", "spector_m_questdungeon_zarododu"};
constexpr std::string_view kRandom1[] = {"rocktortugar_questdungeon_zarododu", "poata_questdungeon_zarododu"};
constexpr std::string_view kFixed2[] = {"panto_boss_capria_questdungeon_gele", "biteregina_questdungeon_gele",
                                        "mummygust_questdungeon_gele", "zesty_questdungeon_gele"};
constexpr std::string_view kRandom2[] = {
    "simorph_questdungeon_gele",      "mushcaria_questdungeon_gele",    "minotaurs_questdungeon_gele",
    "throneweaver_questdungeon_gele", "nepenthes_questdungeon_gele",    "unknocker_questdungeon_gele",
    "strongholder_questdungeon_gele", "malletwyvern_questdungeon_gele", "necrovanter_questdungeon_gele"};
constexpr std::string_view kFixed3[] = {"simorph_questdungeon_abbey", "iltiswort_questdungeon_abbey",
                                        "velniamonkey_hunger_questdungeon_abbey", "deathweaver_questdungeon_abbey"};
constexpr std::string_view kRandom3[] = {"hori_chaser_boss_questdungeon_abbey", "gremlin_questdungeon_abbey",
                                         "lapfighter_boss_questdungeon_abbey",  "lapezard_questdungeon_abbey",
                                         "lapearcher_questdungeon_abbey",       "mummygust_questdungeon_abbey",
                                         "minotaurs_questdungeon_abbey",        "lapflammer_questdungeon_abbey"};
constexpr std::string_view kFixed4[] = {"sparnasmen_questdungeon_thorn", "harpeia_questdungeon_thorn", "stout_questdungeon_thorn",
                                        "gaigalas_questdungeon_thorn"};
constexpr std::string_view kRandom4[] = {
    "moyabruka_questdungeon_thorn",  "merregina_questdungeon_thorn", "woodspirit-blue_questdungeon_thorn", "clymen_questdungeon_thorn",
    "colimencia_questdungeon_thorn", "mothtem_questdungeon_thorn",   "chafer_questdungeon_thorn",          "bramble_questdungeon_thorn",
    "velnewt_questdungeon_thorn",    "meduoliai_questdungeon_thorn"};
// Also ordered: the menu whose name ends in 1 uses the first entry. A new episode needs an entry
// here, a menu with the next digit, and a wider range of choices in OnAnswer.
constexpr Episode kEpisodes[] = {{kFixed1, kRandom1}, {kFixed2, kRandom2}, {kFixed3, kRandom3}, {kFixed4, kRandom4}};

// The episodes' own menus are named by kBossMenu and a digit, such as "npc_pve_test_episode2".
constexpr std::string_view kTeam = "Team", kMenu = "npc_pve_test", kEpisodeMenu = "npc_pve_test_monchoice",
                           kCancelMenu = "npc_pve_test_cancle", kBossMenu = "npc_pve_test_episode";

}  // namespace

STATIC_NPC(npc_pve_test, BattleMenu) {
  void OnInitialize() override {
    Clear(kTeam);
    // Gives the three properties a value before a menu is answered, as they are later read by
    // GetInt, which is passed no default.
    ForgetBoss();
  }
  void OnRecv_click_dialog(FieldObject& pc) override {
    if (!IsBattleOn()) AskNow(pc, kMenu);
  }
  Dict<Str, Str> Arguments() override { return {{"TeamMembers", Members(kTeam)}}; }

  Str OnAnswer(FieldObject& pc, const Str& question, const Str& answer) override {
    int32_t choice = 0;
    // The menus of this NPC are answered with numbers, so anything else is dropped before the
    // question is looked at.
    if (!TryParse(answer, choice)) return "";
    if (question == kMenu) {
      OnMenu(pc, choice);
    } else if (question == kEpisodeMenu) {
      // Choice 3 opens "npc_pve_test_episode3", and the last digit carries the episode over to the
      // next answer.
      if (choice >= 1 && choice <= 4) AskNow(pc, Format("{0}{1}", kBossMenu, choice));
    } else if (question == kCancelMenu) {
      // The order matters: RemoveBoss finds the boss by "MonHandle", which ForgetBoss sets to 0.
      // The other way round, the boss would stay on the map.
      if (choice == 1) RemoveBoss(), ForgetBoss();
      if (choice == 1 || choice == 2) AskNow(pc, kMenu);
    } else if (choice >= 1 && choice <= 5) {
      // The episode is read from the end of the question's name: '3' - '1' is 2, the third entry.
      // This branch takes every question not matched above, so such names must end in a digit from
      // 1 to 4.
      SetBossMonster(pc, kEpisodes[question.view().back() - '1'], choice);
      AskNow(pc, kMenu);
    }
    return "";
  }

 private:
  void OnMenu(FieldObject& pc, int32_t choice) {
    // The place serves as a yes or no, since 0 means that the player has none.
    const bool isMember = PlaceOf(kTeam, pc.Handle());
    if (choice == 1) {
      if (!isMember) Join(pc, kTeam, "BossBattle_1");
    } else if (choice == 2 || choice == 3) {
      // Choosing a boss and starting the battle are for members. Others cause a notice with their
      // name, and nothing changes.
      if (!isMember) return Announce("BossBattle_11", pc);
      if (choice == 3) {
        Start("PVESequence");
        // The battle begins with a count of 0 and no boss marked as chosen. "MonHandle" is kept,
        // so RemoveBoss can still find the one that was created.
        Self->Set("MonCount", 0);
        Self->Set("PVESet", 0);
        return;
      }
      if (Self->GetInt("PVESet") >= 1) AskNow(pc, kCancelMenu);
      AskNow(pc, kEpisodeMenu);
    } else if (choice == 4) {
      Clear(kTeam);
      RemoveBoss();
      Announce("BossBattle_2");
    } else if (choice == 5) {
      Leave(pc);
    }
  }

  void ForgetBoss() {
    for (const char* name : {"MonHandle", "MonCount", "PVESet"}) Self->Set(name, 0);
  }
  void RemoveBoss() {
    const int32_t handle = Self->GetInt("MonHandle");
    // With handle 0 nothing is looked up, and a boss that is already gone gives null. In each case
    // the handle is cleared afterwards, so a second call does no harm.
    if (const auto boss = handle ? Self->CurrentMap()->GetFieldObject(handle) : nullptr) boss->Suicide();
    Self->Set("MonHandle", 0);
  }
  // The fifth choice is a random boss.
  void SetBossMonster(FieldObject& pc, const Episode& episode, int32_t choice) {
    // The choice must be from 1 to 5, which OnAnswer has checked. Choices 1 to 4 are shifted by
    // one to index the fixed list.
    const std::string_view name =
        choice <= 4 ? episode.Fixed[choice - 1] : episode.Random[::Util::RAND::RangeInt(0, static_cast<int32_t>(episode.Random.size()))];
    // Checked before anything is created, so an unknown name leaves a warning and the properties
    // of the NPC as they were.
    if (!IES::IESTableManager::GetClass("Npc", name)) return Logger::Log::Warn(kMenu, "not found npc : {0}, {1}", Self->ToString(), name);
    const auto boss = ScriptLib::Util::CreateNPC(*Self->CurrentMap(), name, {-13.214, 18.961}, 0, pc.Level());
    if (!boss) return;
    // A MaxHPFix of 1000 becomes something between 4000 and 5000. The HP is set after that,
    // because the boss would otherwise start with the HP of its smaller maximum.
    boss->Set("MaxHPFix", boss->GetOrDefault("MaxHPFix") * ::Util::RAND::Range(4, 5));
    boss->HP(boss->MaxHP());
    // The handle is what RemoveBoss later finds the boss by, and "PVESet" tells OnMenu that one
    // has been chosen.
    Self->Set("MonHandle", boss->Handle());
    Self->Set("PVESet", 1);
    // The name is sent as an "[Npc:...]" tag around the row's name, not as plain text.
    Announce("BossBattle_9", Seq<Str>{Format("[Npc:{0}]", name)});
  }
};

}  // namespace ZoneServerLib::Scripting::StaticNpc
