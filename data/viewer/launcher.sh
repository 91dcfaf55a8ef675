#!/bin/sh
# The viewer, packed behind this text. It unpacks itself into a folder of its own, runs there and cleans up: a
# disc needn't allow programs to run, and can be taken out. Without an argument it shows the medium on which it
# lies.
tell() {
  echo "$1" >&2
  for window in "zenity --error --text" "kdialog --error" "xmessage"; do
    command -v "${window%% *}" >/dev/null 2>&1 && $window "$1" && break
  done
  exit 1
}

self=$(cd "$(dirname "$0")" && pwd)/$(basename "$0")
medium=${1:-$(dirname "$(dirname "$self")")}

# Where programs may run: not in every temporary folder.
for place in "${TMPDIR:-/tmp}" "${XDG_CACHE_HOME:-$HOME/.cache}" "$HOME"; do
  [ -d "$place" ] && folder=$(umask 077 && mktemp -d "$place/lxviewer-XXXXXX" 2>/dev/null) || continue
  printf '#!/bin/sh\n' >"$folder/try" && chmod 700 "$folder/try" && "$folder/try" 2>/dev/null && break
  rm -rf "$folder"
  folder=
done
[ -n "$folder" ] || tell "ビューアを起動できません。プログラムを実行できるフォルダがありません。"
trap 'rm -rf "$folder"; exit 1' HUP INT TERM
tail -n +LINES "$self" | gzip -dc | tar -xf - -C "$folder" ||
  { rm -rf "$folder"; tell "ビューアを起動できません。一時フォルダの空き容量が足りないか、ディスクを読み込めません。"; }

# From here on nothing of the medium is in use but what the viewer reads.
cd / && exec sh "$folder/start.sh" "$medium"
exit 1
