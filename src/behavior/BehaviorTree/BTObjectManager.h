// The registry of trees that all of the program shares. Trees are loaded into it once;
// to run one, take a copy. Any thread may call it.
#pragma once

#include <initializer_list>

#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "behavior/BehaviorTree/Fwd.h"

namespace BehaviorTree::BTObjectManager {

// Loads a tree file and registers the tree under its file name in lower case.
// Throws if the file can't be read.
void Parse(std::string_view fullPathfilename, const TaskLibrary& btLibraryClass);
// The same for the text of a tree. Of several libraries the first one that knows a task gives it.
void ParseFromString(std::string_view text, std::string_view filename, const TaskLibrary& btLibraryClass);
void ParseFromString(std::string_view text, std::string_view filename, std::initializer_list<const TaskLibrary*> btLibraryClasses);

// Under exactly that name, in place of any tree there. The tree is the registry's from then on.
void RegisterPrototype(std::string_view name, Ref<BTObject> btObject);
// The tree that was there, or null.
Ref<BTObject> DeregisterPrototype(std::string_view name);
// Whether the name, in lower case, is registered.
bool HasPrototype(std::string_view name);
// A copy of the tree of that name in any letter case, with or without path and extension; null if there is none.
Ref<BTObject> Instantiate(const Str& name);
// A tree that runs the named ones side by side.
Ref<BTObject> MergeAsPSequence(const Str& name, const Seq<Str>& fileNames);

// Gives the nodes under `to` the results of those under `from`, in depth-first order.
void MirrorTreeState(Ptr<BTNode> from, Ptr<BTNode> to);

}  // namespace BehaviorTree::BTObjectManager
