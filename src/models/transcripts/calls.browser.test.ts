/*
 * Checks that a transcript is joined from its pages only if they belong together. The tests script
 * the service's replies in the order in which the pages are requested, then load the transcript
 * through the public API. Loading starts again when the etag changes, and gives up after three
 * attempts.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { transcriptsApi } from './api.ts';

/** A page of a transcript: its etag, the ids of its segments, and the token of the next page. */
type Page = [etag: string, ids: string, next?: string];

const path = '/moments/7/transcript';

/**
 * Each letter of `ids` becomes a segment. An empty `next` still sets `hasMore`, which makes a page
 * whose token is missing; an undefined one marks the last page.
 */
const pageBody = ([etag, ids, next]: Page) => ({
  transcript: { revision: '2', etag, segments: [...ids].map((segmentId) => ({ segmentId })) },
  pageInfo: { nextPageToken: next, hasMore: next !== undefined },
});

async function answer(pages: Page[]): Promise<void> {
  // All pages share one path, so their order here decides which request gets which page.
  for (const page of pages)
    await service.script(`GET ${path}`, { status: 200, body: pageBody(page) });
}

/**
 * One failed attempt: the second page has etag 2 instead of 1, so the loaded pages are discarded.
 * Three of these use up all attempts.
 */
const changing: Page[] = [
  ['1', 'ab', 'p2'],
  ['2', 'c'],
];

// Replies or requests left over from another test would upset the order of pages and the request
// count.
beforeEach(() => service.reset());

test.each<[string, Page[], string | Error]>([
  [
    'pages of one revision',
    [
      ['1', 'ab', 'p2'],
      ['1', 'c', 'p3'],
      ['1', 'd'],
    ],
    'abcd',
  ],
  ['a transcript that changes once', [...changing, ['2', 'ab', 'p2'], ['2', 'c']], 'abc'],
  [
    'a transcript that changes during each attempt',
    [...changing, ...changing, ...changing],
    new Error('Transcript changed while loading; please retry'),
  ],
  [
    'a repeated page token',
    [
      ['1', 'a', 'p2'],
      ['1', 'b', 'p2'],
    ],
    new Error('Invalid API response: transcript page cursor repeated'),
  ],
  [
    'a segment that is on two pages',
    [
      ['1', 'ab', 'p2'],
      ['1', 'b'],
    ],
    new Error('Invalid API response: duplicate transcript segment across pages'),
  ],
  [
    'a missing page token',
    [['1', 'ab', '']],
    new Error('Invalid API response: transcript page_info.next_page_token is required'),
  ],
])('handles %s', async (_, pages, expected) => {
  await answer(pages);
  const read = transcriptsApi.getMomentTranscript(7);
  if (expected instanceof Error) await expect(read).rejects.toThrow(expected.message);
  else expect((await read)?.segments.map(({ segment_id }) => segment_id).join('')).toBe(expected);
  // Shows that loading stops in time. A change during the first attempt takes four requests, two
  // for each attempt, while a repeated token fails after two, before the page is requested again.
  expect(await service.requests()).toHaveLength(pages.length);
});

test("returns null for a moment without a transcript, but fails if the transcript can't be loaded", async () => {
  // The code in the body, not the status alone, marks a moment without a transcript.
  const notFound = { status: 404, body: { code: 'MOMENT_TRANSCRIPT_NOT_FOUND' } };
  await service.script(`GET ${path}`, notFound);
  expect(await transcriptsApi.getMomentTranscript(7)).toBeNull();

  // Here the transcript disappears after its first page. That counts as a change, not as a missing
  // transcript, so loading starts again and finds the single segment "z".
  await answer([['1', 'a', 'p2']]);
  await service.script(`GET ${path}`, notFound);
  await answer([['1', 'z']]);
  expect((await transcriptsApi.getMomentTranscript(7))?.segments).toHaveLength(1);

  // Any other failure must reach the caller instead of looking like a missing transcript.
  await service.script(`GET ${path}`, { status: 500 });
  await expect(transcriptsApi.getMomentTranscript(7)).rejects.toMatchObject({
    response: { status: 500 },
  });
});
