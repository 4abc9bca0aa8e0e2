// What the host and its filters know of each other: the records that the host passes, with its
// procedures, and the suites that it lends out by name.
//
// The records are packed and their fields lie at fixed offsets; both sides rely on them. Fields
// that no filter here looks at are reserved. Four-character codes have their first character in
// the most significant byte.
#pragma once

#include <cstddef>
#include <cstdint>

#include "platform/Types.h"

namespace Canvara {

using Code = std::uint32_t;
consteval Code CodeOf(const char (&text)[5]) {
  Code code = 0;
  for (int i = 0; i < 4; ++i) code = code << 8 | static_cast<unsigned char>(text[i]);
  return code;
}

inline constexpr Code kHostSignature = CodeOf("4QIM");

// 0 for success, else an error.
using Result = std::int16_t;
inline constexpr Result kUserCanceled = -128;
inline constexpr Result kMemoryFull = -108;
inline constexpr Result kBadParameter = -50;

// The calls that a filter gets, in this order; about comes alone.
enum Selector : std::int16_t {
  kAbout = 0,
  kParameters = 1,
  kPrepare = 2,
  kStart = 3,
  kContinue = 4,
  kFinish = 5
};

// The one function that a filter exports. The host keeps the data word from call to call; the
// block is an AboutRecord or a FilterRecord.
using EntryPoint = void (*)(std::int16_t selector, void* block, std::intptr_t* data,
                            Result* result);

struct Rect16 {
  std::int16_t top, left, bottom, right;
};
struct Rect32 {
  std::int32_t top, left, bottom, right;
};

enum ImageMode : std::int16_t {
  kGrayScale = 1,
  kIndexedColor = 2,
  kRGBColor = 3,
  kGray16 = 10,
  kRGB48 = 11
};

// ---- Procedures ---------------------------------------------------------------------------------
// Each block begins with the number of procedures that it holds.

// Memory that the host may move while it isn't locked.
using Handle = struct HandleData*;

struct HandleProcs {
  std::int32_t count;
  std::int32_t version;
  Handle (*make)(std::int32_t size);  // null: no memory
  void (*dispose)(Handle handle);
  std::int32_t (*getSize)(Handle handle);
  Result (*setSize)(Handle handle, std::int32_t size);
  char* (*lock)(Handle handle, std::uint8_t moveHigh);
  void (*unlock)(Handle handle);
  std::int32_t (*recoverSpace)(std::int32_t size);
  void (*disposeRegular)(Handle handle);
};

using Buffer = struct BufferData*;

struct BufferProcs {
  std::int32_t count;
  std::int32_t version;
  Result (*allocate)(std::int32_t size, Buffer* buffer);
  char* (*lock)(Buffer buffer, std::uint8_t moveHigh);
  void (*unlock)(Buffer buffer);
  void (*free)(Buffer buffer);
  std::int32_t (*getSpace)();
};

// The document's resources of a type are counted from 1. The handle that `get` answers is the
// host's own; `add` copies what it is given.
struct ResourceProcs {
  std::int32_t count;
  std::int32_t version;
  std::int16_t (*countType)(Code type);
  Handle (*get)(Code type, std::int16_t index);
  void (*remove)(Code type, std::int16_t index);
  Result (*add)(Code type, Handle data);
};

// A property is a number or a handle; the reader disposes of the handle.
struct PropertyProcs {
  std::int32_t count;
  std::int32_t version;
  Result (*get)(Code signature, Code key, std::int32_t index, std::intptr_t* simple,
                Handle* complex);
  Result (*set)(Code signature, Code key, std::int32_t index, std::intptr_t simple, Handle complex);
};

// Planes of 8 bits a sample; steps are in bytes.
struct PixelMask {
  PixelMask* next;
  const void* pixels;
  std::int32_t rowStep;
  std::int32_t columnStep;
  std::int32_t kind;  // 0: a simple one, 255 is opaque
  std::int32_t reserved;
};
struct PixelMap {
  std::int32_t version;  // 1; later ones add the fields at the end
  Rect32 bounds;
  std::int32_t imageMode;
  std::int32_t rowStep;
  std::int32_t columnStep;
  std::int32_t planeStep;
  std::int32_t reserved;
  const void* pixels;
  PixelMask* matte;
  PixelMask* mask;
  std::uint8_t reserved2[24];
};
static_assert(sizeof(PixelMap) == 88);

// Draws the rectangle of the map with its corner at the given point of the device context.
using DisplayPixelsProc = Result (*)(const PixelMap* map, const Rect32* source, std::int32_t row,
                                     std::int32_t column, HDC context);

// Lets the user choose a colour, when the selector is 0. Components come and go in the spaces
// named: 0 is RGB, 4 is grey.
struct ColorServicesRecord {
  std::int32_t size;
  std::int16_t selector;
  std::int16_t sourceSpace;
  std::int16_t resultSpace;
  std::uint8_t gamutInfoValid;
  std::uint8_t inGamut;
  void* sourceSpaceInfo;
  void* resultSpaceInfo;
  std::int16_t components[4];
  void* reserved;
  const void* selectorParameter;  // the prompt, a text with its length in the first byte; or null
};
static_assert(sizeof(ColorServicesRecord) == 56);
static_assert(offsetof(ColorServicesRecord, components) == 32);

using ColorServicesProc = Result (*)(ColorServicesRecord* record);

struct DescriptorProcs {
  std::int32_t count;
};
struct DescriptorParameters {
  std::int16_t version;
  std::int16_t playInfo;  // 1: show the dialog; 2: run silently
  std::int16_t recordInfo;
  Handle descriptor;
  const DescriptorProcs* writeProcs;
  const DescriptorProcs* readProcs;
};
static_assert(offsetof(DescriptorParameters, descriptor) == 8);

// ---- Channels -----------------------------------------------------------------------------------

// A way into one channel's pixels. Full intensity is 255, or 0x8000 with 16 bits.
using Port = struct PortData*;

// Where a port's pixels go to or come from.
struct PixelMemory {
  void* data;
  std::int32_t rowBits;
  std::int32_t columnBits;
  std::int32_t bitOffset;
  std::int32_t depth;
};

enum ChannelType : std::int16_t {
  kRed = 1,
  kGreen = 2,
  kBlue = 3,
  kTransparency = 16,
  kLayerMask = 19  // counts as transparency
};

#pragma pack(push, 1)

struct Channel {
  std::uint8_t reserved0[8];
  Channel* next;
  Port readPort;
  Rect32 bounds;
  std::int32_t depth;  // in bits
  std::uint8_t reserved44[18];
  std::int16_t type;
  std::uint8_t reserved64[16];
  Port writePort;
};

struct DocumentInformation {
  std::uint8_t reserved0[808];
  Channel* targetChannels;  // what a filter writes
  Channel* targetTransparency;
  std::uint8_t reserved824[8];
  Channel* mergedChannels;  // what the user sees
  Channel* mergedTransparency;
  Channel* fallbackChannels;  // serve where one of the other lists is missing
  Channel* selection;         // as the second list of a further image: its transparency
  std::uint8_t reserved864[24];
  DocumentInformation* furtherImage;
};

// ---- Records ------------------------------------------------------------------------------------

struct PlatformData {
  HWND window;  // the host's main window
};

struct BasicSuite {
  Result (*acquire)(const char* name, std::int32_t version, const void** suite);
  Result (*release)(const char* name, std::int32_t version);
};

struct AboutRecord {
  PlatformData* platformData;
  const BasicSuite* basicSuite;
  void* pluginReference;
};

// With 32-bit coordinates, for filters that say that they use them.
struct BigDocument {
  std::uint32_t usesBigCoordinates;
  std::uint8_t reserved4[8];
  Rect32 filterRect;
};

struct ChannelPortsSuite;

struct FilterRecord {
  std::uint8_t reserved0[34];
  Rect16 filterRect;
  std::uint8_t reserved42[14];
  std::uint32_t maximumSpace;
  std::uint32_t bufferSpace;
  std::uint8_t reserved64[50];
  std::uint8_t writeOptions;  // 0 before a filter writes through channel ports
  std::uint8_t reserved115[25];
  std::uint8_t foregroundColor[4];
  Code hostSignature;
  std::uint8_t reserved148[8];
  std::int16_t imageMode;
  std::uint8_t reserved158[14];
  std::int16_t imageHeight;  // of documents that are not too large for it
  std::int16_t imageWidth;
  std::uint8_t reserved176[40];
  PlatformData* platformData;
  const BufferProcs* bufferProcs;
  const ResourceProcs* resourceProcs;
  std::uint8_t reserved240[8];
  DisplayPixelsProc displayPixels;
  const HandleProcs* handleProcs;
  std::uint8_t reserved264[56];
  ColorServicesProc colorServices;
  std::uint8_t reserved328[64];
  const PropertyProcs* propertyProcs;
  std::uint8_t reserved400[32];
  DescriptorParameters* descriptorParameters;
  std::uint8_t reserved440[8];
  const ChannelPortsSuite* channelPorts;
  DocumentInformation* document;
  const BasicSuite* basicSuite;
  void* pluginReference;
  std::uint8_t reserved480[20];
  std::int32_t hasFurtherImage;
  BigDocument* bigDocument;
};

#pragma pack(pop)

static_assert(offsetof(Channel, next) == 8 && offsetof(Channel, readPort) == 16 &&
              offsetof(Channel, bounds) == 24 && offsetof(Channel, depth) == 40 &&
              offsetof(Channel, type) == 62 && offsetof(Channel, writePort) == 80);
static_assert(offsetof(DocumentInformation, targetChannels) == 808 &&
              offsetof(DocumentInformation, mergedChannels) == 832 &&
              offsetof(DocumentInformation, selection) == 856 &&
              offsetof(DocumentInformation, furtherImage) == 888);
static_assert(offsetof(BigDocument, filterRect) == 12);
static_assert(
    offsetof(FilterRecord, filterRect) == 34 && offsetof(FilterRecord, maximumSpace) == 56 &&
    offsetof(FilterRecord, writeOptions) == 114 && offsetof(FilterRecord, foregroundColor) == 140 &&
    offsetof(FilterRecord, imageMode) == 156 && offsetof(FilterRecord, imageHeight) == 172 &&
    offsetof(FilterRecord, platformData) == 216 && offsetof(FilterRecord, displayPixels) == 248 &&
    offsetof(FilterRecord, handleProcs) == 256 && offsetof(FilterRecord, colorServices) == 320 &&
    offsetof(FilterRecord, propertyProcs) == 392 &&
    offsetof(FilterRecord, descriptorParameters) == 432 &&
    offsetof(FilterRecord, channelPorts) == 448 && offsetof(FilterRecord, pluginReference) == 472 &&
    offsetof(FilterRecord, hasFurtherImage) == 500 && offsetof(FilterRecord, bigDocument) == 504);

// ---- Suites -------------------------------------------------------------------------------------
// Tables of functions. An entry may be null where its user looks first.

struct ChannelPortsSuite {
  static constexpr char kName[] = "Canvara ChannelPorts Suite for Plug-ins";
  static constexpr std::int32_t kVersion = 3;

  void* reserved[7];
  Result (*canRead)(Port port, std::uint8_t* readable);
  Result (*canWrite)(Port port, std::uint8_t* writable);
  Result (*read)(Port port, std::int32_t level, const Rect32* rect, const PixelMemory* pixels);
  Result (*write)(Port port, const Rect32* rect, const PixelMemory* pixels);
};

struct ResourceSuite {
  static constexpr char kName[] = "Canvara Resource Suite for Plug-ins";
  static constexpr std::int32_t kVersion = 3;

  void* reserved[1];
  std::int16_t (*countType)(Code type);
  Handle (*get)(Code type, std::int16_t index);
  void (*remove)(Code type, std::int16_t index);
  Result (*add)(Code type, Handle data);
};

struct PaletteSuite {
  static constexpr char kName[] = "Canvara Palette Suite";
  static constexpr std::int32_t kVersion = 1;

  Result (*hide)(std::int32_t hide);  // 0 shows them again
};

struct UIHooksSuite {
  static constexpr char kName[] = "Canvara UIHooks Suite for Plug-ins";
  static constexpr std::int32_t kVersion = 1;

  void* reserved[4];
  HWND (*getMainWindow)();
};

struct HelpSuite {
  static constexpr char kName[] = "Canvara Help Suite for Plug-ins";
  static constexpr std::int32_t kVersion = 2;

  void* reserved[9];
  std::int32_t (*isConsumerEdition)();
};

using HostString = struct HostStringData*;

struct StringSuite {
  static constexpr char kName[] = "KQ YString Suite";
  static constexpr std::int32_t kVersion = 1;

  // Copies the text, which ends at its first zero or after that many units.
  Result (*make)(const char16_t* text, std::uint32_t units, HostString* string);
  void* reserved1[12];
  Result (*release)(HostString string);
  void* reserved14[3];
  Result (*getLength)(HostString string, std::uint32_t* units);  // with the closing zero
  Result (*getText)(HostString string, std::uint32_t units, char16_t* text);
};

struct StringDictionarySuite {
  static constexpr char kName[] = "KQ YString Dictionary Suite";
  static constexpr std::int32_t kVersion = 1;

  void* reserved[2];
  Result (*lookUp)(void* pluginReference, const char* text, HostString* string);
};

// Takes what the host makes a 3D layer of: a descriptor that names a scene's file.
using LayerDescriptor = struct LayerDescriptorData*;

struct LayerSuite {
  static constexpr char kName[] = "9e79e9b2-e298-5813-98b6-9133253872f6";
  static constexpr std::int32_t kVersion = 3;
  static constexpr Code kFile = CodeOf("File");

  Result (*make)(LayerDescriptor* descriptor);
  Result (*free)(LayerDescriptor descriptor);
  void* reserved2[37];
  // A handle with what the descriptor holds, for the record's descriptor parameters.
  Result (*makeHandle)(LayerDescriptor descriptor, Handle* handle);
  void* reserved40[1];
  Result (*putString)(LayerDescriptor descriptor, Code key, HostString string);
};
static_assert(offsetof(LayerSuite, makeHandle) == 39 * sizeof(void*) &&
              offsetof(LayerSuite, putString) == 41 * sizeof(void*));

struct VeloxpaneSuite {
  static constexpr char kName[] = "OS Direct Veloxpane Suite";
  static constexpr std::int32_t kVersion = 3;

  void* reserved[16];
  // Answers the units written, with the closing zero. The text has its length in the first byte.
  std::int32_t (*localize)(const std::uint8_t* text, std::int32_t capacity, char16_t* buffer);
};

}  // namespace Canvara
