/*
 * Checks that a frame is passed on only with the right message type, a known phase and a list of
 * lines.
 */
import { expect, test } from 'vitest';
import { parseTranscriptFrameMessage } from './transcriptFrame.ts';

const frame = { phase: 'recording', lines: [] };

test.each([
  [{ type: 'transcript-frame', frame }, frame],
  [{ type: 'transcript-frame', frame: { ...frame, phase: 'stopping' } }, undefined],
  [{ type: 'transcript-frame', frame: { phase: 'recording' } }, undefined],
  [{ type: 'transcript-ready', frame }, undefined],
  [null, undefined],
])('%j shows %j', (message, shown) => {
  expect(parseTranscriptFrameMessage(message)).toEqual(shown);
});
