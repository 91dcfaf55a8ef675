#!/bin/sh
# Runs the viewer in the folder into which it was unpacked, and removes the folder: start MEDIUM
folder=$(dirname "$0")
trap 'rm -rf "$folder"' EXIT
trap 'exit 1' HUP INT TERM

# The fonts of the desktop, and ours: it may have no Japanese ones.
cat >"$folder/fonts/fonts.conf" <<CONF
<?xml version="1.0"?>
<fontconfig>
  <dir>$folder/fonts</dir>
  <cachedir>$folder/fonts</cachedir>
  <include ignore_missing="yes">/etc/fonts/fonts.conf</include>
</fontconfig>
CONF

export XDG_RUNTIME_DIR="${XDG_RUNTIME_DIR:-$folder}"
# Its own Qt has one way to the screen, which every desktop offers.
[ "${QT_QPA_PLATFORM:-}" = offscreen ] || export QT_QPA_PLATFORM=xcb
case ${QT_IM_MODULE:-} in fcitx*) export QT_IM_MODULE=ibus ;; esac # whose language it speaks as well
unset QT_PLUGIN_PATH QT_QPA_PLATFORM_PLUGIN_PATH LD_LIBRARY_PATH
"$folder/bin/lxvw80" "$1"
result=$?
case $result in 129 | 130 | 137 | 143) result=0 ;; esac # it was ended from outside
if [ $result != 0 ]; then
  message="ビューアソフトが異常終了しました。@SYSTEM@ と同じか、より新しい Linux のデスクトップが必要です。($result)"
  echo "$message" >&2
  zenity --error --text="$message" 2>/dev/null || kdialog --error "$message" 2>/dev/null
fi

# The checker, which the viewer starts, may run longer.
is_checking() {
  for program in /proc/[0-9]*/exe; do
    [ "$program" -ef "$folder/bin/LXXMLCHK" ] && return
  done
  return 1
}
while is_checking; do sleep 1; done
exit $result
