#!/bin/sh
# Makes the files beside it again, with ffmpeg of Debian: three seconds of a tone in the ways in which people have sound.
cd "$(dirname "$0")" || exit
make() { ffmpeg -y -v error -bitexact "$@"; }
tone='-f lavfi -i sine=440:duration=3:sample_rate=16000'
film='-f lavfi -i color=teal:size=32x32:rate=1:duration=3'
# Loud for a moment, then silent: who guesses the length by its beginning is wrong.
make -f lavfi -i 'aevalsrc=if(lt(t\,1)\,random(0)\,0):d=9:s=16000' -q:a 9 -write_xing 0 -id3v2_version 0 headerless.mp3
make $tone -b:a 8k bare.aac
make $tone -b:a 8k -c:a libopus -f webm -live 1 browser.webm
make $film $tone -b:a 8k -c:v libx264 film.mp4
make $film $tone -b:a 8k -c:v h263 -s 128x96 -c:a aac phone.3gp
make $film -c:v libx264 silent.mp4
make $tone -t 0.1 -ar 8000 sound.aiff
head -c 3000 film.mp4 > cut.mp4
echo 'Nothing to hear.' > text.mp3
make $tone -b:a 8k -movflags +faststart whole.m4a
head -c 3000 whole.m4a > broken-off.m4a
rm whole.m4a
