/*
 * Lends filters two kinds of memory through tables of procedures: handles, which can change size
 * and address while unlocked, and buffers, which stay in place until they are freed. What is
 * handed out and taken back is counted in one shared record, so comparing GetLent before and after
 * some work shows whether everything came back.
 */
#include "host/Memory.h"

#include <algorithm>
#include <cstring>
#include <memory>
#include <new>

namespace Canvara {

struct HandleData {
  std::unique_ptr<char[]> bytes;
  std::int32_t size;
  // Locks nest: the memory may move again only when this is back at zero.
  int locks = 0;
};

struct BufferData {
  std::unique_ptr<char[]> bytes;
};

}  // namespace Canvara

namespace Memory {
namespace {

using Canvara::Buffer;
using Canvara::Handle;
using Canvara::Result;

constexpr std::int32_t kBufferSpace = 512 << 20;

Lent lent;

// Null when there is no memory. A block of no bytes has an address too.
std::unique_ptr<char[]> Allocate(std::int32_t size) {
  if (size < 0) return nullptr;
  // The closing parentheses fill the block with zeros.
  return std::unique_ptr<char[]>(new (std::nothrow) char[std::max(size, 1)]());
}

// Gives the handle other memory.
bool Move(Handle handle, std::int32_t size) {
  std::unique_ptr<char[]> bytes = Allocate(size);
  if (!bytes) return false;
  // Copies what fits both sizes: from 10 bytes to 4 it takes 4, and from 4 to 10 it also takes 4,
  // leaving six zeros behind them.
  std::memcpy(bytes.get(), handle->bytes.get(), std::min(size, handle->size));
  handle->bytes = std::move(bytes);
  handle->size = size;
  return true;
}

Handle Make(std::int32_t size) {
  std::unique_ptr<char[]> bytes = Allocate(size);
  if (!bytes) return nullptr;
  ++lent.handles;
  return new Canvara::HandleData{std::move(bytes), size};
}

void Dispose(Handle handle) {
  if (!handle) return;
  --lent.handles;
  // Locks still held go with the handle, or the total would never come down again.
  lent.locks -= handle->locks;
  delete handle;
}

std::int32_t GetSize(Handle handle) { return handle ? handle->size : 0; }

Result SetSize(Handle handle, std::int32_t size) {
  // A locked handle is refused, since someone holds its address.
  if (!handle || handle->locks) return Canvara::kBadParameter;
  return Move(handle, size) ? Result{0} : Canvara::kMemoryFull;
}

char* Lock(Handle handle, std::uint8_t) {
  if (!handle) return nullptr;
  ++handle->locks;
  ++lent.locks;
  return handle->bytes.get();
}

void Unlock(Handle handle) {
  if (!handle || !handle->locks) return;
  --lent.locks;
  // Memory that may move does: whoever still uses the old address is found out.
  if (--handle->locks == 0) Move(handle, handle->size);
}

std::int32_t Recover(std::int32_t) { return 0; }

Result AllocateBuffer(std::int32_t size, Buffer* buffer) {
  std::unique_ptr<char[]> bytes = Allocate(size);
  if (!bytes) return Canvara::kMemoryFull;
  ++lent.buffers;
  *buffer = new Canvara::BufferData{std::move(bytes)};
  return 0;
}

// A buffer never moves, so locking only gives the address and there is nothing to count or undo.
char* LockBuffer(Buffer buffer, std::uint8_t) { return buffer ? buffer->bytes.get() : nullptr; }
void UnlockBuffer(Buffer) {}

void FreeBuffer(Buffer buffer) {
  if (!buffer) return;
  --lent.buffers;
  delete buffer;
}

// A fixed figure, whatever has been allocated already.
std::int32_t GetBufferSpace() { return kBufferSpace; }

}  // namespace

const Canvara::HandleProcs kHandleProcs{8,       1,    Make,   Dispose, GetSize,
                                        SetSize, Lock, Unlock, Recover, Dispose};
const Canvara::BufferProcs kBufferProcs{
    5, 1, AllocateBuffer, LockBuffer, UnlockBuffer, FreeBuffer, GetBufferSpace};

// Goes by the size, so zeros within the data are kept. The handle must not be null.
std::string GetBytes(Handle handle) { return {handle->bytes.get(), std::size_t(handle->size)}; }

Handle MakeHandle(const std::string& bytes) {
  const Handle handle = Make(static_cast<std::int32_t>(bytes.size()));
  // Unlike the procedures for filters, this reports a lack of memory by throwing. The new handle
  // counts as lent until it is disposed of.
  if (!handle) throw std::bad_alloc();
  std::memcpy(handle->bytes.get(), bytes.data(), bytes.size());
  return handle;
}

const Lent& GetLent() { return lent; }

}  // namespace Memory
