// A filter at work on a document: the record that it is handed, with all the host's procedures
// behind it, and the calls.
#pragma once

#include <cstdint>

#include "host/Document.h"
#include "plugin/HostInterface.h"

class FilterSession {
 public:
  // The window may be null. There is one session at a time.
  FilterSession(Canvara::EntryPoint entry, Document& document, HWND window);
  ~FilterSession();
  FilterSession(const FilterSession&) = delete;
  FilterSession& operator=(const FilterSession&) = delete;

  // Parameters, prepare, start, continue and finish, up to the first that fails. The result is that
  // of the one that failed.
  Canvara::Result Run();
  Canvara::Result Call(std::int16_t selector);

  static Canvara::Result CallAbout(Canvara::EntryPoint entry, HWND window);

  // What the filter keeps in the host from one run to the next; nothing at first.
  std::string GetKeptData() const;
  void SetKeptData(const std::string& data);

  // The scene that the filter has given back as a 3D layer; empty when there is none.
  std::string GetLayerFile() const;

  Canvara::FilterRecord& GetRecord() { return record_; }

 private:
  Canvara::Handle GetKeptHandle() const { return reinterpret_cast<Canvara::Handle>(data_); }

  Canvara::EntryPoint entry_;
  Canvara::PlatformData platformData_;
  Canvara::BigDocument bigDocument_{};
  Canvara::DescriptorParameters descriptor_{};
  Canvara::FilterRecord record_{};
  std::intptr_t data_ = 0;
};
