// NPCs and places that take players elsewhere.
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/MoreLinq.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocDialogManager.h"
#include "zone/Scripting/QuestUtil.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/StaticNpc/StaticNpcBase.h"

namespace ZoneServerLib::Scripting::StaticNpc {

using IES::IESTableManager::GetTable;

// Two maps for tests.
STATIC_NPC(system_skip) {
  void OnRecv_click_dialog(FieldObject& pc) override {
    const auto dialogs = ClickDialog();
    if (!dialogs.empty()) Ask(pc, dialogs[0]);
  }
  // There is only one question, so its name isn't looked at. Answers other than "1" and "2" just
  // close the dialogue.
  Str OnAnswer(FieldObject& pc, const Str&, const Str& answer) override {
    if (answer == "1") ScriptLib::Util::Warp(pc, "pvp_test_5vs5", {27.7, 34}, pc.LookDirection());
    if (answer == "2") ScriptLib::Util::Warp(pc, "pvp_mine", {35.681, 33.87}, pc.LookDirection());
    return "";
  }
};

// Takes the player to the place in its row.
struct WarpNpc : StaticNpcBase {
  void OnInitialize() override { Self->Set("Level", 1); }

 protected:
  Str DestZone() const { return Self->GetStringOrDefault("DestZone"); }
  void WarpToDest(FieldObject& pc, bool stopAuto) {
    // The row's X and Z make up the two coordinates of the map's plane, read as whole numbers.
    const Vec2 place(Self->GetInt("DestPosX"), Self->GetInt("DestPosZ"));
    ScriptLib::Util::Warp(pc, DestZone(), place, MoreLinq::GetDirOrDefault(*Self, "LookDir"), {.stopAuto = stopAuto});
  }
  void Refuse(FieldObject& pc, const Str& dialog) {
    if (const auto dialogs = pc.DialogManager()) dialogs->AddDialogMovie(Self->Handle(), dialog, {}, {}, false, {}, true);
  }
};

STATIC_NPC(warp_zone, WarpNpc) {
  // Warps in the action and not in the dialogue, so a click that goes to a quest still takes the
  // player along.
  void OnRecv_click_action(FieldObject& pc) override { WarpToDest(pc, false); }
};

// Only for players that have completed the quest that leads there.
STATIC_NPC(warp_ban, WarpNpc) {
  void OnRecv_click_action(FieldObject& pc) override {
    const auto zone = IES::IESTableManager::GetClass("Zone", DestZone());
    if (!zone) return Logger::Log::Error("", "warp_ban - warp npc has no dest zone");
    const auto quests = IES::GetStringArray(*zone, "PrecedeQuest");
    // A zone without PrecedeQuest is open to everyone. If it lists several quests, only the first
    // one counts.
    if (quests.empty() || QuestExtensions::IsCompletedQuest(pc, quests[0])) return WarpToDest(pc, false);
    const auto dialogs = ClickDialog();
    // Without a dialogue in the row the player is turned away without a word.
    if (!dialogs.empty()) Refuse(pc, dialogs[0]);
  }
};

STATIC_NPC(d_cmine01_2, WarpNpc) {
  // Works in the dialogue step, unlike warp_zone: a click that completes a quest neither warps nor
  // refuses.
  void OnRecv_click_dialog(FieldObject& pc) override {
    if (QuestExtensions::HasQuestProgressChecker(pc, "me24_32")) {
      WarpToDest(pc, true);
    } else {
      Refuse(pc, "d_cmine01_2_TaskTalk");
    }
  }
};

// Moves players that come near it to the other side.
STATIC_NPC(offmesh_move) {
  // Throws a player only on the update that first finds the handle in range, so standing there
  // does nothing more. The handle is noted even if Throw gave up early, and the next try comes
  // after the player has left and returned.
  void OnUpdate(double) override {
    const double range = Self->Get("Range");
    Seq<int32_t> inRange{empty};
    for (const auto& pc : Self->CurrentMap()->EnumeratePC(Self->Position(), range)) {
      inRange.Add(pc->Handle());
      if (!enteredMembers.Contains(pc->Handle())) Throw(*pc, range);
    }
    // Replaces the list instead of adding to it, which forgets those who have left.
    enteredMembers = inRange;
  }

 private:
  void Throw(FieldObject& pc, double range) {
    auto* npc = dynamic_cast<FieldObject*>(Owner().get());
    const auto links = IES::GetStringArray(*Self, "DestOffMeshLink");
    const Str map = Self->CurrentMap()->ClassName();
    // The links of a map are in a table named after the map, and not every map need have one, so
    // this is tested before the table is fetched.
    if (!npc->IsVisible(&pc) || links.empty() || !IES::IESTableManager::Contains(map)) return;
    const auto table = GetTable(map);
    if (!table->ContainsByGroup(links[0])) return;
    // Only the first link of the NPC and the first row of its group are used.
    const Vec3 dest = IES::GetVec3(*table->GetByGroup(links[0])[0], "DestPosition");
    const Vec2 look = MoreLinq::GetDirOrDefault(*Self, "LookDir");
    WarpDestMessage message;
    message.x = dest.X;
    // The plane of the map is X and Z of the 3D point, so Z becomes y here and the point's own Y
    // is not sent.
    message.y = dest.Z;
    message.lookX = look.X;
    message.lookY = look.Y;
    // This is where the NPC stands, not where the player is going; the destination is in x and y.
    message.targetPosX = Self->Position().X;
    message.targetPosY = Self->Position().Y;
    message.range = range;
    pc.Warp(&message, true);
    if (const auto dialogs = pc.DialogManager()) dialogs->AddDialogMovie(Self->GetStringOrDefault("Movie"));
  }

  Seq<int32_t> enteredMembers{empty};
};

}  // namespace ZoneServerLib::Scripting::StaticNpc
