#!/usr/bin/env bash
# The way of a new user: lays a plane, edits it, tears the next one off and turns it, undoes, redoes
# and stores. The picture then opens with the same planes.
# tour.sh PROGRAM
set -euo pipefail
program=$1
scripts=$(dirname "$(readlink -f "$0")")/tour
folder=$(mktemp -d)
XDG_DATA_HOME=$folder
export XDG_DATA_HOME
trap 'rm -r "$folder"' EXIT
cd "$folder"

fail() {
  echo "FAILED: $*"
  exit 1
}
same() { cmp -s "$1.png" "$2.png" || fail "$picture: $1 and $2 differ"; }
differ() { ! cmp -s "$1.png" "$2.png" || fail "$picture: $1 and $2 are the same"; }
bits() { od -An -tu1 -j24 -N1 "$1"; }  # a channel, from a PNG's header

for picture in room room-16; do
  cp "$scripts/$picture.png" .
  "$program" --script "$scripts/edit.txt" $picture.png || fail "$picture: not stored"
  differ torn-off turned
  same torn-off undone
  same turned redone
  differ empty stored
  [[ $(bits $picture.png) == "$(bits $picture-edited.png)" ]] || fail "$picture: another depth"

  code=0
  "$program" --script "$scripts/reopen.txt" $picture-edited.png || code=$?
  [[ $code == 1 ]] || fail "$picture: cancelled with code $code"
  same stored reopened
done
