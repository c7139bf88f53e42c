#pragma once

#include <concepts>

namespace Engine {

// An intrusive doubly linked list: adding and removing a node allocates nothing, and a node unlinks itself when it is
// destroyed. A node is in at most one list.
class ListNode {
 public:
  ListNode() = default;
  ListNode(const ListNode&) = delete;
  ListNode& operator=(const ListNode&) = delete;
  ~ListNode() { Unlink(); }

  bool IsLinked() const { return next != this; }
  void Unlink() {
    previous->next = next;
    next->previous = previous;
    previous = next = this;
  }

 private:
  template <class T>
  friend class List;

  void InsertBefore(ListNode& place) {
    Unlink();
    previous = place.previous;
    next = &place;
    previous->next = this;
    place.previous = this;
  }

  ListNode* previous = this;
  ListNode* next = this;
};

template <class T>
class List {
 public:
  ~List() {
    while (!IsEmpty()) head.next->Unlink();
  }

  bool IsEmpty() const { return !head.IsLinked(); }
  T& Front() { return static_cast<T&>(*head.next); }
  void PushBack(T& node) { static_cast<ListNode&>(node).InsertBefore(head); }
  void PushFront(T& node) { static_cast<ListNode&>(node).InsertBefore(*head.next); }
  void InsertAfter(T& place, T& node) {
    static_cast<ListNode&>(node).InsertBefore(*static_cast<ListNode&>(place).next);
  }

  // Moves every node of the other list to the end of this one.
  template <std::derived_from<T> U>
  void Take(List<U>& other) {
    if (other.IsEmpty()) return;
    other.head.next->previous = head.previous;
    other.head.previous->next = &head;
    head.previous->next = other.head.next;
    head.previous = other.head.previous;
    other.head.next = other.head.previous = &other.head;
  }

  // The visitor may remove the node that it is given, but no other.
  template <class Visitor>
  void ForEach(Visitor visit) const {
    for (ListNode* node = head.next; node != &head;) {
      ListNode* following = node->next;
      visit(static_cast<T&>(*node));
      node = following;
    }
  }

  // The last node that passes the test, or null.
  template <class Test>
  T* FindLast(Test test) const {
    for (ListNode* node = head.previous; node != &head; node = node->previous)
      if (test(static_cast<T&>(*node))) return static_cast<T*>(node);
    return nullptr;
  }

 private:
  template <class U>
  friend class List;

  ListNode head;
};

}  // namespace Engine
