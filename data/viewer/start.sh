#!/bin/sh
# Runs the unpacked viewer, and removes it when it isn't needed any more.
folder=$(dirname "$0")
clean() { rm -rf "$folder"; }
trap clean EXIT
trap 'exit 1' HUP INT TERM

cat >"$folder/fonts.conf" <<END
<?xml version="1.0"?>
<!DOCTYPE fontconfig SYSTEM "fonts.dtd">
<fontconfig>
  <include ignore_missing="yes">/etc/fonts/fonts.conf</include>
  <dir>$folder/fonts</dir>
  <cachedir>$folder/cache</cachedir>
</fontconfig>
END
export FONTCONFIG_FILE="$folder/fonts.conf"
# Its own Qt has one way to the screen, which every desktop offers.
[ "${QT_QPA_PLATFORM:-}" = offscreen ] || export QT_QPA_PLATFORM=xcb
unset QT_PLUGIN_PATH LD_LIBRARY_PATH
export LUMIDEX_PACKED="$folder/install-data" TMPDIR="$folder"

# The pipe ends with the last program that the viewer has started: the check goes on without it.
{ "$folder/bin/lxvw80" "$1" || touch "$folder/failed"; } | cat >/dev/null
if [ -e "$folder/failed" ]; then
  message="ビューアを起動できませんでした。Debian 12 と同じか、それより新しい Linux のデスクトップが必要です。"
  echo "$message" >&2
  for window in "zenity --error --text" "kdialog --error" "xmessage"; do
    command -v "${window%% *}" >/dev/null 2>&1 && $window "$message" && break
  done
  exit 1
fi
