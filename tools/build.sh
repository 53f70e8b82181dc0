# Sourced by ./run and ./test: the packages of packages.txt, then one build folder.

# One look at the package database; apt is called only when something is missing.
install_packages() {
  local missing admin=()
  missing=$(comm -23 <(sort "$root/packages.txt") \
    <(dpkg-query -W -f '${Package} ${db:Status-Status}\n' $(<"$root/packages.txt") 2>/dev/null | sed -n 's/ installed$//p' | sort -u))
  [ -n "$missing" ] || return 0
  if [ "$(id -u)" != 0 ]; then
    if ! command -v sudo >/dev/null; then
      printf '%s\n' "Packages are missing. Install them as root, then start again:" "  apt-get install" $missing | paste -sd' ' | fold -sw 120 >&2
      return 1
    fi
    admin=(sudo)
  fi
  echo "Installing $(wc -w <<<"$missing") packages:" $missing
  "${admin[@]}" apt-get update -qq &&
    "${admin[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -q --no-install-recommends $missing | show_steps
  [ "${PIPESTATUS[0]}" = 0 ]
}

# What apt says, as one line that changes; all of it where nobody watches.
show_steps() {
  [ -t 1 ] || exec cat
  local line
  while read -r line; do
    case $line in Get:* | Unpacking* | "Setting up"*) printf '\r\033[K%s' "${line:0:$(($(tput cols) - 1))}" ;; esac
  done
  printf '\r\033[K'
}

# build_folder NAME [cmake option ...]: brings build/NAME up to date, configured afresh when its options or its place changed.
# $targets names what is built, everything unless it is set.
build_folder() {
  local folder=$root/build/$1 options="$root ${*:2}" quiet=--quiet place=$root/build/$1 foreign
  # What is not there yet is made in what is.
  until [ -e "$place" ]; do place=${place%/*}; done
  foreign=$(find "$place" $([ "$place" = "$folder" ] || echo -maxdepth 0) ! -writable -printf '%u\n' -quit) || return 1
  if [ -n "$foreign" ]; then
    printf '%s\n' "You may not change all of $place, which belongs to $foreign. Build as $foreign or in a checkout of your own," \
      "or make it yours:  sudo chown -R $(id -un) ${place@Q}" >&2
    return 1
  fi
  mkdir -p "$folder" || return 1
  if [ ! -f "$folder/build.ninja" ] || [ "$(cat "$folder/options" 2>/dev/null)" != "$options" ]; then
    echo "Building build/$1 from scratch: on eight cores that takes some minutes"
    cmake --fresh -G Ninja -S "$root" -B "$folder" "${@:2}" >/dev/null && echo "$options" >"$folder/options" || return 1
  fi
  # On a terminal one line counts the steps; a log needs only the errors.
  [ -t 1 ] && quiet=
  NINJA_STATUS='Building, step %f of %t: ' ninja -C "$folder" $quiet ${targets:-}
}
