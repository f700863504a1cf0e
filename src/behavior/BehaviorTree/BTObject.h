// One tree: a root node and a blackboard, run pass by pass by its host.
#pragma once

#include <vector>

#include "behavior/BehaviorTree/BTNode.h"
#include "behavior/BehaviorTree/IBehavior.h"

namespace BehaviorTree {

struct HistoryRecord;

class BTObject final : public Counted, public IBehavior {
 public:
  // Raised after a pass that left other leaves running than the one before.
  base::Event<> OnTransitionOccur;
  // Raised with the new node when a link has put a tree in its place.
  base::Event<Ptr<BTNode>> LinkExpanded;

  Str Name;
  Ref<BTNode> Root;
  ReturnCode LastResult = ReturnCode::Invalid;

  // Records for tools; the engine itself writes none.
  std::vector<HistoryRecord> History;
  bool RecordEnabled = false;
  int32_t MaximumHistoryCount = 0;

  BTObject();
  BTObject(const BTObject&) = delete;
  ~BTObject();

  void Behave(BehaviorOwner behavior, double deltaTime) override;
  Ptr<IES::IESObject> DataTable() const override { return dataTable_; }
  void DataTable(Ptr<IES::IESObject> value) override { dataTable_ = value; }
  const Str& FileName() const override { return fileName_; }
  void FileName(Str value) { fileName_ = static_cast<Str&&>(value); }

  // Forgets the results of all nodes that aren't running.
  void ResetState();
  // Root and file name only.
  Ref<BTObject> DeepClone() const;

  // Each leaf tells how it ended.
  void Ran(const Leaf& leaf, ReturnCode result);

 private:
  Ptr<IES::IESObject> dataTable_;
  Str fileName_ = "";
  // The leaves that this pass and the one before it left running. Only compared: they may be gone.
  std::vector<const Leaf*> lastlyRunningLeaves_, reserve_;
};

}  // namespace BehaviorTree
