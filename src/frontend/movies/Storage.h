// Things while they are edited: each as it was handed in, which never changes, and a copy that does.
#pragma once

#include <algorithm>
#include <vector>

#include "base/Ref.h"

template <class T>
class Storage {
 public:
  struct Element {
    Ref<T> Origin, Editing, Before;
    bool IsUnchanged() const { return Editing.get() == Before.get(); }  // its copy wasn't replaced since
    void Revert() { Editing = Before = Origin->Clone(); }
  };

  const std::vector<Element>& Elements() const { return elements_; }
  size_t Count() const { return elements_.size(); }
  T& operator[](size_t index) const { return *elements_.at(index).Editing; }

  T& Add(const Ref<T>& origin) {
    elements_.push_back({origin});
    elements_.back().Revert();
    return *elements_.back().Editing;
  }
  // Remove and Change return false if `copy` isn't one of the elements' copies.
  bool Remove(const T& copy) {
    return std::erase_if(elements_, [&](const Element& each) { return each.Editing.get() == &copy; }) > 0;
  }
  bool Change(const T& copy, const T& to) {
    const auto found = std::ranges::find_if(elements_, [&](const Element& each) { return each.Editing.get() == &copy; });
    if (found == elements_.end()) return false;
    found->Editing = to.Clone();
    return true;
  }
  template <class F>
  void RevertIf(F isMeant) {
    for (Element& each : elements_)
      if (isMeant(*each.Editing)) each.Revert();
  }
  template <class F>
  void SortBy(F key) {
    std::ranges::stable_sort(elements_, {}, [&](const Element& each) { return key(*each.Editing); });
  }

 private:
  std::vector<Element> elements_;
};
