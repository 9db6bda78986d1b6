#!/usr/bin/env bash
# What the story's bosses cost a team that keeps up, by hand and on automatic:
#   tools/bosses.sh FOLDER [RUNS [STAGE…]]
# FOLDER keeps the account that a campaign has before each of them; while it is empty that campaign is played first.
set -euo pipefail
game=$(cd "$(dirname "$0")/.." && pwd)/build/bin/game
accounts=$1 runs=${2:-12}
stages=("${@:3}")
bosses=(108 204 208 304 308)
[ ${#stages[@]} -gt 0 ] || stages=("${bosses[@]}")

# While a stage is tried out nothing is written, so a copy of the store is whole.
keepAccounts() {
  mkdir -p "$accounts/all"
  "$game" --campaign 3 --player decent --runs 2 --home "$accounts/all" | while read -r stage rest; do
    echo "$stage $rest" | cut -c-100 >&2
    for boss in "${bosses[@]}"; do
      if [ "$stage" = $((boss - 1)) ]; then cp -r "$accounts/all" "$accounts/$boss"; fi
    done
  done
  rm -r "$accounts/all"
}
[ -d "$accounts/${bosses[-1]}" ] || keepAccounts

# A line each: wins, wounds, how long the boss lasts, what each of its moves cost at worst and how often it came.
work=$(mktemp -d)
trap 'rm -r "$work"' EXIT
measure() {
  cp -r "$accounts/$1" "$work/$2"
  "$game" --campaign --stage "$1" --player "$2" --runs "$runs" --home "$work/$2" |
    sed -n 's/^power[^:]*: //; s/ | .* under a control [^|]*//p'
  rm -r "${work:?}/$2"
}
for stage in "${stages[@]}"; do
  measure "$stage" decent &
  measure "$stage" auto
  wait
done
