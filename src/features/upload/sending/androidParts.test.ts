/*
 * Checks which step `nextStep` chooses on Android for a stored whole file, depending on its size
 * and on what was tried before.
 */
import { expect, test, vi } from 'vitest';
import type { Copy } from '../copies/copy.ts';

vi.stubGlobal('appshell', { platform: 'android', plugins: { NativeHttp: { request() {} } } });
vi.stubGlobal('vorlaneBuild', {
  target: 'shell',
  apiOrigin: 'https://api.example',
  siteOrigin: 'https://site.example',
});
/**
 * Loaded dynamically, because a static import would be evaluated before the globals above are
 * stubbed.
 */
const { nextStep } = await import('./nextStep.ts');

const long = {
  phase: 'FAILED',
  directFallbackPending: true,
  uploadMode: 'MULTIPART',
  target: { momentId: 7 },
  attachmentTargetConfirmed: true,
  localBackupRecoveryId: 'file',
  localBackupSizeBytes: 9 * 1024 * 1024,
  mimeType: 'audio/mp4;codecs="mp4a.40.2"',
  durationMs: 1000,
} as Copy;

// Each row after the first changes a single field of `long`, so that field alone accounts for the
// different step.
test.each([
  ['a long file', 'CUT', {}],
  ['a short file', 'SEND_WHOLE', { localBackupSizeBytes: 5 }],
  [
    'a long file whose upload in pieces is still open',
    'END_PIECES',
    { directFallbackPending: false },
  ],
  [
    'a long file whose parts were refused',
    'SEND_WHOLE',
    { multipartSource: { recoveryId: 'file', partSizeBytes: 5 } },
  ],
])('on Android, the next step for %s is %s', (_, step, change) => {
  expect(nextStep({ ...long, ...change }, 1000, true)).toBe(step);
});
