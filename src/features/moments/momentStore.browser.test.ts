/*
 * Runs the moment store against the test service, whose answers are scripted, delayed or held to
 * force a certain order of overlapping requests. The tests then look at the rows of the timeline,
 * the open moment with its summaries, or the requests that were sent. Changes made directly
 * through the API modules stand for another window, since the store doesn't hear of them. Moments
 * stay on the service from one test to the next, so the order of the tests matters.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { summaryDocumentsApi } from '#features/summary/documents/api.ts';
import { holdDocument, withDocumentLock } from '#ui/saving/documentTurns.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { resetSession } from '#transport/session/generation.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';
import { isNotFoundError, isStaleEditError } from '#transport/failures/errors.ts';
import { momentsApi } from '#models/moments/api.ts';
import { updateMoment } from '#models/moments/momentChanges.ts';
import { recordings } from '#features/upload/copies/copyStore.ts';
import { keepFile } from '#features/upload/copies/keepFile.ts';
import { beginPeriod } from '#features/upload/copies/period.ts';
import { useMomentStore } from './momentStore.ts';
import { transcriptsApi } from '#models/transcripts/api.ts';

/**
 * Reads the state anew on each call. A test that keeps a result in a variable does so to compare
 * it with a later state.
 */
const store = () => useMomentStore.getState();
const titles = () => store().moments.map(({ title }) => title);
/**
 * Searches only the loaded rows, so `loadMoments` has to run first.
 */
const idOf = (title: string) => store().moments.find((moment) => moment.title === title)!.id;
/**
 * Compares only the beginning of the call, so `GET /moments` also counts requests for single
 * moments and their transcripts.
 */
const sentTo = async (call: string) =>
  (await service.requests()).filter((request) => request.call.startsWith(call)).length;

beforeEach(async () => {
  await service.reset();
  // The store is created once for the whole module and outlives a test, so the session is reset
  // along with the service.
  resetSession();
  storeTokens(await service.signIn());
});

test('ignores late responses for a deleted moment, and does not load it again', async () => {
  await store().loadMoments();
  const id = idOf('Why reservations get abandoned');
  await service.script('GET /moments', { delayMs: 600 });
  const late = store().loadMoments();
  const opening = store().loadMoment(id);
  await store().deleteMoment(id);
  // The deletion itself ends the loading, before either of the two pending responses has been
  // awaited.
  expect(store()).toMatchObject({ opening: { loading: false }, currentDetail: undefined });
  await Promise.all([late, opening]);
  expect(store().moments.some((moment) => moment.id === id)).toBe(false);
  expect(store()).toMatchObject({ currentDetail: undefined, opening: { loading: false } });
  // Opening the deleted moment again ends with a not-found error in `opening`, not with a rejected
  // promise.
  await store().loadMoment(id);
  const { opening: refused } = store();
  expect(refused).toMatchObject({ momentId: id, loading: false });
  expect(isNotFoundError(refused.error)).toBe(true);
});

test('removes a moment from the timeline if it turns out to be deleted', async () => {
  const { id } = await store().createMoment({ title: 'Gone soon' });
  // Bypasses the store, so its timeline still has the row until `loadMoment` finds the moment
  // missing.
  await momentsApi.deleteMoment(id);
  await store().loadMoment(id);
  expect(titles()).not.toContain('Gone soon');
});

test('keeps a new moment that is missing in a timeline response', async () => {
  // The request starts before the moment exists, and its empty answer comes 500 ms later. Simply
  // replacing the rows with it would drop the new moment.
  await service.script('GET /moments', { body: { moments: [], page_info: {} }, delayMs: 500 });
  const reading = store().loadMoments();
  await store().createMoment({ title: 'Just now' });
  await reading;
  expect(titles()).toEqual(['Just now']);
});

test('keeps the same array if a reloaded timeline has not changed', async () => {
  await store().loadMoments();
  const { moments } = store();
  await store().loadMoments();
  // Compares the identity, not the content: components that select `moments` don't rerender if the
  // array stays the same.
  expect(store().moments).toBe(moments);
});

test('keeps all other data when a speaker review arrives after a deletion', async () => {
  await store().loadMoments();
  const { id } = await store().createMoment({ title: 'Deleted' });
  await store().deleteMoment(id);
  const before = store();
  store().setSpeakerReview({ moment_id: idOf('Car park'), review_id: 'who', items: [] });
  // Compares each part of the state by identity, so a part that is rebuilt with equal content
  // would also be listed as changed.
  const changed = Object.entries(store()).filter(
    ([name, part]) => part !== before[name as keyof typeof before],
  );
  expect(changed.map(([name]) => name)).toEqual(['speakerReviews']);
});

test.each([
  ['has a summary', { summary: 'Low tide at noon.' }, 'PROCESSING'],
  ['was done', {}, 'DONE'],
])('shows a moment that %s as done in lists, but not on its page', async (_, parts, first) => {
  const moment = { id: '77', title: 'Harbour', ...parts };
  const processing = { ...moment, status: 'MOMENT_STATUS_PROCESSING' };
  const listed = { ...moment, status: `MOMENT_STATUS_${first}` };
  await service.script('GET /moments', { body: { moments: [listed] } });
  // The two answers are used in turn. In the first case both say processing, and the summary alone
  // makes the row done. In the second there is no summary, and the row stays done because the
  // first answer said so.
  await service.script('GET /moments', { body: { moments: [processing] } });
  await store().loadMoments();
  await store().loadMoments();
  expect(store().moments[0]!.status).toBe('done');
  // The new summary may be on its way, so the page shows the progress.
  await service.script('GET /moments/77', { body: { detail: { moment: processing } } }, 9);
  void store().loadMoment(77);
  await expect.poll(() => store().currentDetail?.moment.status).toBe('processing');
});

test('keeps an edited transcript when an older response arrives', async () => {
  await store().loadMoments();
  const id = idOf('Evening class: how tides work');
  await store().loadMoment(id);
  const { revision, segments } = store().currentDetail!.editable_transcript!;
  // Taken before the edit, this plays the part of a response that was sent earlier but arrives
  // later.
  const old = store().currentDetail!;
  await store().updateMomentTranscript(
    id,
    [{ kind: 'upsert', segment_id: segments[0]!.segment_id, text: 'Good morning.' }],
    revision,
  );
  store().acceptObservedMoment(old);
  const { currentDetail, moments } = store();
  expect(currentDetail!.editable_transcript!.segments[0]!.text).toBe('Good morning.');
  // The edit raises the revision by one. Both the open moment and its row must keep that number,
  // or the next edit would start from an outdated one.
  const edited = { transcript_revision: revision + 1, transcript_user_edited: true };
  expect(currentDetail!.moment).toMatchObject(edited);
  expect(moments.find((moment) => moment.id === id)).toMatchObject(edited);
});

test('keeps a new title when an older response arrives', async () => {
  await store().loadMoments();
  const title = 'Evening class: how tides work';
  const id = idOf(title);
  await store().loadMoment(id);
  const old = store().currentDetail!;
  // Calls the shared function, not the action of the store, which learns of the new title through
  // `onMomentUpdate`.
  await updateMoment(id, { title: 'Ebb and flow' });
  store().acceptObservedMoment(old);
  expect(store().currentDetail).toMatchObject({ moment: { title: 'Ebb and flow' } });
  expect(titles()).toContain('Ebb and flow');
  // Restores the title, because later tests find the moment by it.
  await updateMoment(id, { title });
});

test('does not overwrite the changes of another window', async () => {
  await store().loadMoments();
  const id = idOf('Evening class: how tides work');
  await store().loadMoment(id);
  const { revision, segments } = store().currentDetail!.editable_transcript!;
  const [{ segment_id }] = segments as [(typeof segments)[0]];
  const edits = (text: string) => [{ kind: 'upsert' as const, segment_id, text }];
  // Raises the revision on the service, while the store still has the old one.
  await transcriptsApi.updateMomentTranscript(id, edits('Written there.'), revision);
  // `catch` turns the rejection into the answer of `isStaleEditError`, so a failure of another
  // kind would give false.
  const refused = await store()
    .updateMomentTranscript(id, edits('Written here.'), revision)
    .catch(isStaleEditError);
  expect(refused).toBe(true);
  // The refused edit leaves the shown segments as they were. Only the refresh below brings in the
  // text of the other window.
  expect(store().currentDetail!.editable_transcript!.segments).toEqual(segments);
  await store().refreshMoment(id);
  expect(store().currentDetail!.editable_transcript!.segments[0]!.text).toBe('Written there.');
});

test('shows the moment that was opened last, even before its transcript has loaded', async () => {
  await store().loadMoments();
  const [first, last] = [
    idOf('Agnes, who lends forty tools'),
    idOf('Moving the workshop to Mill Lane'),
  ];
  // The first moment is held so that its answer comes after the second has been opened. The held
  // transcript keeps the second one partly loaded.
  await service.hold(`GET /moments/${first}`);
  await service.hold(`GET /moments/${last}/transcript`);
  const opened = [store().loadMoment(first), store().loadMoment(last)];
  await expect.poll(() => store().currentDetail?.summary_document).toBeTruthy();
  // Null would mean that the moment has no transcript.
  expect(store().currentDetail!.editable_transcript).toBeUndefined();
  await service.release();
  await Promise.all(opened);
  const { moment, editable_transcript } = store().currentDetail!;
  // Both held answers have arrived by now, and the one for the first moment must not take over the
  // page.
  expect(moment.id).toBe(last);
  expect(editable_transcript!.segments.length).toBeGreaterThan(1);
});

test('requests the executive brief while the moment is loading, and again when it is shown later', async () => {
  await store().loadMoments();
  const { id, summary_run_id: runId } = store().moments.find(
    ({ status, summary_run_id }) => status === 'done' && summary_run_id,
  )!;
  await service.hold(`GET /moments/${id}`);
  const opening = store().loadMoment(id);
  const asked = () => sentTo(`GET /summary/runs/${runId}/bundle`);
  // The row in the timeline already names the run, so the brief is requested while the moment
  // itself is still held.
  await expect.poll(asked).toBe(1);
  await service.release();
  await opening;
  // This call uses the answer that was requested early, so the count stays at 1. The next call
  // finds it used up and sends a second request.
  await store().loadBrief(runId!);
  expect(await asked()).toBe(1);
  await store().loadBrief(runId!);
  expect(await asked()).toBe(2);
});

test('keeps a title that is changed while the transcript is loading', async () => {
  await store().loadMoments();
  const title = 'Evening class: how tides work';
  const id = idOf(title);
  await service.hold(`GET /moments/${id}/transcript`);
  const opening = store().loadMoment(id);
  await expect.poll(() => store().currentDetail).toBeTruthy();
  // The transcript arrives after this change, so it has to be added to the current detail. Adding
  // it to the detail from before would bring the old title back.
  await store().updateMoment(id, { title: 'Ebb and flow' });
  await service.release();
  await opening;
  expect(store().currentDetail).toMatchObject({ moment: { title: 'Ebb and flow' } });
  expect(store().currentDetail!.editable_transcript!.segments.length).toBeGreaterThan(1);
  expect(titles()).toContain('Ebb and flow');
  await store().updateMoment(id, { title });
});

test('stops loading a long transcript when the user leaves it', async () => {
  await store().loadMoments();
  const id = idOf('Evening class: how tides work');
  const call = `GET /moments/${id}/transcript`;
  const transcript = { revision: '2', segments: [{ segmentId: 's1', text: 'Good evening' }] };
  // Announces a second page, so there is something left to load when the user leaves.
  const pageInfo = { nextPageToken: 'p2', hasMore: true };
  await service.script(call, { status: 200, body: { transcript, pageInfo } });
  const opening = store().loadMoment(id);
  await expect.poll(() => store().currentDetail?.transcript_beginning).toBeTruthy();
  store().cancelMomentLoad();
  // A cancelled load resolves rather than rejects, so callers need no special handling for it.
  await opening;
  expect(await sentTo(call)).toBe(1);
});

const birds = '周六去湿地观鸟';
/**
 * The main document comes first, then the translations. `taskSections` keeps this order, so its
 * index 1 is the English version in these tests.
 */
const summaries = () => {
  const { summary_document, summary_documents } = store().currentDetail!;
  return [summary_document!, ...summary_documents];
};
const taskSections = () =>
  summaries().map(
    ({ sections }) => sections.find(({ kind }) => kind === 'todo') as SummarySection<'todo'>,
  );

test('loads the summary in its other languages, also when the moment is opened again', async () => {
  await store().loadMoments();
  const id = idOf(birds);
  // Opening the moment again leaves only the main document, so the second visit has to load the
  // translations anew.
  for (const _visit of [1, 2]) {
    await store().loadMoment(id);
    // Makes the first attempt fail. `loadSummaryTranslations` still resolves, and the failure must
    // not keep the next call from trying again.
    await service.script('GET /summary/runs/*', { status: 500 });
    await store().loadSummaryTranslations(id);
    expect(summaries()).toHaveLength(1);
    await store().loadSummaryTranslations(id);
    expect(summaries().map(({ language }) => language)).toEqual(['', 'en']);
  }
  // Unlike opening, a refresh keeps the translations that are already loaded.
  await store().refreshMoment(id);
  expect(summaries()).toHaveLength(2);
});

test('completes several tasks at once, in every language of the summary', async () => {
  await store().loadMoments();
  await store().loadMoment(idOf(birds));
  await store().loadSummaryTranslations(idOf(birds));
  const [{ document_id: document, revision }] = summaries() as [ReturnType<typeof summaries>[0]];
  const [{ id: section, tasks }] = taskSections() as [SummarySection<'todo'>];

  const order: string[] = [];
  // Acts as an editor with unsaved text: its callback saves under the document lock and then lifts
  // the hold. The tasks may change only after that.
  const release = holdDocument(document, async () => {
    await withDocumentLock(document, async () => void order.push('typed text saved'));
    release();
    return true;
  });
  // Every tick passes the revision from before the first change, so the store must cope with a
  // number that an earlier tick has outdated.
  const tick = (task: string) =>
    store().updateSummaryTask(document, section, task, 'completed', revision);
  await Promise.all(tasks.map(({ id }) => tick(id)));
  // A single entry shows that the text was saved once for all the ticks, not once for each.
  expect(order).toEqual(['typed text saved']);

  for (const shown of taskSections()) {
    expect(shown.tasks.map(({ status }) => status)).toEqual(tasks.map(() => 'completed'));
    // The template holds the status of the tasks as well, in the words of the service, so it has
    // to change along with `tasks`.
    expect(JSON.stringify(shown.template_json)).not.toContain('TASK_STATUS_PENDING');
  }
  // Only the status is carried over to the translation, which keeps its own title.
  expect(taskSections()[1]!.tasks[0]!.title).toBe('Book tickets for the north gate');
  const shown = summaries().map((each) => each.revision);
  await store().refreshMoment(idOf(birds));
  // The revisions in the store already match those of the service, so a refresh changes none of
  // them.
  expect(summaries().map((each) => each.revision)).toEqual(shown);
});

test('changes a task right after another window has changed another one', async () => {
  await store().loadMoments();
  await store().loadMoment(idOf(birds));
  const [{ document_id: document, revision }] = summaries() as [ReturnType<typeof summaries>[0]];
  const [{ id: section, tasks }] = taskSections() as [SummarySection<'todo'>];
  const [there, here] = tasks.map(({ id }) => id) as [string, string];
  await summaryDocumentsApi.updateSummaryTask(
    document,
    section,
    there,
    { status: 'cancelled' },
    revision,
  );
  // The revision is outdated by the change above, yet the task is changed. The result also
  // includes the task that was cancelled there.
  await store().updateSummaryTask(document, section, here, 'cancelled', revision);
  const statuses = taskSections()[0]!.tasks.map(({ status }) => status);
  expect(statuses.slice(0, 2)).toEqual(['cancelled', 'cancelled']);
});

test('shows the title of the summary for a moment without a title of its own', async () => {
  const sources = [{ type: 'text' as const, text: 'Swallows are back.' }];
  const { id } = await momentsApi.createMoment({ title: '', sources });
  await store().processMoment(id);
  // `isPlaceholderTitle` takes this for no title: without the time `09:30`, the known prefix
  // `Recording · ` remains.
  await momentsApi.updateMoment(id, { title: 'Recording · 09:30' });
  resetSession();

  // The first request for the summary's title fails. No title may be stored then, and the next
  // `loadMoments` has to ask again.
  await service.script(`GET /moments/${id}`, { status: 404 });
  await store().loadMoments();
  await expect.poll(() => sentTo(`GET /moments/${id}`)).toBeGreaterThan(0);
  expect(store().timelineAiTitles[id]).toBeUndefined();
  await store().loadMoments();
  await expect.poll(() => store().timelineAiTitles[id]).toBe('Swallows are back');
});

// The following tests create so many moments that others no longer fit on the first page. So keep them at the end.
test('leaves no gap if the timeline is reloaded while its next page is loading', async () => {
  const names = Array.from({ length: 60 }, (_, index) => `Note ${index}`);
  await Promise.all(names.map((title) => momentsApi.createMoment({ title })));
  await Promise.all([store().loadMoments(), store().loadMoments()]);
  // Two loads at the same time share one request.
  expect(await sentTo('GET /moments')).toBe(1);
  expect(store()).toMatchObject({ hasMoreMoments: true, listing: { loading: false } });
  // This moment is older than the 60 notes and lies below the first page. If the next page
  // continued from it, the notes in between would be missing.
  const [old] = (await momentsApi.listMoments({ query: 'tides' })).moments;
  store().acceptObservedMoment(await momentsApi.getMoment(old!.id));

  // Clears the recorded requests, so that the count below starts from zero. The notes remain.
  await service.reset();
  await service.hold('GET /moments');
  const late = store().loadMoreMoments();
  await expect.poll(() => sentTo('GET /moments')).toBe(1);
  const added = await momentsApi.createMoment({ title: 'Newest' });
  await store().loadMoments();
  await service.release();
  await late;
  // The held page was requested before the reload, so its rows are dropped; with them there would
  // be more than 51.
  expect(store().moments).toHaveLength(51);
  await store().loadMoreMoments();
  // With the shown titles on both sides, this checks that every name is among them, while other
  // titles are allowed.
  expect(new Set(titles())).toEqual(new Set([...names, ...titles()]));
  await store().deleteMoment(added.id);
  expect(titles()).not.toContain('Newest');
});

test('keeps all loaded rows on a reload, and skips none after a deletion elsewhere', async () => {
  const names = Array.from({ length: 110 }, (_, index) => `Row ${index}`);
  const made = await Promise.all(names.map((title) => momentsApi.createMoment({ title })));
  await store().loadMoments();
  await store().loadMoreMoments();
  const shown = titles();
  expect(shown.length).toBeGreaterThan(50);
  await store().loadMoments();
  expect(titles()).toEqual(shown);

  const [gone] = made.filter(({ title }) => shown.includes(title));
  // The deletion moves all later moments up by one. A next page that starts at the number of
  // loaded rows would therefore skip one.
  await momentsApi.deleteMoment(gone!.id);
  await store().loadMoreMoments();
  // The names include the deleted one, because loading more rows doesn't remove a row that is
  // already shown.
  expect(titles()).toEqual(expect.arrayContaining(names));
});

test('loads the next rows after all loaded ones have been deleted', async () => {
  await store().loadMoments();
  await Promise.all(store().moments.map(({ id }) => store().deleteMoment(id)));
  expect(titles()).toEqual([]);
  // No row is left from which to tell where the next page starts, so the store must know that in
  // another way.
  await store().loadMoreMoments();
  expect(titles()).toHaveLength(50);
});

test('deletes the copy of a recording on this device together with its moment', async () => {
  const me = accessTokenUserId()!;
  beginPeriod(me);
  const { id: momentId } = await store().createMoment({ title: 'Talk', type: 'conversation' });
  const { localId } = await keepFile({
    ownerId: me,
    file: new File(['every second counts'], 'talk.webm', { type: 'audio/webm' }),
    durationSec: 2,
    fallbackMoment: { title: 'Talk', occurredAt: '2026-03-05T10:00:00Z' },
    momentId,
  });
  expect(await recordings.get(localId)).toBeDefined();
  await store().deleteMoment(momentId);
  // Polls, because the copy may still be there for a moment when `deleteMoment` resolves.
  await expect.poll(() => recordings.get(localId)).toBeUndefined();
});
