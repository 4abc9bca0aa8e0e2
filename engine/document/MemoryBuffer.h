// Lets a text stream read a block of memory in place.
//
//   basic_membuf buffer(text, size);
//   std::istream stream(&buffer);
#pragma once

#include <cstddef>
#include <streambuf>

namespace Calvora {

template <typename Char>
class basic_membuf : public std::basic_streambuf<Char> {
  using Base = std::basic_streambuf<Char>;

 public:
  using typename Base::off_type;
  using typename Base::pos_type;

  // The block outlives the buffer and isn't written to.
  basic_membuf(const Char* data, std::size_t size) {
    Char* begin = const_cast<Char*>(data);
    this->setg(begin, begin, begin + size);
  }

 protected:
  // -1, without moving, for a place outside the block.
  pos_type seekoff(off_type offset, std::ios_base::seekdir from, std::ios_base::openmode) override {
    const off_type size = this->egptr() - this->eback();
    const off_type start = from == std::ios_base::beg   ? 0
                           : from == std::ios_base::end ? size
                                                        : this->gptr() - this->eback();
    // Compared without adding: the offset may be any number.
    if (offset < -start || offset > size - start) return off_type{-1};
    this->setg(this->eback(), this->eback() + start + offset, this->egptr());
    return start + offset;
  }
  pos_type seekpos(pos_type position, std::ios_base::openmode which) override {
    return seekoff(off_type{position}, std::ios_base::beg, which);
  }
};

}  // namespace Calvora
