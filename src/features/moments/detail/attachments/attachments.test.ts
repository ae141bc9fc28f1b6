/*
 * Checks the rules behind a list of attachments as plain functions: when download URLs are
 * renewed, which files have a preview and how a size is written. The tables hold one case per row,
 * and the edge cases sit in pairs on both sides of a limit.
 */
import { expect, test } from 'vitest';
import type { MomentSource } from '#models/moments/moment.ts';
import { isPreviewable } from './attachment.ts';
import { attachmentRefreshDelay } from './attachmentRefreshDelay.ts';
import { formatByteSize } from './formatByteSize.ts';

/**
 * A fixed clock, passed to the function under test, keeps the expected delays exact.
 */
const now = Date.parse('2026-03-01T12:00:00Z');

/** Returns an attachment whose URL expires in `endsIn` seconds. */
const download = ({ filename = 'notes.md', size = 10, endsIn = NaN }) => ({
  asset: {
    id: 1,
    uri: '',
    filename,
    mime_type: 'application/octet-stream',
    size_bytes: size,
    source_type: 'file' as const,
  },
  download_url: 'https://files.example/1',
  expires_at: Number.isNaN(endsIn) ? undefined : new Date(now + endsIn * 1000).toISOString(),
});

// The earliest expiry counts: 120 s less 60 s gives 60,000 ms. An expiry in 30 s would give a
// negative delay, so 1000 is expected instead.
test.each([
  [[download({ endsIn: 600 }), download({ endsIn: 120 })], 60_000],
  [[download({ endsIn: 30 }), undefined], 1000],
  [[download({}), undefined], 30_000],
  [[download({})], undefined],
])('download URLs are renewed a minute before the first of them expires', (downloads, delay) => {
  expect(attachmentRefreshDelay(downloads, now)).toBe(delay);
});

/**
 * The limit itself, 2,097,152 bytes, still has a preview.
 */
const limit = 2 * 1024 ** 2;
test.each<[Partial<MomentSource>, Parameters<typeof download>[0], boolean]>([
  [{}, { size: limit }, true],
  [{}, { size: limit + 1 }, false],
  [{}, { filename: 'NOTES.TXT' }, true],
  [{}, { filename: 'notes.docx' }, false],
  [{ mime_type: 'text/plain; charset=utf-8' }, { filename: 'notes' }, true],
  [{ type: 'pdf' }, {}, false],
])('only short texts have a preview: %o %o', (source, file, previewable) => {
  expect(isPreviewable({ type: 'file', ...source }, download(file))).toBe(previewable);
});

// Kilobytes are rounded up: 1536 / 1024 is 1.5 and becomes 2.
test.each([
  [0, ''],
  [NaN, ''],
  [1023, '1023 B'],
  [1024, '1 KB'],
  [1536, '2 KB'],
  [1.5 * 1024 ** 2, '1.5 MB'],
])('formats %d bytes as %j', (bytes, text) => {
  expect(formatByteSize(bytes)).toBe(text);
});
