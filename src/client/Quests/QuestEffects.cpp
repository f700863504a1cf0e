/*
 * Turns the effect entries in quest data into messages for the client's queue. Loop effects have
 * state: QuestProcess matches them to the current checkers, then shows or hides each by its
 * distance to the player. Start, end and touch effects are sent once and forgotten. Init has to
 * set the zone name first, as effects are shown only for quests of that zone.
 */
#include "client/Quests/QuestEffects.h"

#include <algorithm>

#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Quests/ClientMessages.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/GUID.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"

namespace ClientLib::Quest {

using Util::Vec2;
namespace MsgID = Shared::EffectMsgID;

namespace {

constexpr double kPeriod = 0.1, kNear = 25;  // seconds, distance

// An entry is "effect:place:height", or with the name of an object in place of the place.
struct Entry {
  Str effect, where;
  double height = 0;
  // For entries whose second part is a place. TouchObject compares that part with a class name
  // instead and doesn't call this.
  Vec2 Place() const { return Util::StringParserNew::ToVec2Safe(where, Vec2::Invalid); }
};

// Entries with fewer parts are left out.
std::vector<Entry> ReadEntries(const IES::IPropertyView& quest, const char* property, std::string_view separators = ";") {
  std::vector<Entry> entries;
  for (const Str& item : IES::GetStringArray(quest, property, separators)) {
    const auto parts = Split(item.view(), ':');
    if (parts.size() < 3) continue;
    Entry& entry = entries.emplace_back(Entry{parts[0], parts[1]});
    TryParse(parts[2], entry.height);
  }
  return entries;
}

// One-off effects go out with handle 0. Loop effects pass their own handle, by which the later
// remove message names them.
void Tell(Client& client, const char* msgId, const Str& name = {}, Vec2 pos = {}, double height = 0, int32_t handle = 0) {
  const auto message = Ref<Shared::EffectMessage>::New();
  message->msgId = msgId;
  message->effectHandle = handle;
  message->effectName = name;
  message->effectPos = pos;
  message->effectHeight = height;
  client.MsgQueue.push_back(message);
}

}  // namespace

// While the quest runs.

void Common_QuestEffect::Hide(Client& client, LoopEffect& effect) {
  // Clears the flag and sends the message only if it was set, so repeated calls send one removal,
  // and the effect can be shown again later.
  if (std::exchange(effect.isShown, false)) Tell(client, MsgID::LoopEffectRemove, {}, {}, 0, effect.handle);
}

void Common_QuestEffect::QuestProcess(double deltaTime, const std::vector<Ref<ProgressChecker>>& checkers, Vec2 playerPosition,
                                      Client& client) {
  updateDelay_ += deltaTime;
  // Calls add up until more than 0.1 seconds have passed: with steps of 0.04 the third call, at
  // 0.12, does the work. The rest of 0.02 is dropped, not carried over.
  if (!(updateDelay_ > kPeriod)) return;
  updateDelay_ = 0;
  // Effects of a quest that is gone must be hidden before its entry is erased, because the handles
  // are lost with it.
  std::erase_if(loops_, [&](QuestLoops& quest) {
    const bool isGone = std::ranges::find(checkers, quest.checker) == checkers.end();
    if (isGone)
      for (LoopEffect& effect : quest.effects) Hide(client, effect);
    return isGone;
  });
  for (const auto& checker : checkers) {
    // Each checker is read once, when it first appears. Reading it again would create new handles
    // and lose track of effects that are already shown.
    if (!checker->ContainsKey("LoopEffect") || std::ranges::find(loops_, checker, &QuestLoops::checker) != loops_.end()) continue;
    QuestLoops& quest = loops_.emplace_back(QuestLoops{checker, {}});
    for (const Entry& entry : ReadEntries(*checker, "LoopEffect"))
      quest.effects.push_back({IES::GUIDGroup::CreateHandle(), entry.effect, entry.Place(), entry.height});
  }
  for (QuestLoops& quest : loops_) {
    const Str zone = quest.checker->GetStringOrDefault("Zone");
    // Quests of other zones are passed over without hiding anything; OnFieldMapRemoved does that
    // when the player leaves a map.
    if (zone.empty() || zone != zoneName_) continue;
    for (LoopEffect& effect : quest.effects) {
      // Squares are compared to save the root: 24 gives 576, below 625, and is near, while exactly
      // 25 is already away. Messages go out only when the state changes.
      if (playerPosition.SqrDistanceTo(effect.pos) >= kNear * kNear) {
        Hide(client, effect);
      } else if (!std::exchange(effect.isShown, true)) {
        Tell(client, MsgID::LoopEffect, effect.name, effect.pos, effect.height, effect.handle);
      }
    }
  }
}

// The entries and handles stay, only the flags are cleared, so the effects appear again when the
// player comes back.
void Common_QuestEffect::OnFieldMapRemoved(Client& client) {
  for (QuestLoops& quest : loops_)
    for (LoopEffect& effect : quest.effects) Hide(client, effect);
}

// The effect plays at the touched object's position. Nothing is remembered, so each touch plays it
// again.
void Common_QuestEffect::TouchObject(Client& client, const FieldObject& fo) {
  for (const auto& checker : client.Quests->Attached()) {
    if (checker->IdSpace() == "CraftQuest" || checker->GetStringOrDefault("Zone") != zoneName_) continue;
    for (const Entry& entry : ReadEntries(*checker, "TouchEffect", {}))
      if (entry.where == fo.ClassName()) Tell(client, MsgID::TouchEffect, entry.effect, fo.Position(), entry.height);
  }
}

// At its start and end.

void Common_QuestEffect::PlayOnce(Client& client, const Str& idspace, int32_t classId, const char* property, const char* msgId,
                                  const char* caller) const {
  if (idspace == "CraftQuest") return;
  const auto quest = IES::IESTableManager::GetClass(idspace, classId);
  // A missing row is logged under the caller's name and nothing is played.
  if (!quest) {
    Logger::Log::Fatal("Common_QuestEffect", "{0} fatal - not found {1} : {2}", caller, idspace, classId);
  } else if (quest->GetStringOrDefault("Zone") == zoneName_) {
    for (const Entry& entry : ReadEntries(*quest, property)) Tell(client, msgId, entry.effect, entry.Place(), entry.height);
  }
}

void Common_QuestEffect::StartQuest(Client& client, const Str& idspace, int32_t classId) {
  const auto checker = FindProgressChecker(client, idspace, classId);
  // Without a checker, or with one whose IsLoad is 0, the quest counts as newly begun.
  if (!checker || checker->GetIntOrDefault("IsLoad") == 0)
    PlayOnce(client, idspace, classId, "StartEffect", MsgID::StartEffect, "StartQuest");
}
void Common_QuestEffect::EndQuest(Client& client, const Str& idspace, int32_t classId) {
  PlayOnce(client, idspace, classId, "EndEffect", MsgID::EndEffect, "EndQuest");
}

}  // namespace ClientLib::Quest
