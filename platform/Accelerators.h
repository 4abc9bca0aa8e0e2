// Key combinations that stand for commands.
#pragma once

#include "platform/Types.h"

struct MSG;

inline constexpr BYTE FVIRTKEY = 0x01;  // `key` is a virtual key, not a character
inline constexpr BYTE FSHIFT = 0x04;
inline constexpr BYTE FCONTROL = 0x08;
inline constexpr BYTE FALT = 0x10;

struct ACCEL {
  BYTE fVirt;
  WORD key;
  WORD cmd;
};

HACCEL CreateAcceleratorTableW(const ACCEL* entries, int count);
BOOL DestroyAcceleratorTable(HACCEL table);

// When the message is one of the table's combinations, sends its WM_COMMAND to the window and
// answers true: the message has then been used up.
int TranslateAcceleratorW(HWND window, HACCEL table, MSG* message);
