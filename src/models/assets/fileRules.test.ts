/*
 * Checks which kind `assetFileRules` gives a picked file, and whether it is refused as an
 * attachment or as a media import.
 */
import { expect, test } from 'vitest';
import { assetFileRules } from './fileRules.ts';

const mebibyte = 1024 * 1024;
/**
 * The property on the instance hides the size inherited from `Blob`, so a file can claim 201 MiB
 * without allocating them.
 */
const file = (name: string, type = '', size = 1) =>
  Object.defineProperty(new File([], name, { type }), 'size', { value: size });

// The last two columns are the refusals as an attachment and as an import, where undefined means
// accepted. Exactly 200 MiB still passes.
test.each([
  [file('talk.m4a'), 'audio', undefined, undefined],
  [
    file('talk.webm', 'video/webm;codecs=vp9', 201 * mebibyte),
    'audio',
    'errors.fileTooLarge',
    'errors.fileTooLarge',
  ],
  [file('talk.wav', 'audio/wav', 200 * mebibyte), 'audio', undefined, undefined],
  [file('empty.mp3', '', 0), 'audio', 'errors.fileEmpty', 'errors.fileEmpty'],
  [file('phone.3gp'), 'audio', undefined, undefined],
  [file('REC001'), 'file', 'errors.fileTypeUnsupported', 'ui2.shellPages.mediaImport.invalid'],
  [file('photo.HEIC'), 'image', undefined, 'ui2.shellPages.mediaImport.invalid'],
  [
    file('plan.pdf', 'application/octet-stream'),
    'pdf',
    undefined,
    'ui2.shellPages.mediaImport.invalid',
  ],
  [file('setup.exe'), 'file', 'errors.fileTypeUnsupported', 'ui2.shellPages.mediaImport.invalid'],
])('decides whether $name can be attached or imported', (picked, kind, refusal, importRefusal) => {
  expect(assetFileRules.kind(picked)).toBe(kind);
  expect(assetFileRules.check(picked)).toBe(refusal);
  expect(assetFileRules.check(picked, { mediaImport: true })).toBe(importRefusal);
});

test('accepts an imported file without an extension as a recording', () => {
  // The table above refuses the same name as an import, so the acceptance here comes from
  // `asRecording`.
  const recording = assetFileRules.asRecording(file('REC001'));
  expect(assetFileRules.check(recording, { mediaImport: true })).toBeUndefined();
  expect(assetFileRules.kind(recording)).toBe('audio');
});
