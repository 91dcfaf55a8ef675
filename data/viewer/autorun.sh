#!/bin/sh
# Shows this medium: desktops offer to run it when the disc goes in. By hand: sh autorun.sh
cd "$(dirname "$0")" || exit 1
# Some systems show the names on a disc in lower case.
for launcher in VIEW*/LXVWMENU view*/lxvwmenu; do
  [ -f "$launcher" ] && exec sh "$launcher"
done
echo "ビューアソフトが見つかりません。" >&2
exit 1
