#!/usr/bin/env bash
# Puts the sources into the house's format: all of them, or the files named. --check only names those that aren't.
set -euo pipefail
cd "$(dirname "$0")/.."
how=(-i)
if [ "${1:-}" = --check ]; then how=(--dry-run --Werror); shift; fi
if [ $# = 0 ]; then git ls-files -co --exclude-standard; else printf '%s\n' "$@"; fi |
  { grep -E '\.(h|cpp)$' || true; } | xargs -r -P"$(nproc)" -n20 clang-format-19 "${how[@]}"
