/*
 * Tests the review of a moment inside the whole pane, against a test service. The sign-in and the
 * moment with its cited lines are prepared once; before each test the service is reset and the
 * pane is drawn in a memory router, and afterwards both the pane and its items are removed. The
 * tests open items through openInReview, change data through the API or the moment store, and
 * check what the pane then shows.
 */
import { service } from '#base/testing/service.ts';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { comeBackLater } from '#base/testing/comeBackLater.ts';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import { page } from 'vitest/browser';
import { useMomentStore } from '#features/moments/momentStore.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { momentsApi } from '#models/moments/api.ts';
import { speakerMapApi } from '#models/speakers/map/api.ts';
import { transcriptsApi } from '#models/transcripts/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { ReviewPane } from './ReviewPane.tsx';

let momentId: number;
let cited: EditableTranscriptSegment[];
const { openInReview, setActive } = useShellLayoutStore.getState();

beforeAll(async () => {
  storeTokens(await service.signIn());
  const { moments } = await momentsApi.listMoments({ query: 'how tides work' });
  momentId = moments[0]!.id;
  const transcript = await transcriptsApi.getMomentTranscript(momentId);
  // Takes the fourth and the third line from the end: of 10 lines, those at index 6 and 7. In a
  // long transcript they lie out of view until the review scrolls to them.
  cited = transcript!.segments.slice(-4, -2);
});

beforeEach(async () => {
  // Tests change speakers, lines and moments on the service, so each one starts from a reset.
  await service.reset();
  // The viewport has a fixed size because the tests check what is visible in it.
  await page.viewport(1200, 600);
  setActive(true);
  const router = createMemoryRouter([{ path: '*', element: <ReviewPane room={1280} /> }]);
  renderElement(
    <div style={{ display: 'flex', height: 500 }}>
      <RouterProvider router={router} />
    </div>,
  );
});
afterEach(() => {
  undraw();
  // The layout store outlives the drawn pane, so items opened by one test would otherwise appear
  // in the next.
  useShellLayoutStore.setState({ reviewItems: [], reviewActiveId: undefined, reviewOpen: false });
});

/** Opens the sources of an answer from the assistant. */
function openSources(): void {
  // The first id matches no line, as if that line had been deleted since. The tests thus also
  // cover a citation that can be found only in part.
  const segment_ids = ['gone', ...cited.map(({ segment_id }) => segment_id)];
  openInReview({
    kind: 'sources',
    key: 'answer',
    title: 'Sources',
    references: [
      {
        source: 'vorlane_moment',
        external_id: String(momentId),
        content: 'As the assistant remembers it',
        source_anchor: { kind: 'moment_transcript', transcript_revision: 1, segment_ids },
      },
    ],
  });
}

test('a source opens its moment at the cited lines', async () => {
  openSources();
  // The source shows the cited lines from the transcript, joined by a space, and not the
  // remembered content passed in above.
  const words = cited.map(({ text }) => text).join(' ');
  await expect.element(page.getByText(words)).toBeVisible();
  await page.getByRole('button', { name: 'Source 1: Recording' }).click();
  await expect.element(page.getByRole('tab', { selected: true })).toHaveFocus();

  const lines = page.getByRole('listitem').filter({ hasText: 'Cited' });
  await expect.element(lines.first()).toBeInViewport();
  // Three ids were cited, but only the two that exist are marked.
  expect(lines.elements()).toHaveLength(2);
  const player = document.querySelector('audio')!;
  // The transcript counts in milliseconds and the player in seconds: a line at 12500 ms is
  // expected at 12.5. With one digit of precision, the difference must stay below 0.05 seconds.
  const isAtTheWords = () =>
    expect.poll(() => player.currentTime).toBeCloseTo(cited[0]!.start_ms / 1000, 1);
  await isAtTheWords();
  const recording = page.getByRole('link', { name: 'Open full recording' });
  await expect
    .element(recording)
    .toHaveAttribute(
      'href',
      `/moments/${momentId}?tab=transcript&segment_id=${cited[0]!.segment_id}`,
    );

  // Moves the player and the list away from the cited line, so that the checks below prove that
  // opening the moment again brings both back.
  player.currentTime = 0;
  document.querySelector('[data-windowed-list]')!.scrollIntoView();
  await expect.element(lines.first()).not.toBeInViewport();
  const { reviewItems } = useShellLayoutStore.getState();
  // The cited lines are the same as before, so the index of the first one doesn't change. The list
  // scrolls again only because the item gets a new seq.
  openInReview(reviewItems.find(({ kind }) => kind === 'moment')!);
  await expect.element(lines.first()).toBeInViewport();
  await isAtTheWords();

  // The page of the recording replaces the pane, which keeps its tabs.
  await recording.click();
  const { reviewOpen, reviewItems: kept } = useShellLayoutStore.getState();
  expect([reviewOpen, kept.length]).toEqual([false, reviewItems.length]);
});

test('shows an error if loading fails, instead of an empty transcript, and loads again', async () => {
  // The moment and its transcript fail separately, so the test meets two errors in turn: first for
  // the whole recording and, after a retry, for the transcript alone.
  await service.script(`GET /moments/${momentId}`, { status: 500 });
  await service.script(`GET /moments/${momentId}/transcript`, { status: 500 });
  openInReview({ kind: 'moment', momentId, title: 'Tides' });
  await page.getByRole('button', { name: 'Couldn’t load the recording' }).click();
  const retryTranscript = page.getByRole('button', { name: 'Couldn’t load' });
  await expect.element(retryTranscript).toBeVisible();
  await expect.element(page.getByText('No transcript')).not.toBeInTheDocument();
  await retryTranscript.click();
  await expect.element(page.getByRole('listitem').first()).toBeVisible();
});

test('shows the new title after the user has renamed the moment', async () => {
  const { id } = await momentsApi.createMoment({ title: 'First name' });
  const { loadMoments, updateMoment } = useMomentStore.getState();
  // The moment was created through the API, past the store, so the store has to load it before it
  // is renamed there.
  await loadMoments();
  openInReview({ kind: 'moment', momentId: id, title: 'First name' });
  await expect.element(page.getByRole('heading', { name: 'First name' })).toBeVisible();
  await updateMoment(id, { title: 'Second name' });
  await expect.element(page.getByRole('heading', { name: 'Second name' })).toBeVisible();
  await expect.element(page.getByRole('tab', { name: 'Second name' })).toBeVisible();
});

test('shows the new name of a speaker after another user has changed it', async () => {
  openInReview({ kind: 'moment', momentId, title: 'Tides' });
  await expect.element(page.getByRole('listitem').first()).toBeVisible();
  // The speaker map is looked up by the id of the summary run, not by that of the moment.
  const { summary_run_id: runId = '' } = (await momentsApi.getMoment(momentId)).moment;
  const map = await speakerMapApi.getSpeakerMap(runId);
  const speakers = map.speakers.map((speaker) => ({ ...speaker, display_name: 'Anouk' }));
  // This goes through the API and no store, like a change made elsewhere, so the new name is
  // expected only after comeBackLater.
  await speakerMapApi.updateSpeakerMap(runId, speakers, [], undefined, map);
  comeBackLater();
  await expect.element(page.getByText('Anouk').first()).toBeVisible();
});

test('removes a moment after the user has deleted it', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Thrown away' });
  await useMomentStore.getState().loadMoments();
  openInReview({ kind: 'moment', momentId: id, title: 'Thrown away' });
  const heading = page.getByRole('heading', { name: 'Thrown away' });
  await expect.element(heading).toBeVisible();
  // The item stays open after the deletion; its content gives way to a message.
  await useMomentStore.getState().deleteMoment(id);
  await expect.element(page.getByText('This content doesn’t exist')).toBeVisible();
  await expect.element(heading).not.toBeInTheDocument();
});

test('shows the current text of a cited line after it was changed', async () => {
  openSources();
  // The cast to a tuple tells the compiler that there is a first line.
  const [{ segment_id, text }] = cited as [EditableTranscriptSegment];
  await expect.element(page.getByText(text)).toBeVisible();
  // The edit is sent with the revision it is based on, so the current one is read first.
  const { revision } = (await transcriptsApi.getMomentTranscript(momentId))!;
  const edit = { kind: 'upsert', segment_id, text: 'Corrected elsewhere.' } as const;
  await transcriptsApi.updateMomentTranscript(momentId, [edit], revision);
  comeBackLater();
  await expect.element(page.getByText('Corrected elsewhere.')).toBeVisible();
});
