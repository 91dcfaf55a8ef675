#!/bin/sh
# 提出データを閲覧するためのビューアを起動します。 Starts the viewer for the data on this medium (Linux).
# Desktops offer to run this when the medium goes in; they may show its names in small letters.
cd "$(dirname "$0")" || exit 1
for viewer in VIEW/LXVWMENU VIEWER/LXVWMENU view/lxvwmenu viewer/lxvwmenu; do
  [ -f "$viewer" ] && exec sh "$viewer"
done
echo "The viewer is missing on this medium." >&2
exit 1
