#!/bin/sh
# Shows the medium on which it lies: sh LXVWMENU. Nothing is installed: the viewer is unpacked into a folder of
# its own, runs there, and is removed when it ends. It needs a Linux desktop as new as @SYSTEM@.
#
# Behind this text lies a packed folder: the programs, the libraries and fonts that they need, and the licences
# of it all. To see them: tail -n +@BEGIN@ LXVWMENU | tar -xz

here=$(cd "$(dirname "$0")" && pwd) || exit 1
packed=$here/$(basename "$0")
umask 077

# From a disc it takes some seconds until there is a window.
(cd / && notify-send 'ビューアソフトを準備しています。' 'しばらくお待ちください。') >/dev/null 2>&1 &

# A disc may hide who may run its files, and many systems run nothing from their temporary folder.
for place in "${TMPDIR:-/tmp}" /var/tmp "$HOME"; do
  folder=$(mktemp -d "$place/lxviewer-XXXXXX" 2>/dev/null) || continue
  trap 'rm -rf "$folder"; exit 1' HUP INT TERM
  if printf '#!/bin/sh\n' >"$folder/start" && chmod 700 "$folder/start" && "$folder/start" 2>/dev/null &&
    tail -n +@BEGIN@ "$packed" | tar -xz -C "$folder"; then
    cd / # and this text is left as well: the disc can be taken out
    exec "$folder/start" "${1:-$(dirname "$here")}"
  fi
  rm -rf "$folder"
done

message='ビューアソフトを起動できません。一時フォルダの空き容量が足りないか、ディスクを読み込めません。'
echo "$message" >&2
zenity --error --text="$message" 2>/dev/null || kdialog --error "$message" 2>/dev/null
exit 1
