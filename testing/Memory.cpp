/*
 * Asks AddressSanitizer's allocator where that replaces malloc, because mallinfo2 can't see its
 * heap.
 */
#include "testing/Memory.h"

#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
std::size_t Testing::AllocatedBytes() { return __sanitizer_get_current_allocated_bytes(); }
#else
#include <malloc.h>
std::size_t Testing::AllocatedBytes() { return mallinfo2().uordblks; }
#endif
