#!/usr/bin/env bash
# Where the edited picture goes, and what happens when it can't go there.
# storing.sh PROGRAM
set -uo pipefail
program=$(readlink -f "$1")
picture=$(dirname "$(readlink -f "$0")")/tour/room.png
folder=$(mktemp -d)
export XDG_DATA_HOME=$folder/data HOME=$folder/home TMPDIR=$folder/tmp
mkdir "$HOME" "$TMPDIR" "$folder/work"
trap 'kill $(jobs -p) 2>/dev/null; chmod -R u+w "$folder"; rm -r "$folder"' EXIT
cd "$folder/work"
failures=0

check() {  # check WHAT CONDITION...
  local what=$1
  shift
  "$@" || { echo "FAILED: $what"; failures=1; }
}

cp "$picture" .
cat >plane.txt <<'SCRIPT'
window "Quadrane"
key C
click 300 300
click 500 300
click 520 450
click 280 450
SCRIPT
{ cat plane.txt && echo 'key Enter'; } >edit.txt

# Every run takes a new name, and says it.
said=$("$program" --script edit.txt room.png)
check 'first name' [ "$said" = room-edited.png ]
said=$("$program" --script edit.txt room.png)
check 'second name' [ "$said" = room-edited-2.png ]
check 'both are there' [ -s room-edited.png -a -s room-edited-2.png ]

# What it keeps is printed without a user or a screen.
planes=$("$program" --print-resource CaLv room-edited.png)
check 'printed planes' [ $? = 0 -a "${planes:0:3}" = 203 ]

# The 3D layer belongs to its picture: the name is free for both, and an old one goes with it.
{ cat plane.txt && printf '%s\n' 'click 54 17' 'click 140 118' 'key Enter'; } >layer.txt
mkdir room-edited-3-3d
check 'layer' [ "$("$program" --script layer.txt room.png)" = room-edited-4.png ]
check 'layer is kept' [ "$(echo room-edited-4-3d/*)" = 'room-edited-4-3d/temp.3ds room-edited-4-3d/temp0.png' ]
check 'no layer' "$program" --script edit.txt -o room-edited-4.png room.png
check 'old layer is gone' [ ! -e room-edited-4-3d ]
touch full-3d
"$program" --script layer.txt -o full.png room.png 2>said
check 'lost layer' [ $? = 2 -a -s full.png ]
check 'lost layer is told' grep -q "3D layer isn't kept: full-3d: " said

# Whoever is ended while storing leaves nothing, and what a killed program leaves goes with the next
# run; that of a living one stays. Private data of 64 MB makes storing last.
{
  head -c 33 room.png && printf '\x04\0\0\0prVt' && head -c 64M /dev/zero &&
    printf '\xf1\x65\xbd\xe7' && tail -c +34 room.png
} >large.png
stop_while_storing() {  # sets $stopped
  for _ in {1..20}; do
    "$program" --script edit.txt -o ended.png large.png &
    stopped=$!
    until [ -s .quadrane-1.part ] || ! kill -0 $stopped; do :; done
    kill -STOP $stopped
    sleep 0.1  # until it has
    [ -s .quadrane-1.part ] && return
    kill -KILL $stopped
    wait $stopped
  done &>/dev/null
  check 'caught while storing' false
}
stop_while_storing
check 'another run' "$program" --script edit.txt -o other.png room.png
check "others' files stay" [ -s .quadrane-1.part ]
kill -TERM $stopped
kill -CONT $stopped
wait $stopped 2>/dev/null
check 'ended' [ $? = 143 ]
check 'nothing stays' [ ! -e .quadrane-1.part ]
stop_while_storing
{ kill -KILL $stopped && wait $stopped; } 2>/dev/null
check 'run after a killed one' "$program" --script edit.txt -o other.png room.png

# Links are followed, permissions stay, pipes are written into.
mkdir other
touch other/real.png
chmod 640 other/real.png
ln -s other/real.png link.png
ln -s other/later.png dangling.png
mkfifo pipe
check 'link' "$program" --script edit.txt -o link.png room.png
check 'link is a link' [ -L link.png ]
check 'its file is written' [ -s other/real.png ]
check 'permissions' [ "$(stat -c %a other/real.png)" = 640 ]
check 'dangling link' "$program" --script edit.txt -o dangling.png room.png
check 'its file is made' [ -s other/later.png ]
timeout 60 cat pipe >from-pipe.png &
check 'pipe' "$program" --script edit.txt -o pipe room.png
wait
check 'pipe stays' [ -p pipe ]
check 'whole picture from the pipe' cmp -s from-pipe.png other/real.png
"$program" --script edit.txt -o /dev/stdout room.png >stdout.png
check 'standard output' cmp -s stdout.png other/real.png

# Without a folder for the user's data it does as well.
check 'no data folder' env XDG_DATA_HOME=/proc/none "$program" --script edit.txt -o other/real.png room.png

# What can't be written is refused before anybody works on it.
said=$("$program" --script edit.txt -o "$(printf 'x%.0s' {1..300}).png" room.png 2>&1)
check 'long name' [ $? = 2 ]
check 'long name is told' [ "${said%too long}" != "$said" ]

# A place that fails while the picture is edited: it is kept elsewhere.
mkdir vanishing
mkfifo script
{ rmdir vanishing && cat edit.txt; } >script &  # as soon as somebody reads it
"$program" --script script -o vanishing/out.png room.png 2>said
check 'failed place' [ $? = 2 ]
check 'kept elsewhere' [ -s "$(sed 's/.*the edited picture is //' said)" ]

[[ -z $(find . -name '*.part') ]] || { echo 'FAILED: unfinished files'; failures=1; }
exit $failures
