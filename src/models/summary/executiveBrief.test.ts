/*
 * Checks which pictures of a run are accepted, ignored or refused. The helper `read` builds a
 * response around a valid picture, and each case changes just the part that it is about. An
 * outdated picture gives undefined, while a wrong one throws.
 */
import { expect, test } from 'vitest';
import { GetRunBundleResponseSchema } from '#schema/agent/summary/v1/run_bundle_pb.ts';
import { fromJson } from '#schema/runtime.ts';
import { executiveBriefFromRunBundle } from './executiveBrief.ts';

/**
 * Has the same format as the mapped time, so the two can be compared as texts.
 */
const inAnHour = new Date(Date.now() + 3_600_000).toISOString();
const address = (downloadUrl: string) => ({
  image: { contentType: 'IMAGE/PNG; q=1', downloadUrl, expiresAt: inAnHour },
});

/**
 * The default sides of 8192 and 1 are the largest and the smallest allowed; the failing cases go
 * one step beyond them, to 8193 and 0.
 */
function read(brief: object, { runId = 'r', documentRevision = '5', madeBy = 'r' } = {}) {
  const executiveBrief = {
    image: { contentType: 'IMAGE/PNG; q=1', inlineContent: 'aGk=' },
    width: 8192,
    height: 1,
    sourceDocumentRevision: '5',
    ...brief,
  };
  const run = { runId, documentRevision };
  // The picture comes second, so the reader has to look past artifacts of other kinds.
  const artifacts = [{ transcript: {} }, { runId: madeBy, executiveBrief }];
  return executiveBriefFromRunBundle(fromJson(GetRunBundleResponseSchema, { run, artifacts }), 'r');
}

test('reads a picture from the response or from a URL', () => {
  // The type was sent as 'IMAGE/PNG; q=1', so this also checks that capitals and parameters are
  // removed.
  expect(read({})).toMatchObject({ content_type: 'image/png', source_document_revision: '5' });
  expect(read(address('https://example.com/a b'))?.image).toEqual({
    download_url: 'https://example.com/a%20b',
    expires_at: inAnHour,
  });
});

test('ignores a picture that shows an earlier version of the summary', () => {
  expect(read({}, { documentRevision: '6' })).toBeUndefined();
});

test.each<[string, object, Parameters<typeof read>[1]?]>([
  ['Invalid executive brief run', {}, { runId: 'other' }],
  ['Invalid executive brief artifact run', {}, { madeBy: 'other' }],
  ['Invalid executive brief image', { width: 8193 }],
  ['Invalid executive brief image', { height: 0 }],
  ['Invalid executive brief image', { image: { contentType: 'image/gif' } }],
  ['Invalid or expired executive brief URL', address('http://example.com')],
  ['Invalid or expired executive brief URL', address('https://ann@example.com')],
  [
    'Missing executive brief image location',
    { image: { contentType: 'image/png', inlineContent: '' } },
  ],
])('fails with "%s" for %j %j', (problem, brief, place) => {
  expect(() => read(brief, place)).toThrow(problem);
});
