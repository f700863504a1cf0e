/*
 * Builds small graphs edge by edge and compares paths, stored data and the text dump with exact
 * results. The first test also swaps in its own logger, so that what a search reports can be read
 * back as text. The second relies on repeated edges and on the order in which they were added.
 */
#include <gtest/gtest.h>

#include "base/Text.h"
#include "foundation/Util/DependencyGraph.h"

namespace {

TEST(DependencyGraph, FindsTheShortestWay) {
  Util::DependencyGraph<Str> graph;
  for (const auto& [from, to] : {std::pair("town", "cave"),
                                 {"town", "field"},
                                 {"town", "gate"},
                                 {"field", "tower"},
                                 {"gate", "tower"},
                                 {"tower", "town"},
                                 {"island", "town"}})
    graph.Add(from, to);

  // Joins name and format into one growing text, which is why it is read right after the first
  // search.
  struct : Logger::DefaultLogger {
    std::string text;
    void Error(std::string_view name, std::string_view format, Logger::LogArgs) override { ((text += name) += ' ') += format; }
  } errors;
  Logger::Log::logger(&errors);
  // Keeps two outcomes apart: a null way becomes "none", while an empty one joins to "".
  const auto path = [&](const char* from, const char* to) {
    const auto way = graph.FindPath(from, to);
    return way.IsNull() ? "none" : Join(" ", way);
  };
  // The cave leads nowhere, which must not end the search.
  EXPECT_EQ(path("town", "tower"), "town field tower");
  EXPECT_EQ(errors.text, "_FindPath caveNot Found in _graph");
  EXPECT_EQ(path("field", "field"), "field");
  EXPECT_EQ(path("town", "island"), "");
  EXPECT_EQ(path("town", "cave"), "none");
  // The logger lives on this test's stack, so it must be unset before the test returns.
  Logger::Log::logger(nullptr);
}

TEST(DependencyGraph, KeepsTheFirstEdge) {
  Util::DependencyGraph<Str, double> graph;
  EXPECT_EQ(graph.DumpDirectedGraph(), "digraph G {\n}\n");
  graph.Add("a", "b", 1.5);
  graph.Add("a", "b", 2);
  graph.Add("a", "c");
  double data;
  EXPECT_TRUE(graph.GetData("a", "b", data));
  EXPECT_EQ(data, 1.5);
  // A failed look-up overwrites the 1.5 from before with 0.
  EXPECT_FALSE(graph.GetData("b", "a", data));
  EXPECT_EQ(data, 0);
  EXPECT_EQ(graph.GetDependents("a"), Seq<Str>({"b", "c"}));
  EXPECT_EQ(graph.GetKeys(), Seq<Str>({"a"}));
  EXPECT_EQ(graph.DumpDirectedGraph(), "digraph G {\n\"a\" -> \"b\"\n\"a\" -> \"c\"\n}\n");
}

}  // namespace
