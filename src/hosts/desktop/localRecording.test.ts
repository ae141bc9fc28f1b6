/*
 * Checks how stored metadata, even if damaged or incomplete, becomes a recording, and which upload
 * checkpoints are valid.
 */
import { expect, test } from 'vitest';
import { isUploadCheckpoint, toLocalRecording } from './localRecording.ts';

/**
 * Has an empty `mimeType` and no `sha256`, so the default type applies and the file counts as
 * unfinished.
 */
const file = {
  id: 'f1',
  filename: 'talk.webm',
  mimeType: '',
  size: 9,
  createdAt: '2026-03-05T09:00:00Z',
};
const read = (metadata: Record<string, unknown>) => toLocalRecording({ ...file, metadata });

test('a file without metadata becomes a pending recording with defaults', () => {
  expect(read({})).toMatchObject({
    mimeType: 'audio/webm',
    title: '录音笔记',
    occurredAt: file.createdAt,
    idempotencyKey: 'recording:f1',
    status: 'pending',
    autoAttempts: 0,
    permanentError: false,
  });
});

// An unknown status reads as pending. A retryable file without a stored count must have failed
// before, so it gets 1, while a stored 0 is kept.
test.each([
  [{ status: 'failed' }, { status: 'pending', autoAttempts: 0 }],
  [{ status: 'retryable' }, { status: 'retryable', autoAttempts: 1 }],
  [{ status: 'retryable', autoAttempts: 0 }, { autoAttempts: 0 }],
  [
    { title: '  ', durationSec: 0, momentId: '7' },
    { title: '录音笔记', durationSec: undefined },
  ],
  [{ uploadCheckpoint: { clientUploadKey: '' } }, { uploadCheckpoint: undefined }],
  [
    { uploadCheckpoint: { clientUploadKey: 'k', uploadId: 4, objectUploaded: true } },
    { uploadCheckpoint: { clientUploadKey: 'k', objectUploaded: true } },
  ],
])('%o becomes %o', (metadata, expected) => {
  expect(read(metadata)).toMatchObject(expected);
});

// Both texts may have up to 128 characters, so 128 passes and 129 fails. A blank key is refused
// here, while reading stored metadata refuses just an empty one.
test.each([
  [{ clientUploadKey: 'k'.repeat(128), uploadId: 'u', objectUploaded: false }, true],
  [{ clientUploadKey: 'k'.repeat(129) }, false],
  [{ clientUploadKey: ' ' }, false],
  [{ clientUploadKey: 'k', uploadId: 'u'.repeat(129) }, false],
  [{ clientUploadKey: 'k', objectUploaded: 'yes' }, false],
])('the checkpoint %o is valid: %s', (checkpoint, valid) => {
  expect(isUploadCheckpoint(checkpoint)).toBe(valid);
});
