#!/usr/bin/env bash
# Compiles by itself each source that the last hundred commits touched, and those of the headers they touched. A folder
# builds as one unit, where a source can live on its neighbours' includes. `ninja -C build apart` asks it of every source.
set -euo pipefail
cd "$(dirname "$0")/.."
since=$(git rev-parse -q --verify HEAD~"${1:-100}") || { echo "apart: the history is too short to tell"; exit 0; }
cmake -S . -B build/apart -G Ninja -DQUICK=ON >/dev/null  # the one kind of tree that knows them all
root=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' build/apart/CMakeCache.txt)
git diff --name-only --diff-filter=d "$since" -- '*.cpp' '*.h' | sed 's/\.h$/.cpp/' | sort -u |
  while read -r source; do [ ! -e "$source" ] || echo "$root/$source^"; done | xargs -r ninja -C build/apart -k0 --quiet
