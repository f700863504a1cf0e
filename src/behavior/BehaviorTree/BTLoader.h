// Reads and writes the files of behaviour trees:
//
//   <BTObject Name="npc_idle">
//     <Selector desc="until the player comes">
//       <Task func="IsDead" />
//       <Chance Ratio="0.5"> <Task func="WalkAroundGenPos" arg="5" TimeLimit="20" /> </Chance>
//       <Link BTObject="npc_chaser" />
//
// Every NodeKind but Prefab is an element. Unknown attributes are ignored, missing ones
// take their defaults.
#pragma once

#include <initializer_list>
#include <vector>

#include "base/Ref.h"
#include "base/Str.h"
#include "behavior/BehaviorTree/Fwd.h"

namespace BehaviorTree {

class BTLoader {
 public:
  // Without libraries it leaves the tasks unbound.
  BTLoader(std::initializer_list<const TaskLibrary*> libraries = {}) : libraries_(libraries) {}

  // Reads one tree, the document's root element. Each task gets the function that the first
  // library has under its name; a task without one stays in the tree and is logged.
  // Throws if the file can't be read or the text is malformed.
  Ref<BTObject> LoadBTObject(const Str& url) const;
  Ref<BTObject> ParseBTObject(std::string_view text) const;
  // A tree for each BTObject element, wherever it stands.
  std::vector<Ref<BTObject>> LoadBTObjects(const Str& url) const;
  std::vector<Ref<BTObject>> ParseBTObjects(std::string_view text) const;

  // Throws if the file can't be written or a link names no tree.
  static void SaveBTObject(const Str& url, const BTObject& tree);
  static Str SaveBTObject(const BTObject& tree);

 private:
  std::vector<Ref<BTObject>> Read(std::string_view text, const char* operation, bool isAll) const;

  std::vector<const TaskLibrary*> libraries_;
};

}  // namespace BehaviorTree
