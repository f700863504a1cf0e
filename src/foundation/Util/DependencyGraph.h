// A directed graph whose edges carry a value. A node that only receives edges isn't a key.
#pragma once

#include <algorithm>
#include <string>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "foundation/Logger/Log.h"

namespace Util {

template <class K, class D = int32_t>
class DependencyGraph {
 public:
  using Edges = OrderedMap<K, D>;

  // An edge that is there already keeps its value.
  void Add(const K& firstKey, const K& secondKey, D data = D()) { graph_[firstKey].TryAdd(secondKey, std::move(data)); }
  void Clear() { graph_.clear(); }

  // The nodes that edges leave, each with its edges, in the order of addition.
  const OrderedMap<K, Edges>& Nodes() const noexcept { return graph_; }
  Seq<K> GetKeys() const { return KeysOf(graph_); }
  bool ContainsKey(const K& firstKey) const { return graph_.contains(firstKey); }
  Seq<K> GetDependents(const K& firstKey) const {
    const Edges* edges = graph_.Find(firstKey);
    return edges ? KeysOf(*edges) : Seq<K>(base::empty);
  }
  bool GetData(const K& firstKey, const K& secondKey, D& data) const {
    const Edges* edges = graph_.Find(firstKey);
    const D* found = edges ? edges->Find(secondKey) : nullptr;
    data = found ? *found : D();
    return found;
  }

  // The fewest edges from one node to the other, both included; of equal paths the one whose
  // edges were added first. Empty if there is no way, absent if no edge leaves one of the two.
  Seq<K> FindPath(const K& firstKey, const K& secondKey) const {
    if (!ContainsKey(firstKey) || !ContainsKey(secondKey)) return {};
    Seq<K> queue{firstKey}, path(base::empty);
    OrderedMap<K, K> reachedFrom;
    for (size_t i = 0; i < queue.size(); ++i) {
      const K key = queue[i];
      if (key == secondKey) {
        for (K step = key;; step = reachedFrom.at(step)) {
          path.Add(step);
          if (step == firstKey) break;
        }
        std::reverse(path.Edit().begin(), path.Edit().end());
        return path;
      }
      const Edges* edges = graph_.Find(key);
      // A dead end: other ways may still lead there.
      if (!edges) Logger::Log::Error("_FindPath", Format("{0}Not Found in _graph", key));
      if (edges)
        for (const auto& [next, data] : *edges)
          if (reachedFrom.TryAdd(next, key).second) queue.Add(next);
    }
    return path;
  }

  static std::string DefaultFormatter(const K& firstKey, const K& secondKey) { return Format("\"{0}\" -> \"{1}\"", firstKey, secondKey); }
  // In the DOT language; `formatter` gives an edge's line.
  template <class F = decltype(&DefaultFormatter)>
  std::string DumpDirectedGraph(F formatter = &DefaultFormatter) const {
    std::string dump = "digraph G {\n";
    for (const auto& [first, edges] : graph_)
      for (const auto& [second, data] : edges) (dump += formatter(first, second)) += '\n';
    return dump + "}\n";
  }

 private:
  template <class Map>
  static Seq<K> KeysOf(const Map& map) {
    Seq<K> keys(base::empty);
    for (const auto& item : map) keys.Add(item.first);
    return keys;
  }

  OrderedMap<K, Edges> graph_;
};

}  // namespace Util
