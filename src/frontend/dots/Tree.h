// Decides which buttons, tabs and rows bear a dot. A node stands for one of them, or for one thing that is new or waits to be taken; it is
// active if its own rule says so, or if a node below it is. A NodeActivityHandler shows that.
//
//   Node& mail = tree.Add<MailNode>(menu, "Mail");
//   tree.Bind(tree.Find("Menu", "Mail"), Ref<MailTabHandler>::New(this));
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/Ref.h"
#include "base/Str.h"

namespace Dots {

class Node;
class Tree;

class NodeActivityHandler : public Counted {
 public:
  virtual ~NodeActivityHandler() = default;
  // False if it can't be shown now, so that it is tried again in the next frame.
  virtual bool OnActivityChanged(const Node& node) = 0;
  // It shows the node no more.
  virtual void InActive([[maybe_unused]] const Node& node) {}
};

class Node : public Counted {
 public:
  explicit Node(const Str& name, int32_t id = -1) : Name(name), Id(id) {}
  Node(const Node&) = delete;
  virtual ~Node();

  const Str Name;
  const int32_t Id;  // mostly that of the row which it stands for

  // As last calculated.
  bool Activity() const { return activitySelf_ || activeChildren_ > 0; }
  const std::vector<Ref<Node>>& Children() const { return children_; }
  Ptr<Node> Parent() const { return parent_; }
  // The nearest one from here downwards, itself included; null if there is none.
  Ptr<Node> Find(std::string_view name);
  Ptr<Node> Find(int32_t id);

 protected:
  virtual bool IsActivitySelf() const { return false; }
  // For kinds with `static constexpr bool kPolls = true`: asked in each frame whether all is to be calculated anew.
  virtual bool OnUpdate([[maybe_unused]] Tree& tree) { return false; }

 private:
  friend class Tree;
  template <class F>
  Ptr<Node> FindIf(F fits);
  void CalcActivity();
  void CountActiveChildren();

  std::vector<Ref<Node>> children_;
  Node* parent_ = nullptr;
  bool activitySelf_ = false;
  int32_t activeChildren_ = 0;
  Ref<NodeActivityHandler> handler_;
  std::optional<bool> shown_;  // what the handler has shown; none if it is to be told
};

class Tree {
 public:
  const Ref<Node> Root = Ref<Node>::New("Root");

  template <class Kind = Node, class... Args>
  Kind& Add(Node& parent, const Str& name, int32_t id = -1, const Args&... args) {
    const auto node = Ref<Kind>::New(name, id, args...);
    Append(parent, node);
    if constexpr (requires { Kind::kPolls; }) polled_.push_back(node);
    return *node;
  }
  // Their handlers switch off.
  void RemoveChildren(Node& node);
  void Clear() { RemoveChildren(*Root); }

  // Where a path of names and ids leads to, each found below the one before; null if there is nothing.
  template <class... Keys>
  Ptr<Node> Find(const Keys&... keys) const {
    Ptr<Node> node = Root.get();
    ((node = node ? node->Find(keys) : Ptr<Node>()), ...);
    return node;
  }

  // In place of the handler that it has, which switches off. Nothing for a node that isn't there.
  void Bind(Ptr<Node> node, const Ref<NodeActivityHandler>& handler);
  void Unbind(Ptr<Node> node);
  void UnbindAll(Ptr<Node> node);  // with all below it

  // All is calculated, and every handler told, in the next frame.
  void Invalidate();
  // Calculates only that node, with all below it. Handlers of nodes whose activity changes are told in the next frame.
  void CalcNodeActivity(Ptr<Node> node);
  // Tells every handler now, without calculating.
  void Reactivate();
  void Update();

  // A line a node.
  std::string Print() const;

 private:
  void Append(Node& parent, const Ref<Node>& child);
  static void Tell(Node& node);

  std::vector<Ref<Node>> bound_, polled_;  // handlers may bind and unbind while they are told: walk by index
  bool isInvalid_ = true;
};

}  // namespace Dots
