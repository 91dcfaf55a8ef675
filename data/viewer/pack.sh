#!/usr/bin/env bash
# pack.sh PROGRAMS INSTALL_DATA TARGET: makes the viewer's launcher, with everything that the viewer needs packed
# behind it. What comes from the system is packed again only when it has changed.
set -euo pipefail
sources=$(cd "$(dirname "$0")" && pwd)
programs=$1 install_data=$2 target=$3
work=$(mktemp -d "$target.XXXXXX")
trap 'rm -rf "$work"' EXIT
# What is packed here runs on this system and newer ones.
system_name=$(. /etc/os-release && echo "${NAME% GNU/Linux} ${VERSION_ID:-}")
system=$work/system own=$work/own

loaded=(lxvw80 LXXMLCHK VQSHBF.so LXCMLIB8.so) # the programs, and what they load by name
masters=({Order,Order3,NNOrder3,NNCode,Address,Corins,Tecris}.dat Data/KojiInfo.dat)
plugins=$(qtpaths6 --query QT_INSTALL_PLUGINS)
plugins=("$plugins"/{platforms/lib{qxcb,qoffscreen},platforminputcontexts/*,imageformats/*,iconengines/*}.so)
translations=("$(qtpaths6 --query QT_INSTALL_TRANSLATIONS)/qtbase_ja.qm")
fonts=(/usr/share/fonts/opentype/ipafont-gothic/*.ttf)

# Packs what is in a folder, so that more can follow: without the mark at the end.
pack() { (cd "$1" && tar -b1 --owner=0 --group=0 -c -- *) | head -c -1024 | gzip; }

# --- what comes from the system ------------------------------------------------------------------------------

cd "$programs"
libraries=$(ldd "${loaded[@]}" "${plugins[@]}" | sed -n 's/.* => \(\/[^ ]*\) .*/\1/p' | sort -u)
mapfile -t ours < <(grep "^$PWD/" <<<"$libraries")
mapfile -t theirs < <(grep -v "^$PWD/" <<<"$libraries")
theirs+=("${plugins[@]}" "${translations[@]}" "${fonts[@]}")
# The package of each file, which may know it by the longer of two names. Every system has a C library.
owners=$(dpkg -S "${theirs[@]}" "${theirs[@]/#//usr}" 2>/dev/null | sed -n 's/^\([^:, ]*\)[^ ]*: \//\1 \//p' |
  grep -v '^libc6 ' | sort -u || true)

packed=$(dirname "$target")/../viewer-system.tar.gz
stamp=$(cut -d' ' -f2 <<<"$owners" | xargs stat -L -c '%n %s %Y' "$sources/pack.sh")
if [ "$stamp" != "$(cat "$packed.stamp" 2>/dev/null)" ]; then
  mkdir -p "$system"/{bin,fonts,translations,licences}
  while read -r package file; do
    case $file in
    */plugins/*) place=plugins/$(basename "$(dirname "$file")") ;;
    *.ttf) place=fonts ;;
    *.qm) place=translations ;;
    *) place=bin ;;
    esac
    mkdir -p "$system/$place"
    cp -L "$file" "$system/$place/"
    cp -L "/usr/share/doc/$package/copyright" "$system/licences/$package"
  done <<<"$owners"
  cp -r /usr/share/common-licenses "$system/licences/"
  # Libraries that look for others by themselves do it from the folder of programs, as the system lays them out.
  mkdir "$system/lib"
  ln -s ../bin "$system/lib/$(basename "$(qtpaths6 --query QT_INSTALL_LIBS)")"
  pack "$system" >"$packed"
  echo "$stamp" >"$packed.stamp"
fi

# --- what is ours --------------------------------------------------------------------------------------------

mkdir -p "$own"/{bin,install-data/Data}
cp "${loaded[@]}" "${ours[@]}" "$own/bin/"
for master in "${masters[@]}"; do cp "$install_data/$master" "$own/install-data/$master"; done
printf '[Paths]\nPrefix=..\nPlugins=plugins\nTranslations=translations\n' >"$own/bin/qt.conf"
sed "s/@SYSTEM@/$system_name/" "$sources/start.sh" >"$own/start"
chmod 755 "$own/start"

begin=$(($(wc -l <"$sources/launcher.sh") + 1))
{
  sed "s/@BEGIN@/$begin/; s/@SYSTEM@/$system_name/" "$sources/launcher.sh"
  cat "$packed"
  pack "$own"
  head -c 1024 /dev/zero | gzip
} >"$work/launcher"
chmod 755 "$work/launcher"
mv "$work/launcher" "$target"
echo "$system_name" >"$(dirname "$target")/SYSTEM"
