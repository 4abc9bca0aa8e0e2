// Option words: a key for the whole word and one for each bit.
#include <span>

#include "framework/layout/CViewParams.h"

namespace Vantor {
namespace {

// Reads the option words of views, in which each bit is a switch. Every getter but the last hands
// ReadWord the key of its whole word, a table of keys for single bits, and two masks from the
// caller. ReadWord starts with the fallback and lets the whole word, the single keys and the masks
// change it in that order, so the later step wins. Nothing is stored: each call reads the
// parameters again.
struct FlagKey {
  const char* key;
  std::uint32_t bit;
  bool inverted = false;  // the bit says that the view lacks what the key names
};

// Bits that the caller settles whatever the layout says. A bit in both masks ends up set, since on
// is applied last.
struct Masks {
  std::uint32_t off;
  std::uint32_t on;
};

// The word comes in as the caller's fallback. If GetFlags gives 0x12 and the layout says
// view_tabstop false and view_target true, the result before the masks is 0x12 without 0x10 and
// with 0x4, which is 0x6.
std::uint32_t ReadWord(const CViewParams& params, const char* wordKey, std::uint32_t word,
                       std::span<const FlagKey> flags, const Masks& masks) {
  word = params.GetFlags(wordKey, word);
  for (const auto& [key, bit, inverted] : flags) {
    bool on = false;
    // A key that isn't found leaves its bit as the whole word has it, which differs from a key
    // that is false.
    if (!params.FindBool(key, on)) continue;
    // The bit is set when exactly one of on and inverted is true, so a true inverted key clears
    // its bit.
    word = on != inverted ? word | bit : word & ~bit;
  }
  return (word & ~masks.off) | masks.on;
}

// Each key has a bit of its own, so the order of the entries doesn't matter here.
constexpr FlagKey kViewOptionsKeys[] = {
    {"view_invisible", 0x1},
    {"view_disabled", 0x2},
    {"view_target", 0x4},
    {"view_bullseye", 0x8},
    {"view_tabstop", 0x10},
    {"view_target_ring", 0x20},
    {"view_context_click", 0x40},
    {"view_invalid_on_activate", 0x80},
    {"view_draw_buffer", 0x100},
    {"view_draw_parts", 0x200},
    {"view_chunky_scroll", 0x400},
    {"view_entire_scroll", 0x800},
    {"view_big_coordinates", 0x1000},
    {"view_ignore_mouse_events", 0x2000},
    {"view_multi_on_mouse_up", 0x4000},
    {"view_no_focus_on_click", 0x8000},
    {"view_no_tab_navigate", 0x10000},
    {"view_supress_surrenders", 0x20000},
};

// Zoom and maximize share 0x20, collapse and minimize share 0x40. ReadWord follows the table, so
// the later entry wins: with window_can_zoom true and window_can_maximize false, 0x20 ends up
// cleared.
constexpr FlagKey kWindowFeaturesKeys[] = {
    {"window_can_close", 0x1},     {"window_can_move", 0x2},       {"window_can_size", 0x4},
    {"window_has_size_box", 0x8},  {"window_live_resize", 0x10},   {"window_can_zoom", 0x20},
    {"window_can_collapse", 0x40}, {"window_can_maximize", 0x20},  {"window_can_minimize", 0x40},
    {"window_can_target", 0x80},   {"window_can_bullseye", 0x100}, {"window_can_tabstop", 0x200},
    {"window_open_hidden", 0x400}, {"window_auto_delete", 0x800},  {"window_disable_owner", 0x1000},
    {"window_drop_files", 0x2000},
};

// Only text_framed is inverted: when it is true, a word of 0x5 becomes 0x1, and when it is false,
// 0x4 is set.
constexpr FlagKey kTextOptionsKeys[] = {
    {"text_multi_line", 0x1},       {"text_auto_grow", 0x2},     {"text_framed", 0x4, true},
    {"text_read_only", 0x8},        {"text_password", 0x10},     {"text_can_scroll", 0x20},
    {"text_return_is_enter", 0x40}, {"text_ignore_fkeys", 0x80}, {"text_no_range_alert", 0x100},
};

// Other bits of this word can come only from the fallback, the whole word or the on mask.
constexpr FlagKey kStaticOptionsKeys[] = {
    {"static_wrap", 0x1},
    {"static_group_title", 0x2},
};

constexpr FlagKey kScrollerAttributesKeys[] = {
    {"scroller_horizontal_bar", 0x1},
    {"scroller_vertical_bar", 0x2},
    {"scroller_size_box", 0x4},
    {"scroller_well_frame", 0x8},
    {"scroller_autohide_scrollbars", 0x10},
};

// These keys lack a common prefix, so a key of the same name for another purpose would be read
// here too.
constexpr FlagKey kNumberFormatKeys[] = {
    {"decimal_number", 0x1}, {"decimal_fixed", 0x2}, {"integer_pad", 0x4},
    {"show_plus", 0x8},      {"wrap_around", 0x10},
};

constexpr FlagKey kRadioOptionsKeys[] = {
    {"radio_custom_items", 0x1},
    {"radio_report_all", 0x2},
};

constexpr FlagKey kComboOptionsKeys[] = {
    {"combo_editable", 0x1},
    {"combo_custom_items", 0x2},
};

// The same five choices are in kCellOptionsKeys five bits higher, as 0x1 here and 0x20 there, so a
// list's word can't serve as a cell's.
constexpr FlagKey kListOptionsKeys[] = {
    {"list_multi_select", 0x1}, {"list_contiguous_select", 0x2}, {"list_track_select", 0x4},
    {"list_track_range", 0x8},  {"list_deselect_outside", 0x10},
};

constexpr FlagKey kAngleSliderOptionsKeys[] = {
    {"angle_slider_clockwise", 0x1},
    {"angle_slider_bidirectional", 0x2},
    {"angle_slider_pin_value", 0x4},
};

constexpr FlagKey kCellOptionsKeys[] = {
    {"cell_flow_right", 0x1},         {"cell_one_dimension", 0x2}, {"cell_size_variable", 0x4},
    {"cell_variable_resizes", 0x8},   {"cell_fill_empty", 0x10},   {"cell_multi_select", 0x20},
    {"cell_contiguous_select", 0x40}, {"cell_track_select", 0x80}, {"cell_track_range", 0x100},
    {"cell_deselect_outside", 0x200},
};

}  // namespace

std::uint32_t CViewParams::GetViewOptions(std::uint32_t fallback, std::uint32_t off,
                                          std::uint32_t on) const {
  return ReadWord(*this, "view_options", fallback, kViewOptionsKeys, {off, on});
}

std::uint32_t CViewParams::GetWindowFeatures(std::uint32_t fallback, std::uint32_t off,
                                             std::uint32_t on) const {
  return ReadWord(*this, "window_features", fallback, kWindowFeaturesKeys, {off, on});
}

std::uint32_t CViewParams::GetTextOptions(std::uint32_t fallback, std::uint32_t off,
                                          std::uint32_t on) const {
  return ReadWord(*this, "text_options", fallback, kTextOptionsKeys, {off, on});
}

// With a fallback of 0x1, static_wrap false and static_group_title true give 0x2, if the layout
// has no whole word and the masks are zero.
std::uint32_t CViewParams::GetStaticOptions(std::uint32_t fallback, std::uint32_t off,
                                            std::uint32_t on) const {
  return ReadWord(*this, "static_options", fallback, kStaticOptionsKeys, {off, on});
}

std::uint32_t CViewParams::GetScrollerAttributes(std::uint32_t fallback, std::uint32_t off,
                                                 std::uint32_t on) const {
  return ReadWord(*this, "scroller_attributes", fallback, kScrollerAttributesKeys, {off, on});
}

std::uint32_t CViewParams::GetNumberFormat(std::uint32_t fallback, std::uint32_t off,
                                           std::uint32_t on) const {
  return ReadWord(*this, "number_format", fallback, kNumberFormatKeys, {off, on});
}

std::uint32_t CViewParams::GetRadioOptions(std::uint32_t fallback, std::uint32_t off,
                                           std::uint32_t on) const {
  return ReadWord(*this, "radio_options", fallback, kRadioOptionsKeys, {off, on});
}

std::uint32_t CViewParams::GetComboOptions(std::uint32_t fallback, std::uint32_t off,
                                           std::uint32_t on) const {
  return ReadWord(*this, "combo_options", fallback, kComboOptionsKeys, {off, on});
}

std::uint32_t CViewParams::GetListOptions(std::uint32_t fallback, std::uint32_t off,
                                          std::uint32_t on) const {
  return ReadWord(*this, "list_options", fallback, kListOptionsKeys, {off, on});
}

std::uint32_t CViewParams::GetAngleSliderOptions(std::uint32_t fallback, std::uint32_t off,
                                                 std::uint32_t on) const {
  return ReadWord(*this, "angle_slider_options", fallback, kAngleSliderOptionsKeys, {off, on});
}

// Masks of zero leave the result entirely to the fallback and the layout.
std::uint32_t CViewParams::GetCellOptions(std::uint32_t fallback, std::uint32_t off,
                                          std::uint32_t on) const {
  return ReadWord(*this, "cell_options", fallback, kCellOptionsKeys, {off, on});
}

// There are no keys for its bits and no masks: the layout gives the word as a whole or not at all.
std::uint32_t CViewParams::GetViewBinding(std::uint32_t fallback) const {
  return GetFlags("view_binding", fallback);
}

}  // namespace Vantor
