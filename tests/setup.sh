#!/usr/bin/env bash
# What somebody meets who builds on a machine of their own. The project is a small one.
set -uo pipefail
folder=$(mktemp -d)
trap 'rm -r "$folder"' EXIT
cp "$(dirname "$0")/../setup" "$folder"
cd "$folder"
failures=0

check() {  # check WHAT CONDITION...
  "${@:2}" || { echo "FAILED: $1"; failures=1; }
}
build_in() {  # build_in FOLDER: as run and check do it, with nothing to install
  (cd "$1" && bash -euo pipefail -c '
    source ../setup
    packages=()
    configure build
    build build')
}

mkdir 'my tools'
cat >'my tools/CMakeLists.txt' <<'CMAKE'
cmake_minimum_required(VERSION 3.25)
project(small NONE)
add_custom_command(OUTPUT place DEPENDS ${CMAKE_SOURCE_DIR}/source VERBATIM
  COMMAND cmake -E copy ${CMAKE_SOURCE_DIR}/source place)
add_custom_target(all_of_it ALL DEPENDS place)
CMAKE

# A clone that was copied or moved builds its own sources; one that is where it was goes on.
echo original >'my tools/source'
check 'builds' build_in 'my tools' 2>/dev/null
cp -r 'my tools' copy
echo copied >copy/source
check 'builds a copy' build_in copy 2>/dev/null
check 'from its own sources' [ "$(cat copy/build/place)" = copied ]
mv copy moved
echo moved >moved/source
check 'builds a moved one' build_in moved 2>/dev/null
check 'from where they are' [ "$(cat moved/build/place)" = moved ]
ln -s moved link
check 'has nothing to do, and to say' [ -z "$(build_in link 2>&1)" ]

# A terminal sees the progress, in one line. Errors are told everywhere.
touch moved/source
export -f build_in
said=$(SHELL=$BASH script -qec 'build_in moved' /dev/null </dev/null)
check 'shows progress' [ "$said" = $'\rBuilding: 1 of 1\r' ]
rm moved/source
said=$(build_in moved 2>&1)
check 'fails' [ $? = 2 ]
check 'says why' grep -q "source.*missing" <<<"$said"

# Without the right to install, the user learns what to ask for.
mkdir tools
ln -s "$(type -P bash)" "$(type -P env)" tools
printf '#!/bin/sh\nexit 1\n' | tee tools/dpkg-query tools/sudo >tools/apt-get
chmod -R a+rx "$folder"
user=()
((EUID)) || user=(setpriv --reuid=65534 --regid=65534 --clear-groups)
for sudo in refused missing; do
  said=$(cd moved && "${user[@]}" env PATH="$folder/tools" bash -euo pipefail -c '
    source ../setup
    packages=(one two)
    configure build' 2>&1)
  check "sudo $sudo: stops" [ $? = 2 ]
  check "sudo $sudo: names the packages" grep -q 'apt-get install one two$' <<<"$said"
  rm -f tools/sudo
done
exit $failures
