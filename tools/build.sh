# Sourced by ./run and ./test: the packages of packages.txt, then one build folder.

# One look at the package database; apt is called only when something is missing.
install_packages() {
  local missing admin=()
  missing=$(comm -23 <(sort "$root/packages.txt") \
    <(dpkg-query -W -f '${Package} ${db:Status-Status}\n' $(<"$root/packages.txt") 2>/dev/null | sed -n 's/ installed$//p' | sort -u))
  [ -n "$missing" ] || return 0
  echo "Installing:" $missing
  [ "$(id -u)" = 0 ] || admin=(sudo)
  "${admin[@]}" apt-get update -qq &&
    "${admin[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >/dev/null
}

# build_folder NAME [cmake option ...]: brings build/NAME up to date, configured afresh when its options have changed.
build_folder() {
  local folder=$root/build/$1 options=${*:2}
  if [ ! -f "$folder/build.ninja" ] || [ "$(cat "$folder/options" 2>/dev/null)" != "$options" ]; then
    cmake --fresh -G Ninja -S "$root" -B "$folder" "${@:2}" >/dev/null && echo "$options" >"$folder/options" || return 1
  fi
  ninja -C "$folder" --quiet
}
