/*
 * Drives an NPC's behaviour tree and keeps it supplied with data. Once the NPC is created, its
 * properties name the tree, and each late update then passes the elapsed time to Tick, which runs
 * the tree when its clock is due. The host starts asleep, so nothing runs until it is woken.
 * Tasks, battle start and scripts share the NPC's own properties as their data, and a tree that
 * throws is dropped while the NPC lives on.
 */
#include "zone/Ai/FocBTHost.h"

#include "base/Text.h"
#include "behavior/BehaviorTree/BTObject.h"
#include "behavior/BehaviorTree/BTObjectManager.h"
#include "behavior/BehaviorTree/Task.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/INpcScript.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::AI::Component {

namespace {

constexpr std::string_view kLogger = "FocBTHost";
const Sym kBTFileName{"BTFileName"}, kBehaviorTreeSet{"BehaviorTreeSet"}, kHandleOfBattleStarter{"HandleOfBattleStarter"};

}  // namespace

FocBTHost::FocBTHost() = default;
FocBTHost::~FocBTHost() = default;

Ptr<BehaviorTree::IBehavior> FocBTHost::BT() { return tree_.get(); }

void FocBTHost::Tick(double dtSec) {
  double sinceLastTick;
  // The order matters: the clock advances only with a tree that is awake, and sinceLastTick has a
  // value only after Update has returned true.
  if (!tree_ || isInSleep_ || !BTClock.Update(dtSec, sinceLastTick)) return;
  // A task may call SetBehavior during Behave; this second reference keeps the running tree alive
  // until it returns.
  const auto tree = tree_;
  // A task may have changed the tree before another one failed.
  const auto drop = [&] {
    if (tree_ == tree) tree_ = nullptr;
  };
  try {
    tree->Behave(Ptr<FieldObject>(Parent()), sinceLastTick);
  } catch (const BehaviorTree::TaskOperationFailureException& error) {
    Logger::Log::Error(kLogger,
                       "{0} - 비헤이비어 트리에서 예외가 발생했습니다. BT업데이트를 중지합니다. 노드 : {1}, 예외 메세지 : {2}. {3} stops "
                       "thinking: this task of its tree has failed.",
                       tree->FileName(), error.NodeName, error.what(), Parent()->ClassName());
    // Without a tree, Tick returns at once until SetBehavior succeeds. The same file name is then
    // no longer refused as a duplicate.
    drop();
  } catch (const std::exception& error) {
    Logger::Log::Error(kLogger,
                       "{0} - 비헤이비어 트리가 예외를 발생시켰습니다. BT업데이트를 중지합니다. 예외 메시지: {1}. {2} stops thinking: its "
                       "tree has failed.",
                       tree->FileName(), error.what(), Parent()->ClassName());
    drop();
  }
}

void FocBTHost::FOInitialized() {
  // Must come first: the row may supply the BTFileName that the next line reads.
  if (Parent()->ContainsKey(kBehaviorTreeSet)) InitBehaviorTreeSet();
  if (Parent()->ContainsKey(kBTFileName)) SetBehavior(Parent()->GetString(kBTFileName));
}

void FocBTHost::InitBehaviorTreeSet() {
  FieldObject& fo = *Parent();
  const Str name = fo.GetStringOrDefault(kBehaviorTreeSet);
  const auto row = IES::IESTableManager::GetClass("BehaviorTreeSet", name);
  if (!row) return Logger::Log::Error(kLogger, "not found class. {0}, {1}", name, fo.IES()->IdSpace());
  // A value from the row replaces the NPC's own property of the same name.
  for (const auto& [key, value] : row->GetEnumerator()) fo.Set(key, value);
}

bool FocBTHost::SetBehavior(const Str& fileName) {
  if (fileName.empty()) {
    Logger::Log::Warn(kLogger, "SetBehavior : 'null' or whitespace has been passed as argument.");
    return false;
  }
  // Leaves the present tree in place; it doesn't remove it.
  if (EqualsIgnoreCase(fileName, "None")) return false;
  if (tree_ && tree_->FileName() == fileName) {
    Logger::Log::Warn(kLogger, "duplicate setting bt file - {0}, fo:{1}", fileName, Parent()->ToString());
    return false;
  }
  const auto tree = BehaviorTree::BTObjectManager::Instantiate(fileName);
  if (!tree) return false;
  tree_ = tree;
  Parent()->Set(kBTFileName, fileName);
  tree_->DataTable(Parent()->IES());
  return true;
}

void FocBTHost::StartBattle(int32_t handle) {
  // Without a tree the handle is dropped, not kept for a tree set later.
  if (tree_) Parent()->Set(kHandleOfBattleStarter, handle);
}
void FocBTHost::SetDataTable(Sym key, double value) {
  if (tree_) Parent()->Set(key, value);
}

void FocBTHost::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  // The tree must be set before the NPC enters the map, or the script isn't asked here for its
  // variables.
  if (msgId != ServerMsg::enteredMap || !tree_) return;
  if (auto* script = dynamic_cast<Scripting::INpcScript*>(Parent()->ScriptClass().get()))
    script->OnRegisterBTEnvironmentVariables(Parent()->IES());
}

}  // namespace ZoneServerLib::AI::Component
