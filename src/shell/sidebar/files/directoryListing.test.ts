/*
 * Checks paging, replaced requests, errors and refreshing of a directory listing without a
 * service. `listingOnRequest` records each page request together with the functions that settle
 * it, so a test decides when and in which order the responses arrive. Entries are single letters,
 * which keeps the expected lists short.
 */
import { expect, test } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import { createDirectoryListing, ListingFailure, type ListingPage } from './directoryListing.ts';

interface Entry {
  path: string;
}

interface Request {
  token?: string;
  answer: (page: ListingPage<Entry>) => void;
  fail: (reason: Error) => void;
}

/** Creates a listing whose responses are sent by the test. */
function listingOnRequest() {
  const requests: Request[] = [];
  const listing = createDirectoryListing<Entry>(
    (_, token) =>
      new Promise((answer, fail) => {
        // This runs synchronously within `load`, so a test can answer a request right after the
        // call.
        requests.push({ token, answer, fail });
      }),
    'projects.files.loadFailed',
  );
  const names = () => listing.read('').entries.map(({ path }) => path);
  return { listing, requests, names };
}

/**
 * For example, `page('ab', 'more')` has the entries `a` and `b` and announces another page.
 * Without a token, it is the last page.
 */
const page = (names: string, next = '') => ({
  entries: [...names].map((path) => ({ path })),
  next,
});

test('loads one page after another, and lists an entry of two pages only once', async () => {
  const { listing, requests, names } = listingOnRequest();
  const first = listing.load('');
  // Returns at once because a request is already running. If it waited for that request, the test
  // would hang here.
  await listing.load('');
  expect(requests).toHaveLength(1);
  requests[0]!.answer(page('ab', 'more'));
  await first;
  await listing.load('');
  const second = listing.load('', 'next');
  expect(requests.map(({ token }) => token)).toEqual([undefined, 'more']);
  requests[1]!.answer(page('bc'));
  await second;
  expect(names()).toEqual(['a', 'b', 'c']);
  // The second page came without a token, so there is nothing more to request.
  await listing.load('', 'next');
  expect(requests).toHaveLength(2);
});

test('ignores the response to an abandoned request', async () => {
  const { listing, requests, names } = listingOnRequest();
  const old = listing.load('');
  // Clearing forgets the running request, so its response no longer counts as the latest, even if
  // it arrives after the new one.
  listing.clear();
  const fresh = listing.load('', 'firstAgain');
  requests[1]!.answer(page('n'));
  await fresh;
  requests[0]!.answer(page('o'));
  await old;
  expect(names()).toEqual(['n']);

  const late = listing.load('', 'firstAgain');
  // The request is still the latest one, but it belongs to the previous session, so its response
  // is dropped as well.
  resetSession();
  requests[2]!.answer(page('x'));
  await late;
  expect(names()).toEqual(['n']);
});

test('after an error, keeps the entries, returns the reason, and can load again', async () => {
  const { listing, requests, names } = listingOnRequest();
  const first = listing.load('');
  requests[0]!.answer(page('a'));
  await first;
  const again = listing.load('', 'firstAgain');
  requests[1]!.fail(new ListingFailure('projects.files.failures.too_large'));
  await again;
  const failed = { error: 'projects.files.failures.too_large', loading: false };
  expect(listing.read('')).toMatchObject(failed);
  expect(names()).toEqual(['a']);

  // A directory with an error doesn't count as loaded, so a plain `load` sends a request. An error
  // other than `ListingFailure` gives the general text.
  const retried = listing.load('');
  requests[2]!.fail(new Error('The line is down'));
  await retried;
  expect(listing.read('').error).toBe('projects.files.loadFailed');
});

test('refreshes all pages that were loaded, unless the user loads more in the meantime', async () => {
  const { listing, requests, names } = listingOnRequest();
  const answer = async (names: string, next?: string) => {
    requests.at(-1)!.answer(page(names, next));
    // Lets the pending promise callbacks run, so that the page is stored, or the next page
    // requested, before the test continues.
    await new Promise((resolve) => setTimeout(resolve));
  };
  void listing.load('');
  await answer('ab', 'more');
  void listing.load('', 'next');
  await answer('cd', 'more');

  // Four entries are listed, so the refresh reads two pages of two. It then stops, although the
  // token announces more, which makes four requests in total.
  void listing.refresh();
  await answer('bn', 'more');
  await answer('cd', 'more');
  expect(names()).toEqual(['b', 'n', 'c', 'd']);
  expect(requests).toHaveLength(4);

  // The last request is the one for the next page and is answered first. It changes the state that
  // the refresh started from, so the later response `x` is ignored.
  const look = listing.refresh();
  void listing.load('', 'next');
  await answer('e');
  requests.at(-2)!.answer(page('x'));
  await look;
  expect(names()).toEqual(['b', 'n', 'c', 'd', 'e']);
});
