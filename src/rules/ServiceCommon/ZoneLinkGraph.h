// The links between zones, through the warps in them. Built from the tables once
// they are loaded, for one thread.
#pragma once

#include "base/Func.h"
#include "data/IES/Fwd.h"
#include "foundation/Util/DependencyGraph.h"
#include "foundation/Util/Vec2.h"

namespace ServiceCommon {

class ZoneLinkGraph {
 public:
  struct LinkPosition {
    ::Util::Vec2 from;   // where the warp stands
    ::Util::Vec2 to;     // where it leads to in the next zone
    int32_t warpId = 0;  // its row in "StaticNpc"
  };

  using FindTable = Func<Ptr<const IES::IESTable>(std::string_view name)>;

  // An error in the tables is logged, and only its link is left out.
  void Initialize();
  void Initialize(const FindTable& table) { Build(false, table); }
  // The same from the rows of the category "StaticNpc" alone, not also from others that have it in their name.
  void InitOnlyGraph();

  // A shortest way, both ends included. Absent if no warp leaves one of the two zones, empty if there is no way.
  Seq<Str> FindPath(const Str& start, const Str& end) const { return graph_.FindPath(start, end); }
  // Of a direct link. False, and zeros, if there is none.
  bool GetData(const Str& key1, const Str& key2, LinkPosition& linkPos) const { return graph_.GetData(key1, key2, linkPos); }
  // The zones that a warp leaves, and where the warps of one lead.
  Seq<Str> GetKeys() const { return graph_.GetKeys(); }
  Seq<Str> GetDependents(const Str& firstKey) const { return graph_.GetDependents(firstKey); }
  // In the DOT language.
  std::string DumpDirectedGraph() const { return graph_.DumpDirectedGraph(); }

 private:
  void Build(bool onlyStaticNpc, const FindTable& table);

  ::Util::DependencyGraph<Str, LinkPosition> graph_;
};

}  // namespace ServiceCommon
