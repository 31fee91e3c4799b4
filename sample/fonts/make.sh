#!/usr/bin/env bash
# Makes the font files beside this script again. Needs the Debian packages fonts-noto-core, fonts-noto-cjk and libharfbuzz-bin.
# The Chinese font is cut to the GB2312 set, which covers what players are called, and to the texts of the start: those are in traditional characters, too.
set -euo pipefail
cd "$(dirname "$0")"

cp /usr/share/fonts/truetype/noto/NotoSans{,Arabic}-{Regular,Bold}.ttf .

characters=$(mktemp)
trap 'rm -f "$characters"' EXIT
for row in A1 A3 $(printf '%X ' $(seq $((0xB0)) $((0xF7)))); do
    for column in $(seq $((0xA1)) $((0xFE))); do printf "\\x$row\\x$(printf %X "$column")"; done
done | iconv -c -f GB2312 -t UTF-8 > "$characters"
cat ../assets/trelm/hotfixresources/hotfixconfig/language.json >> "$characters"
hb-subset /usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc --face-index=2 --text-file="$characters" \
    --layout-features=kern,ccmp,locl --no-hinting --notdef-outline --output-file=NotoSansCJKsc-Regular.otf
