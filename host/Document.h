// The open document as filters see it: a photograph with its channels, the selection, and the
// resources that filters keep in it.
//
// Samples of 16 bits reach 0x8000 for filters and 0xFFFF in the file. What a filter writes back
// unchanged leaves the file's sample as it was.
#pragma once

#include <deque>
#include <optional>
#include <string>

#include "host/Channels.h"
#include "host/Memory.h"
#include "host/Photograph.h"
#include "plugin/HostInterface.h"

class Document {
 public:
  explicit Document(Photograph photograph);
  ~Document();
  Document(const Document&) = delete;
  Document& operator=(const Document&) = delete;

  // A picture of the document's size whose brightness says how much each pixel is selected. Throws
  // std::invalid_argument for one of another size, and for one that selects nothing.
  void Select(const Photograph& mask);

  const Photograph& GetPhotograph() const { return photograph_; }
  Canvara::ImageMode GetMode() const;
  Canvara::Rect32 GetBounds() const { return {0, 0, photograph_.height, photograph_.width}; }
  Canvara::Rect32 GetFilterRect() const;  // around the selection, or all
  Canvara::DocumentInformation* GetInformation() { return &information_; }

  // ---- Resources ----

  std::int16_t CountResources(Canvara::Code type) const;
  Canvara::Handle GetResource(Canvara::Code type, int index) const;  // from 1; stays the document's
  void RemoveResource(Canvara::Code type, int index);
  void AddResource(Canvara::Code type, const std::string& data);

  // As it shall be stored, resources included.
  std::string Encode();
  void Save(const std::string& path);

  // ---- The channels' pixels ----

  // The procedures of the channel ports, which know their document.
  static const Canvara::ChannelPortsSuite kChannelPorts;

 private:
  struct Resource {
    Canvara::Code type;
    Canvara::Handle data;
  };

  Canvara::Channel* AddChannel(Canvara::ChannelType type, std::vector<std::uint8_t>& plane,
                               int depth);
  std::deque<Resource>::const_iterator FindResource(Canvara::Code type, int index) const;

  Photograph photograph_;
  std::vector<std::uint8_t> selection_;  // no bytes: nothing is selected, and so everything
  int selectionDepth_ = 8;
  Canvara::DocumentInformation information_{};
  std::deque<Canvara::Channel> channels_;
  std::deque<Canvara::PortData> ports_;
  std::deque<Resource> resources_;
};

// Four characters, as the host's procedures pass them.
Canvara::Code ToCode(const std::string& text);
