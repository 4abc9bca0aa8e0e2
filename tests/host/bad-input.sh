#!/usr/bin/env bash
# Input that can't be used: one line that names it, exit code 2, nothing written.
# bad-input.sh PROGRAM
set -uo pipefail
program=$(readlink -f "$1")
folder=$(mktemp -d)
XDG_DATA_HOME=$(mktemp -d)
export XDG_DATA_HOME
trap 'rm -r "$folder" "$XDG_DATA_HOME"' EXIT
cd "$folder"
failures=0

# refuses TEXT ARGUMENT...
refuses() {
  local text=$1 said code
  shift
  said=$(env -u DISPLAY -u WAYLAND_DISPLAY -u SDL_VIDEODRIVER "$program" "$@" 2>&1)
  code=$?
  if [[ $code != 2 || $said != *"$text"* || $said == *$'\n'* ]]; then
    printf 'FAILED: %s\n  code %s, "%s"\n' "$*" "$code" "$said"
    failures=1
  fi
}

# Two by two red pixels.
base64 -d >good.png <<'PNG'
iVBORw0KGgoAAAANSUhEUgAAAAIAAAACCAIAAAD91JpzAAAAEElEQVR4nGP4z8AARAwQCgAf7gP9i18U1AAAAABJRU5ErkJggg==
PNG
head -c 50 good.png >cut.png
echo 'no picture' >text.png
echo 'jump 1 2' >wrong.txt
echo 'wait 1' >fine.txt
before=$(ls -l)

refuses 'usage:'
refuses 'missing.png: No such file' missing.png
refuses 'text.png: not a PNG' --script fine.txt text.png
refuses 'cut.png: damaged PNG' --script fine.txt cut.png
refuses 'there is no folder' --script fine.txt -o nowhere/out.png good.png
refuses 'wrong.txt:1: unknown command jump' --script wrong.txt good.png
refuses "missing.txt: the script can't be read" --script missing.txt good.png
refuses '--script' good.png  # there is no screen

for option in -h --help; do
  [[ $("$program" $option) == usage:* ]] || { echo "FAILED: $option"; failures=1; }
done
[[ $(ls -l) == "$before" ]] || { echo 'FAILED: files have changed'; failures=1; }
"$program" --script fine.txt good.png >/dev/null  # nobody accepts the edit: cancelled
[[ $? == 1 && ! -e good-edited.png ]] || { echo 'FAILED: good.png'; failures=1; }
exit $failures
