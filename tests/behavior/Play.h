// Trees whose tasks play a part. "a:RS" in the text of a tree stands for a task that answers
// Running, then Success, then Running again. What ran is written down by name, with "+"
// when it was resumed and "!" when it was aborted.
#pragma once

#include <string>

#include "behavior/BehaviorTree/BTObject.h"

class Play {
 public:
  explicit Play(const std::string& root);

  // "a b+ R": what ran, then the tree's result.
  std::string Pass(double deltaTime = 0.1);
  // Several passes, separated by "|".
  std::string Passes(int count);

  Ref<BehaviorTree::BTObject> Tree;

  // The text of a whole tree file.
  static std::string Xml(const std::string& root);
  static const BehaviorTree::TaskLibrary& Library();
};
