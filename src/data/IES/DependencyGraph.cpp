#include "data/IES/DependencyGraph.h"

#include "base/Errors.h"

namespace IES {
namespace {

Seq<Sym> KeysOf(const auto& map) {
  Seq<Sym> keys{empty};
  for (const auto& [key, dependents] : map) keys.Add(key);
  return keys;
}

}  // namespace

void DependencyGraph::Add(Sym from, Sym to) {
  Seq<Sym>& dependents = dependents_[from];
  if (!dependents.Contains(to)) dependents.Add(to);
}
Seq<Sym> DependencyGraph::GetKeys() const { return KeysOf(dependents_); }
Seq<Sym> DependencyGraph::GetDependents(Sym key) const {
  const Seq<Sym>* dependents = dependents_.Find(key);
  return dependents ? *dependents : Seq<Sym>(empty);
}

ReadOnlyDependencyGraph::ReadOnlyDependencyGraph(const DependentsByName& referenced) : referenced_(referenced) {
  if (referenced.IsNull()) throw ArgumentNullError("referenced");
}
Seq<Sym> ReadOnlyDependencyGraph::GetKeys() const { return KeysOf(referenced_); }
Seq<Sym> ReadOnlyDependencyGraph::GetDependents(Sym key) const {
  const Seq<Sym>* dependents = referenced_.Find(key);
  return dependents ? *dependents : Seq<Sym>(empty);
}

}  // namespace IES
