/*
 * Checks which persona the remote and the local image URL take from a key and a code.
 */
import { expect, test } from 'vitest';
import { localPersonaImageUrl, remotePersonaImageUrl } from './personaPicture.ts';

const local = (name: string) => `/images/persona/cute-ink/${name}.webp`;

test.each([
  { key: 'personality-enfpa', remote: 'ENFPA', shown: 'ENFPA' },
  { key: 'vorlane/public/profile/istpm.webp', remote: 'ISTPM', shown: 'ISTPM' },
  {
    key: 'https://other.example/vorlane/public/profile/ISTPM.webp',
    remote: 'ISTPM',
    shown: 'ISTPM',
  },
  { key: 'cute-ink/ENFPA', remote: undefined, shown: 'ENFPA' },
  { key: 'xENFPA', code: 'estja', remote: undefined, shown: 'ESTJA' },
  { key: '', code: 'ABCDE', remote: undefined, shown: 'INTPM' },
])('finds the image for the key “$key” and the code “$code”', ({ key, code, remote, shown }) => {
  // A key without a remote image makes both sides undefined.
  expect(remotePersonaImageUrl(key)?.split('/').at(-1)).toBe(remote && `${remote}.webp`);
  // In “xENFPA” the letters follow a wrong prefix, so the code counts. “ABCDE” is no valid code
  // either, which leaves INTPM.
  expect(localPersonaImageUrl(key, code)).toBe(local(shown));
});
