/*
 * Supplies editors with the node kinds grouped by family and with texts to show for them. A kind
 * alone gets its texts from one constant table, while a node's name is built from its settings
 * where it has telling ones. Adding a NodeKind means extending both the table and one of the three
 * family lists, as nothing here derives one from the other.
 */
#include "behavior/BehaviorTree/BTCosmetic.h"

#include "base/Format.h"
#include "base/Numbers.h"
#include "behavior/BehaviorTree/Nodes.h"
#include "behavior/BehaviorTree/Task.h"

namespace BehaviorTree {

namespace BTReflection {

std::span<const NodeKind> GetCompositeTypes() {
  using enum NodeKind;
  // Static, because the returned span only points at the array and must outlive the call.
  static constexpr NodeKind kinds[] = {DynamicLink, Prefab, PSelector, PSequence, RSelector, RSequence, Selector, Sequence};
  return kinds;
}

std::span<const NodeKind> GetDecoratorTypes() {
  using enum NodeKind;
  static constexpr NodeKind kinds[] = {Chance, Inverter, Succeeder, UntilFail};
  return kinds;
}

std::span<const NodeKind> GetLeafTypes() {
  using enum NodeKind;
  static constexpr NodeKind kinds[] = {Link, Task};
  return kinds;
}

const BTDisplayAttribute& GetDisplay(NodeKind kind) {
  static constexpr BTDisplayAttribute displays[] = {
      // in the order of NodeKind
      {"다이나믹 링크", "블랙보드의 값이 가리키는 트리를 실행합니다."},
      {"프리팹", "첫 번째 자식을 그대로 실행합니다."},
      {"동시 셀렉터", "모든 자식을 함께 실행하고, 하나가 성공하면 나머지를 중단하고 성공합니다."},
      {"동시 시퀀스", "모든 자식을 함께 실행하고, 하나가 실패하면 나머지를 중단하고 실패합니다."},
      {"랜덤 셀렉터", "무작위 순서로 자식을 실행하다가 하나가 성공하면 성공합니다."},
      {"랜덤 시퀀스", "무작위 순서로 자식을 실행하다가 하나가 실패하면 실패합니다."},
      {"셀렉터", "자식을 순서대로 실행하다가 하나가 성공하면 성공합니다."},
      {"시퀀스", "자식을 순서대로 실행하다가 하나가 실패하면 실패합니다."},
      {"%", "정해진 확률로 자식을 실행합니다."},
      {"!", "자식의 성공과 실패를 뒤바꿉니다."},
      {"무조건 성공", "자식이 끝나면 결과와 상관없이 성공합니다."},
      {"실패할 때 까지", "자식이 실패할 때까지 되풀이하고, 실패하면 성공합니다."},
      {"링크", "처음 실행될 때 지정한 트리로 바뀝니다."},
      {"테스크", "태스크 라이브러리의 함수를 실행합니다."}};
  // No range check: the table needs an entry for each NodeKind, in the same position. Chance, for
  // instance, is number 8 and finds the label "%".
  return displays[static_cast<size_t>(kind)];
}

}  // namespace BTReflection

namespace BTCosmetic {

// Only these four kinds show their settings; the rest fall back to the label of their kind, and
// the node's own Label is not used.
Str GetDisplayNameOf(const BTNode& node) {
  switch (node.Kind) {
    case NodeKind::Task: {
      const auto& task = static_cast<const Task&>(node);
      const std::string name = Format("{0}({1})", task.FunctionName, task.StrArgs());
      // The limit is appended only when the task uses one, so the same task reads Wait(3) without
      // it.
      return task.IsTimeLimitUsed() ? Format("{0} by {1}", name, task.TimeLimit) : name;
    }
    case NodeKind::Link:
      return static_cast<const Link&>(node).LinkedName.Text();
    case NodeKind::DynamicLink:
      return static_cast<const DynamicLink&>(node).LinkedNameKey.Text();
    case NodeKind::Chance:
      // Ratio is a fraction of one: 0.25 is shown as 25%.
      return Format("{0}%", RoundHalfEven(static_cast<const Chance&>(node).Ratio * 100));
    default:
      return GetDisplayNameOf(node.Kind);
  }
}

Str GetExplanationOf(const BTNode& node) {
  // A task never falls back to the general text for its kind. Its explanation comes from the bound
  // function, so it appears only after a library has been matched to the task.
  if (node.Kind != NodeKind::Task) return GetExplanationOf(node.Kind);
  const auto task = static_cast<const Task&>(node).TaskFunc;
  return task ? task->Display.Explanation : nullptr;
}

}  // namespace BTCosmetic
}  // namespace BehaviorTree
