#!/usr/bin/env bash
# A user's way through every tool: lays planes, opens the result and goes on with them. Each script
# in tour/ leaves pictures, and some must be the same or differ.
# tour.sh PROGRAM [FOLDER]: with a folder, the pictures stay there.
set -euo pipefail
program=$(readlink -f "$1")
pictures=${2:+$(realpath -m "$2")}
scripts=$(dirname "$(readlink -f "$0")")/tour
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
export XDG_DATA_HOME=$folder/data
cd "$folder"

fail() {
  echo "FAILED: $*"
  exit 1
}
same() { cmp -s "$1.png" "$2.png" || fail "$picture: $1 and $2 differ"; }
differ() { ! cmp -s "$1.png" "$2.png" || fail "$picture: $1 and $2 are the same"; }
bits() { od -An -tu1 -j24 -N1 "$1"; }  # a channel, from a PNG's header
tour() {                               # tour SCRIPT EXPECTED_CODE OPTION...
  local code=0
  "$program" --script "$scripts/$1.txt" "${@:3}" >/dev/null || code=$?
  [[ $code == "$2" ]] || fail "$picture: $1 ended with code $code"
}

for picture in room room-16; do
  rm -rf "$XDG_DATA_HOME"
  cp "$scripts/$picture.png" .
  tour planes 0 $picture.png
  differ torn-off turned
  same torn-off undone
  same turned redone
  differ empty stored
  [[ $(bits $picture.png) == "$(bits $picture-edited.png)" ]] || fail "$picture: another depth"

  tour reopen 1 $picture-edited.png
  same stored reopened
  differ reopened deleted
  same reopened reset

  tour marquee 0 -o marquee-result.png $picture-edited.png
  differ selected floating
  differ floating on-floor
  differ healed transformed

  tour brushes 0 -o brushes-result.png $picture-edited.png
  differ stamped painted
  differ painted unpainted

  tour dialogs 1 $picture-edited.png
  differ unpicked picked
  [[ -s room.dxf && -s scene.qde && -s scene0.png ]] || fail "$picture: exports"
  rm room.dxf scene*

  tour measure 0 -o measure-result.png $picture-edited.png
  tour selection 1 --selection "$scripts/left-half.png" $picture-edited.png
  same half-a-stripe no-stripe
  same half-a-stripe no-copy

  tour view 1 $picture-edited.png
  differ no-tip tool-tip
  tour settings 1 $picture-edited.png
  tour settings-again 1 $picture-edited.png
  same kept found
  if [[ -n $pictures ]]; then
    mkdir -p "$pictures/tour/$picture"
    cp ./*.png "$pictures/tour/$picture"
  fi
done

echo 'click 100 100' >click.txt
"$program" --about --script click.txt || fail 'the about box closes with a click'
[[ $("$program" --print-properties) == *'"Quadrane..."'* ]] || fail 'properties'
