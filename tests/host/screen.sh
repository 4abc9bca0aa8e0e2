#!/usr/bin/env bash
# The program on a screen of its own, with a real mouse and keyboard, as people use it.
# screen.sh PROGRAM
set -uo pipefail
program=$(readlink -f "$1")
picture=$(dirname "$(readlink -f "$0")")/tour/room.png
for tool in Xvfb xdotool; do
  command -v $tool >/dev/null || { echo "FAILED: there is no $tool; ./check installs it"; exit 1; }
done
folder=$(mktemp -d)
export XDG_DATA_HOME=$folder/data HOME=$folder
unset WAYLAND_DISPLAY SDL_VIDEODRIVER GDK_SCALE
screen='' editor=''
scale=1  # the screen's pixels for each of the program's, across and down
trap 'kill $editor $screen 2>/dev/null; wait; rm -r "$folder"' EXIT
cd "$folder"
cp "$picture" .
# The library for the session bus, which SDL loads, keeps a little for itself.
echo 'leak:libdbus' >leaks
export LSAN_OPTIONS=suppressions=$folder/leaks:print_suppressions=0

fail() {
  echo "FAILED: $*"
  cat said 2>/dev/null
  exit 1
}
await() {  # await WHAT CONDITION...
  local end=$((SECONDS + 60))
  until "${@:2}"; do
    ((SECONDS < end)) || fail "$1"
    sleep 0.1
  done
}

mkfifo display
# It would start anew, deaf for a moment, whenever its last client has gone.
Xvfb -noreset -displayfd 3 -screen 0 1800x1400x24 -fbdir "$folder" 3>display 2>xvfb.log &
screen=$!
read -r -t 60 number <display || fail "no virtual screen: $(<xvfb.log)"
export DISPLAY=:$number

# Xvfb keeps its picture in a file: a header of numbers and a table of colours, then the pixels.
read -r header row colors < <(od -An -tu4 --endian=big -w100 -N100 Xvfb_screen0 |
  awk '{ print $1, $13, $20 }')
pixels() {  # pixels X Y COUNT: of one row, as numbers; from the window's corner
  local start=$((header + colors * 12 + (top + $2 * scale) * row + (left + $1 * scale) * 4))
  od -An -v -tx4 -w$((scale * 4)) -j $start -N $(($3 * scale * 4)) Xvfb_screen0 | cut -c-9
}

find_window() {
  window=$(xdotool search --onlyvisible --name '^Quadrane$' 2>/dev/null) && [[ -n $window ]]
}
measure() {
  local X Y WIDTH HEIGHT WINDOW SCREEN
  eval "$(xdotool getwindowgeometry --shell "$window")"
  left=$X top=$Y width=$((WIDTH / scale)) height=$((HEIGHT / scale))
}
open_editor() {  # open_editor OPTION...
  "$program" "$@" >said 2>&1 &
  editor=$!
  await 'the window opens' find_window
}
click() { xdotool mousemove --window "$window" $(($1 * scale)) $(($2 * scale)) click 1; }
ends_well() {
  wait "$editor" || fail "the program ended with code $?"
  editor=''
}

# The canvas is grey around the picture, up to the scroll bars at the window's edges.
is_filled() {
  measure
  local below=$((height - 30)) across=$((width - 70))
  [[ $(pixels 45 75 $across) == "$(pixels 45 $below $across)" &&
    $(pixels 45 75 $across | sort -u | wc -l) == 1 && $(pixels 45 75 1) != "$(pixels 45 5 1)" ]]
}
buttons() {  # what is in the window's upper right corner
  local y
  for y in {5..60..5}; do pixels $((width - 110)) $y 110; done | cksum
}
looks_whole() { is_filled && [[ $(buttons) == "$whole" ]]; }

lay_plane() {
  local x=$((width / 2)) y=$((height / 2)) before
  before=$(buttons)
  click $((x - 80)) $((y - 60))
  click $((x + 80)) $((y - 60))
  click $((x + 90)) $((y + 70))
  click $((x - 90)) $((y + 70))
  can_store() { [[ $(buttons) != "$before" ]]; }
  await 'a plane can be stored' can_store
}
has_planes() {
  [[ -n $("$program" --script /dev/null --print-resource CaLv "$1") ]]
}

open_editor room.png
await 'the canvas reaches the edges' is_filled
whole=$(buttons)

# The pointer stays where the mouse is when the window moves beneath it.
shows_pointer() {
  measure && [[ $(pixels $((390 - left)) $((500 - top)) 20 | sort -u | wc -l) != 1 ]]
}
xdotool mousemove 390 490 mousemove_relative 10 10
await 'there is a pointer at the mouse' shows_pointer
xdotool windowmove "$window" 10 10
await 'the pointer is at the mouse after the window moved' shows_pointer

for size in '1750 1300' '800 640'; do
  xdotool windowsize "$window" $size
  is_resized() { measure && [[ "$width $height" == "$size" ]]; }
  await "the window takes the size $size" is_resized
  await "the canvas reaches the edges at $size, and OK stands at its right" looks_whole
done
lay_plane
xdotool key Return
ends_well
has_planes room-edited.png || fail 'Enter stores the plane'

# The editor remembers where its window was, and fills this one all the same, though everything is
# twice as large. That it was OK which stood at the right shows when it is clicked.
echo 'Xft.dpi: 192' >.Xdefaults
scale=2
open_editor room.png
await 'the second run looks as the first' looks_whole
lay_plane
click $((width - 55)) 15
ends_well
has_planes room-edited-2.png || fail 'OK stores the plane'
