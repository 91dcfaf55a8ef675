#!/usr/bin/env bash
# pack.sh PROGRAMS INSTALL_DATA OUTPUT: makes the viewer for media (OUTPUT/LXVWMENU, OUTPUT/autorun.sh) from
# the built programs, with all that they load but the C library, and the licences of it.
set -euo pipefail
programs=$1 data=$2 output=$3
sources=$(dirname "${BASH_SOURCE[0]}")
stage=$(mktemp -d)
trap 'rm -rf "$stage"' EXIT
mkdir -p "$stage"/{bin,fonts,licences,install-data} "$output"

plugins=$(qtpaths6 --plugin-dir) translations=$(qtpaths6 --query QT_INSTALL_TRANSLATIONS)
cp "$programs"/{lxvw80,LXXMLCHK,VQSHBF.so} "$stage/bin"
for plugin in platforms/lib{qxcb,qoffscreen}.so imageformats/lib{qjpeg,qgif,qtiff,qsvg}.so \
              iconengines/libqsvgicon.so platforminputcontexts/lib{ibus,compose}platforminputcontextplugin.so; do
  mkdir -p "$stage/bin/$(dirname "$plugin")"
  cp "$plugins/$plugin" "$stage/bin/$plugin"
done
cp "$translations/qtbase_ja.qm" "$stage/bin"
printf '[Paths]\nPrefix=.\nPlugins=.\nTranslations=.\n' >"$stage/bin/qt.conf"
cp /usr/share/fonts/opentype/ipafont-gothic/ipag{,p}.ttf "$stage/fonts"

# Every system has these, and their parts must fit each other.
system='/(ld-linux.*|lib(c|m|dl|rt|pthread|resolv|util))\.so'
mapfile -t libraries < <(find "$stage/bin" -type f \( -name '*.so' -o -name lxvw80 -o -name LXXMLCHK \) -print0 |
  LD_LIBRARY_PATH=$programs xargs -0 ldd | awk '$3 ~ /^\// { print $3 }' | sort -u | grep -vE "$system")
cp -L "${libraries[@]}" "$stage/bin"
mkdir "$stage/lib" && ln -s ../bin "$stage/lib/x86_64-linux-gnu" # where libexiv2 looks for its own
strip --strip-unneeded "$stage"/bin/*.so* "$stage"/bin/{lxvw80,LXXMLCHK} 2>/dev/null || true

# The check looks codes up in the masters.
cp -r "$data"/{*.dat,Data,DEFINE} "$stage/install-data"
names=("${libraries[@]##*/}")
{ dpkg-query -S "${names[@]/#/*/}" ipagp.ttf 2>/dev/null || true; } | cut -d: -f1 | sort -u |
  while read -r package; do
    [ -r "/usr/share/doc/$package/copyright" ] && cp -L "/usr/share/doc/$package/copyright" "$stage/licences/$package"
  done
cp "$sources/start.sh" "$stage"

launcher=$output/LXVWMENU
lines=$(($(wc -l <"$sources/launcher.sh") + 1))
{
  sed "s/+LINES/+$lines/" "$sources/launcher.sh"
  tar -C "$stage" --sort=name --owner=0 --group=0 --mtime=@0 -cf - . | gzip -n
} >"$launcher.new"
mv "$launcher.new" "$launcher"
cp "$sources/autorun.sh" "$output"
