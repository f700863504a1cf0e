// A player's craft quests: one for each material that a craft still needs.
#pragma once

#include <memory>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Promise.h"
#include "wire/Packet/Message/Quest.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::NonFieldObjects {
class ProgressCheckerCraft;
}

namespace ZoneServerLib::Components {

class FocQuestCraft : public FOComponent, public ILeaveWorldProcess {
 public:
  using Quest = Packet::Message::PKS_CZ_CREATE_CRAFT_QUEST::QUEST;

  FocQuestCraft();
  ~FocQuestCraft();

  void LoadProgressChecker(const Seq<DbIESObject>& checkers);
  // The craft of the first quest under way; 0 if there is none.
  virtual int32_t CurrentCraftClassId();
  virtual bool ContainsProgressChecker(int32_t triggerId);
  // Does nothing if the player has enough of the material already.
  virtual void CreateProgressChecker(int32_t craftClassId, const Quest& quest);
  // Resolves once the service has been told, or at once if there is nothing to cancel.
  virtual Promise<> CancelProgressChecker(int32_t triggerId);
  // Cancels all steps except those of that craft.
  virtual Promise<> CancelProgressCheckersWithoutCertainRecipe(int32_t craftClassId);

  Promise<> SaveData() override;
  void OnUpdate(double elapsedTime) override;
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void OnDispose() override;

 private:
  using Checker = std::shared_ptr<NonFieldObjects::ProgressCheckerCraft>;

  void AddProgressChecker(int32_t craftId, const Quest& quest, bool isNew, const Dict<Str, int32_t>& props);
  void StartProgressChecker(const Checker& checker);
  // `excludePromise`: the service isn't told.
  Promise<> CancelOrCompleteProgressChecker(const Checker& checker, bool complete, bool excludePromise);
  Promise<> UpdateDb_Value(const Checker& checker);
  bool IsListed(const Checker& checker) const;
  std::vector<Checker> Checkers() const;

  std::vector<Checker> _removeList, _addList;          // for the next update
  OrderedMap<int32_t, Checker> _progressCheckers;      // by the material's class id
  OrderedMap<int32_t, int32_t> _progressStartedValue;  // the counts that the service has
};

}  // namespace ZoneServerLib::Components
