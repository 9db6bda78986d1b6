#!/usr/bin/env bash
# Installs the Debian packages that building and running need; without the right to, lists them.
set -euo pipefail
packages="git g++ clang-format-19 cmake ninja-build mold ccache pkg-config libsdl2-dev libsdl2-image-dev libsdl2-mixer-dev
  libgles-dev libegl-dev libgl1-mesa-dri libfreetype-dev libcurl4-openssl-dev zlib1g-dev libminizip-dev libutf8proc-dev
  rapidjson-dev librsvg2-dev libcairo2-dev libpng-dev libtinyxml2-dev fonts-wqy-microhei fonts-dosis
  libmicrohttpd-dev libssl-dev nlohmann-json3-dev libsqlite3-dev
  libgtest-dev libgmock-dev libbenchmark-dev libcpp-httplib-dev"
installed=" $(dpkg-query -W -f='${Package}:${db:Status-Status} ' $packages 2>/dev/null || true)"
missing=""
for package in $packages; do
  [[ $installed == *" $package:installed "* ]] || missing="$missing $package"
done
[ -z "$missing" ] && exit 0
if [ "$(id -u)" = 0 ]; then run=""; elif sudo -n true 2>/dev/null; then run="sudo"; else
  echo "Please install these packages first:"
  echo "  sudo apt-get install$missing"
  exit 1
fi
echo "Installing:$missing"
# Another program may hold apt's locks for a while, as on a machine that has just started.
apt() {
  until said=$($run env LC_ALL=C DEBIAN_FRONTEND=noninteractive apt-get -qq "$@" 2>&1); do
    if [[ $said != *"Could not get lock"* ]]; then
      echo "$said" >&2
      exit 1
    fi
    [ -n "${isTold:-}" ] || echo "Waiting: $said"
    isTold=yes
    sleep 2
  done
}
apt update
apt install -y --no-install-recommends $missing
