#!/usr/bin/env bash
# compile.sh ROOT COMPILER ... -o OBJECT -c SOURCE: compiles a batch of files below ROOT, or any other source.
# Neighbours may disturb each other in ways that only the compiler sees. So when a batch fails, the files that may be at fault
# compile by themselves, and the others go on without them: what is told is only what is wrong with one file alone.
root=$1 source=${!#} object=${*: -3:1}
compile=("${@:2:$#-2}") pieces=() headers=
trap 'exit 130' INT TERM

keep() {
  pieces+=("$object.${#pieces[@]}")
  headers+=$(<"$object.d")$'\n'
  mv "$object" "${pieces[-1]}"
}

until errors=$("${compile[@]}" "$source" 2>&1); do
  files=$(sed -n 's/^#include "\(.*\.cpp\)"$/\1/p' "$source")
  [ -n "$files" ] || { echo "$errors" >&2; exit 1; }
  # Mostly it is the one that the first error names; but a missing brace is noticed by the neighbour.
  named=$(sed '/error:/q' <<<"$errors" | grep -oF "$files" | tail -n 1)
  changed=$(cd "$root" && ls -t $files | head -n 1)
  for file in $(printf '%s\n' "$named" "$changed" | uniq); do
    "${compile[@]}" "$root/$file" && keep || exit 1
  done
  others=$(grep -vF -e "\"$changed\"" -e "\"$named\"" "$source")
  source=$object.cpp
  echo "$others" >"$source"
done
[ -z "$errors" ] || echo "$errors" >&2
[ ${#pieces[@]} = 0 ] && exit
keep
ld -r -o "$object" "${pieces[@]}" && rm "${pieces[@]}" && echo "$headers" >"$object.d"
