/*
 * Checks the file extension and the AAC decision side by side, since the same type can get "m4a"
 * and still need conversion.
 */
import { expect, test } from 'vitest';
import { extensionForMime } from '#features/microphone/audio/fileNames.ts';
import { isIOSNativeAudioMime } from './isIOSNativeAudioMime.ts';

// Any entry in a quoted codec list may match; plain "audio/mp4" names no codec, so it doesn't
// count as AAC.
test.each([
  ['audio/mp4;codecs=mp4a.40.2', 'm4a', true],
  ['audio/mp4; codecs="opus, mp4a.40.2"', 'm4a', true],
  ['audio/mp4;codecs=opus', 'm4a', false],
  ['audio/mp4', 'm4a', false],
  [' AUDIO/AAC ', 'm4a', true],
  ['audio/webm;codecs=opus', 'webm', false],
  ['audio/mpeg', 'mp3', false],
  ['', 'webm', false],
])(
  'a recording in "%s" gets the extension .%s, and plays on every device: %s',
  (type, extension, playsAnywhere) => {
    expect(extensionForMime(type)).toBe(extension);
    expect(isIOSNativeAudioMime(type)).toBe(playsAnywhere);
  },
);
