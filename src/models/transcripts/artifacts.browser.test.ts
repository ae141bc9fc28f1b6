/*
 * Checks how the text of an artifact is read, both by the function that reports a failed download
 * and by the one that turns it into null.
 */
import { expect, test } from 'vitest';
import { ARTIFACT_DOWNLOAD_FAILED, fetchArtifactText, resolveArtifactText } from './artifacts.ts';

/**
 * An object URL lets the real download code run without a server.
 */
const at = (text: string, type = 'text/plain') => URL.createObjectURL(new Blob([text], { type }));

/**
 * Yields "Ann: Hello" and "Hi": texts are trimmed, the blank segment is skipped, and an unknown
 * field does no harm.
 */
const segments = [
  { text: ' Hello ', speaker: { displayName: 'Ann' } },
  { text: ' ' },
  { text: 'Hi', unknown: 1 },
];

test.each([
  ['no file', undefined, null],
  ['a text in the response', { text: 'here' }, 'here'],
  ['a text file', { download_url: at(' there\n') }, 'there'],
  ['an empty text file', { download_url: at(' \n') }, null],
  [
    'a transcript',
    { download_url: at(JSON.stringify({ segments })), transcript_json: true },
    'Ann: Hello\nHi',
  ],
  ['a damaged transcript', { download_url: at('{"segments":'), transcript_json: true }, null],
  [
    'a URL that cannot be reached',
    { download_url: 'http://localhost:1/' },
    ARTIFACT_DOWNLOAD_FAILED,
  ],
])('reads %s', async (_, artifact, text) => {
  expect(await fetchArtifactText(artifact)).toBe(text);
  // A damaged transcript gives null in both functions, since its download succeeded.
  expect(await resolveArtifactText(artifact)).toBe(text === ARTIFACT_DOWNLOAD_FAILED ? null : text);
});
