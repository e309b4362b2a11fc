#include "platform/core/BlockPool.h"

#include <new>

namespace platform {
namespace {

// Free blocks are kept for reuse in 16 lists: one for blocks of up to 64 bytes, one for up to 128, and so on.
// Blocks of more than 1,024 bytes are rare, so they are freed at once.
constexpr size_t Step = 64, Classes = 16;

#ifdef __SANITIZE_ADDRESS__
constexpr bool KeepsBlocks = false;  // AddressSanitizer finds only errors in memory that is really freed
#else
constexpr bool KeepsBlocks = true;
#endif

struct Free {
    Free* next;
};
Free* freeBlocks[Classes] = {};

size_t ClassOf(size_t size) { return (size - 1) / Step; }

}  // namespace

void* BlockPool::Take(size_t size) {
    auto number = ClassOf(size);
    if (!KeepsBlocks || number >= Classes) return ::operator new(size);
    auto block = freeBlocks[number];
    if (!block) return ::operator new((number + 1) * Step);
    freeBlocks[number] = block->next;
    return block;
}

void BlockPool::GiveBack(void* block, size_t size) {
    auto number = ClassOf(size);
    if (!KeepsBlocks || number >= Classes) return ::operator delete(block);
    freeBlocks[number] = new (block) Free{freeBlocks[number]};
}

}  // namespace platform
