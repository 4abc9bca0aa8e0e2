// A PNG file in memory: its samples, plane by plane, and everything else that the file holds.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct Photograph {
  int width = 0;
  int height = 0;
  int depth = 8;         // bits a sample: 8 or 16
  bool isColor = false;  // red, green and blue, rather than grey
  bool isIndexed = false;
  bool hasAlpha = false;

  // The colours, then alpha. Samples are the file's own; those of 16 bits in the machine's order.
  std::vector<std::vector<std::uint8_t>> planes = {};

  // The file's chunks but for the pixels, whole, in their order: those before and after the pixels.
  std::vector<std::string> chunksBefore = {};
  std::vector<std::string> chunksAfter = {};

  // What a program keeps in the file for itself: each has a type of four characters.
  struct Resource {
    std::string type;
    std::string data;
  };
  std::vector<Resource> resources = {};

  // The file that it was read from, whose pixels are stored again as they are. Whoever changes the
  // planes empties it.
  std::string original = {};

  // Throws std::runtime_error, with a text for the user, unless all of the file is a sound PNG.
  static Photograph Read(const std::string& path);

  std::string Encode() const;                 // the whole file
  void Write(const std::string& path) const;  // throws as Read

  // The picture on white, at most as large as it is. Blue is in the lowest byte.
  std::vector<std::uint32_t> MakePreview(int previewWidth, int previewHeight) const;
};
