// Which calculated properties read which others: an edge from X to Y says that Y reads X,
// so that Y must be computed again when X changes.
#pragma once

#include "base/Counted.h"
#include "base/Dict.h"
#include "base/Seq.h"
#include "base/Sym.h"

namespace IES {

using DependentsByName = Dict<Sym, Seq<Sym>>;

class IDependencyGraph : public Counted {
 public:
  virtual ~IDependencyGraph() = default;
  virtual void Add(Sym from, Sym to) = 0;
  virtual Seq<Sym> GetKeys() const = 0;
  virtual bool ContainsKey(Sym key) const = 0;
  virtual Seq<Sym> GetDependents(Sym key) const = 0;
  virtual void Clear() = 0;
  // The edges, if they never change; else null.
  virtual const DependentsByName* Fixed() const { return nullptr; }
};

// Recorded while formulas run.
class DependencyGraph final : public IDependencyGraph {
 public:
  void Add(Sym from, Sym to) override;
  Seq<Sym> GetKeys() const override;
  bool ContainsKey(Sym key) const override { return dependents_.contains(key); }
  Seq<Sym> GetDependents(Sym key) const override;
  void Clear() override { dependents_.clear(); }

 private:
  OrderedMap<Sym, Seq<Sym>> dependents_;
};

// Given in advance: objects of a kind share one map. Adding and clearing do nothing.
class ReadOnlyDependencyGraph final : public IDependencyGraph {
 public:
  // ArgumentNullError for an absent map.
  explicit ReadOnlyDependencyGraph(const DependentsByName& referenced);

  void Add(Sym, Sym) override {}
  Seq<Sym> GetKeys() const override;
  bool ContainsKey(Sym key) const override { return referenced_.contains(key); }
  Seq<Sym> GetDependents(Sym key) const override;
  void Clear() override {}
  const DependentsByName* Fixed() const override { return &referenced_; }

 private:
  const DependentsByName referenced_;
};

}  // namespace IES
