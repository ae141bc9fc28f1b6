/*
 * Runs the share page in a browser against scripted HTTP responses and checks what the guest sees
 * as the link changes. Most tests call `open`, which scripts `GET /shares/tides` before it renders
 * the page. They then make the page load the link again through a timer, a focus event or the
 * release of a held response. The scripted service, the faked clock and `window` are shared state,
 * so tests that count requests reset the service first, and faked timers are restored when a test
 * finishes.
 */
import { service } from '#base/testing/service.ts';
import { MemoryRouter, Route, Routes } from 'react-router';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { mapSharedMomentView } from '#models/shares/shareMappers.ts';
import { fromJson } from '#schema/runtime.ts';
import { GetShareResponseSchema } from '#schema/vorlane/sharing/v1/shared_content_pb.ts';
import '#ui/styles/styles.css';
import SharePage from './SharePage.tsx';
import { ShareMomentViewer } from './viewer/ShareMomentViewer.tsx';

// `type` is a number here, because the service sends enums as names or numbers.
const moment = { id: 7, title: 'Tides', summary: 'Two hills of water', type: 1 };
/**
 * Has the mode that follows a recording but no `live` part, so the viewer falls back to its
 * ordinary layout. Other tests spread this reply and add `live` to get the live layout.
 */
const reply = { moment, contentMode: 'SHARE_CONTENT_MODE_FOLLOW_RECORDING' };

test('shows the summary if the response has no state of the recording', async () => {
  // Parsing and mapping the reply gives the viewer the same kind of object that it gets on the
  // page, so this test needs no request.
  const share = mapSharedMomentView(fromJson(GetShareResponseSchema, reply));
  renderElement(
    <MemoryRouter>
      <ShareMomentViewer share={share} onTabChange={() => {}} />
    </MemoryRouter>,
  );
  // `first()` lets the check pass even if the summary text appears in more than one place.
  await expect.element(page.getByText(moment.summary).first()).toBeVisible();
});

/**
 * Opens the link `tides`, which exists only in these responses. The service holds back the second one, `later`, until
 * `service.release()`, and then answers with 404.
 */
async function open(share: object, later?: object) {
  // This path has no wildcard, because the previous test's page may still request the recording below it.
  await service.script('GET /shares/tides', { status: 200, body: share });
  // Both answers are scripted before the page is rendered, so its first request can't arrive too
  // early.
  const answer = { status: 200, body: later, held: true };
  if (later) await service.script('GET /shares/tides', answer);
  renderElement(
    <MemoryRouter initialEntries={['/share/tides']}>
      <Routes>
        <Route path="/share/:token" element={<SharePage />} />
      </Routes>
    </MemoryRouter>,
  );
}

test('requests a link again if the request of index.html gets no response', async () => {
  // This promise never settles, like a request that gets no response.
  window.vorlaneShare = { token: 'tides', answer: new Promise(() => {}) };
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  await open({ moment });
  // Wait until the page has taken the early request over. If the clock moved sooner, the page
  // might not have set its timer yet.
  await expect.poll(() => window.vorlaneShare).toBeUndefined();
  // Ten seconds of faked time pass at once. They must be enough for the page to give up waiting
  // and send the request that `open` has scripted.
  await vi.advanceTimersByTimeAsync(10_000);
  await expect.element(page.getByRole('heading', { name: moment.title })).toBeVisible();
});

test('plays lines only with a recording, and removes the recording when its owner no longer shares it', async () => {
  const transcript = { segments: [{ segmentId: 'a', text: 'Two hills' }] };
  // Keeps the recording in its loading state until `service.release()`. No response is scripted
  // for it, so it then fails, and that failure makes the page load the link again.
  await service.hold('GET /shares/tides/recording');
  await open({ moment, transcript, recordingAvailable: true });
  await page.getByRole('tab', { name: 'Transcript' }).click();
  const line = page.getByText('Two hills', { exact: true });
  await expect.element(line).toBeVisible();
  // The recording hasn't arrived yet, so the line must not offer a button that plays from its
  // time.
  await expect.element(page.getByRole('button', { name: '0:00' })).not.toBeInTheDocument();
  const recording = page.getByText('Recording', { exact: true });
  await expect.element(recording).toBeVisible();
  // This reply lacks `recordingAvailable`. It must be in place before the release, because the
  // failed recording triggers the next request of the link.
  await service.script('GET /shares/tides', { status: 200, body: { moment, transcript } });
  await service.release();
  await expect.element(recording).not.toBeInTheDocument();
  // Only the recording is gone. Its failure must not be taken for the end of the link.
  await expect.element(page.getByText('This content doesn’t exist')).not.toBeInTheDocument();
  await expect.element(line).toBeVisible();
});

/** Returns the part of a response that contains a picture of the summary. */
const pictured = (width: number) => ({
  image: {
    contentType: 'image/svg+xml',
    inlineContent: btoa(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="20"/>`),
  },
  width,
  height: 20,
  sourceDocumentRevision: '1',
});

test("loads the owner's changes when the guest returns, but not while text is selected", async () => {
  const transcript = { segments: [{ segmentId: 'a', text: 'Two hills' }] };
  await open({ moment, transcript, executiveBrief: pictured(40) });
  // The page loads the link again only after the full content was shown, so wait for the tabs.
  await expect.element(page.getByRole('tab', { name: 'Transcript' })).toBeVisible();
  // Only `Date` is faked, so the `setTimeout` below still waits for real time.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  // Each call moves the clock on by 31 seconds, so that the page sees a guest who returns after an
  // absence and not two focus events in a row.
  const comeBack = () => {
    vi.setSystemTime(Date.now() + 31_000);
    window.dispatchEvent(new Event('focus'));
  };
  const corrected = { moment: { ...moment, title: 'High water' }, executiveBrief: pictured(60) };
  const renamed = { status: 200, body: corrected };
  // Forgets the requests made so far, so that the poll below can only see the one that the guest's
  // return causes.
  await service.reset();
  await service.script('GET /shares/tides', { ...renamed, held: true });
  comeBack();
  await expect.poll(() => service.requests()).not.toHaveLength(0);
  // The text is selected while the request is already under way, so the page has to check the
  // selection when the answer arrives and not only when it sends the request.
  document.getSelection()!.selectAllChildren(document.querySelector('h1')!);
  await service.release();
  // The old title is on the screen already, so the next check would pass at once. The delay gives
  // an unwanted update time to show up.
  await new Promise((resolve) => setTimeout(resolve, 300));
  await expect.element(page.getByRole('heading', { name: moment.title })).toBeVisible();
  document.getSelection()!.removeAllRanges();
  // The held response has been used, so the second return needs one of its own.
  await service.script('GET /shares/tides', renamed);
  comeBack();
  await expect.element(page.getByRole('heading', { name: 'High water' })).toBeVisible();
  // The new title doesn't prove that the picture changed, too. The two pictures are 40 and 60
  // pixels wide, so a natural width of 60 means that the new one has loaded.
  await expect.poll(() => document.querySelector('img')?.naturalWidth).toBe(60);
  // No response is scripted any more, so the service answers with 404.
  comeBack();
  await expect.element(page.getByText('This content doesn’t exist')).toBeVisible();
});

test('shows a summary that is finished after the link was opened', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  await open({ moment: { ...moment, summary: '' } });
  await expect.element(page.getByText('There is no summary yet')).toBeVisible();
  await service.script('GET /shares/tides', { status: 200, body: { moment } });
  // The page has to ask for the link again within this minute, without any action by the guest.
  // The new response is therefore scripted before the clock moves.
  await vi.advanceTimersByTimeAsync(60_000);
  await expect.element(page.getByText(moment.summary)).toBeVisible();
});

test('shows the text of a note without a summary, and keeps it on the screen when a summary arrives', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const sources = [{ type: 'SOURCE_TYPE_TEXT', text: 'Buy a tide table' }];
  // With an empty summary, the text of the source is the only content that the page can show.
  const note = { ...moment, type: 'MOMENT_TYPE_NOTE', summary: '', sources };
  await open({ moment: note });
  const text = page.getByText('Buy a tide table');
  await expect.element(text).toBeVisible();
  // The title changes together with the summary. Seeing "Shopping" proves that the new response is
  // on the screen, as otherwise the last check could pass on the old content.
  const summarized = { ...note, title: 'Shopping', summary: moment.summary };
  await service.script('GET /shares/tides', { status: 200, body: { moment: summarized } });
  await vi.advanceTimersByTimeAsync(60_000);
  await expect.element(page.getByRole('heading', { name: 'Shopping' })).toBeVisible();
  await expect.element(text).toBeVisible();
});

test('shows that a recording has failed, and not that the page is connecting', async () => {
  // A failed state isn't `completed`, so the live layout is used. Without transcript and markdown
  // it leaves out its panes, which would say that they are waiting.
  await open({ ...reply, live: { state: 'SHARED_RECORDING_STATE_FAILED' } });
  await expect.element(page.getByText('Recording processing failed')).toBeVisible();
});

test('does not wait for the summary of a recording that has failed after its first words', async () => {
  const transcript = { segments: [{ segmentId: 'a', text: 'Two hills' }] };
  const live = { state: 'SHARED_RECORDING_STATE_FAILED', transcript };
  // The transcript keeps the panes on the screen despite the failure, so the empty summary pane
  // has to say that no summary will come.
  await open({ ...reply, transcript, live });
  await page.getByRole('tab', { name: 'Summary' }).click();
  await expect.element(page.getByText('The summary couldn’t be written')).toBeVisible();
});

/** Whether the page has loaded the link a second time, as it does while it follows a recording. */
async function isLoadedAgain() {
  const calls = await service.requests();
  // The exact comparison leaves out requests for `/shares/tides/recording`, which would otherwise
  // count as a second load.
  return calls.filter(({ path }) => path === '/shares/tides').length > 1;
}

test('no longer waits for the text of a recording that has failed', async () => {
  // Requests left over from an earlier test would make `isLoadedAgain` true too soon.
  await service.reset();
  const live = (state: string) => ({ state: `SHARED_RECORDING_STATE_${state}` });
  await open({ ...reply, live: live('RECORDING') }, { ...reply, live: live('FAILED') });
  const waiting = page.getByText('Waiting for recording content');
  await expect.element(waiting.first()).toBeVisible();
  // Release the held response only once the page has asked for it.
  await expect.poll(isLoadedAgain).toBe(true);
  await service.release();
  await expect.element(page.getByText('Recording processing failed')).toBeVisible();
  await expect.element(waiting).not.toBeInTheDocument();
});

test('shows that a link has ended while its recording is followed, without offering a retry', async () => {
  const live = { state: 'SHARED_RECORDING_STATE_RECORDING' };
  // Only one response is scripted, so the next request that follows the recording gets a 404.
  await open({ ...reply, live });
  await expect.element(page.getByText('This content doesn’t exist')).toBeVisible();
  await expect.element(page.getByText('Try again')).not.toBeInTheDocument();
});

test('shows new lines of a live transcript although the network blocks websockets', async () => {
  const live = (text: string) => ({
    state: 'SHARED_RECORDING_STATE_RECORDING',
    transcript: { segments: [{ segmentId: 'a', text }] },
  });
  // Both replies use the segment ID `a`, so the line grows in place instead of a second one being
  // added.
  await open({ ...reply, live: live('Two hills') }, { ...reply, live: live('Two hills of water') });
  // "Two hills" is also the start of the later text, so only an exact match can tell the two
  // states apart.
  await expect.element(page.getByText('Two hills', { exact: true })).toBeVisible();
  // The page may load the link several times, so repeat the response.
  const later = { ...reply, live: live('Two hills of water') };
  await service.script('GET /shares/tides', { status: 200, body: later }, 99);
  await service.release();
  await expect.element(page.getByText('Two hills of water', { exact: true })).toBeVisible();
});

// `chosen` lists the tabs that the guest clicks in order. An empty list stands for a guest who
// never chose one and should end up at the summary.
test.each<[string, string[], string]>([
  ['summary', [], moment.summary],
  ['transcript at the same line if the guest was reading it', ['Summary', 'Transcript'], 'Wave 80'],
])('shows the %s after the recording has ended', async (_what, chosen, read) => {
  // Eighty lines make the transcript long enough to scroll. The last one has index 79, starts at
  // 79000 ms and reads "Wave 80".
  const segments = Array.from({ length: 80 }, (_, index) => ({
    segmentId: `${index}`,
    startMs: `${index * 1000}`,
    text: `Wave ${index + 1}`,
  }));
  const transcript = { segments };
  await service.reset();
  const live = { state: 'SHARED_RECORDING_STATE_RECORDING', transcript };
  const completed = { state: 'SHARED_RECORDING_STATE_COMPLETED' };
  await open({ ...reply, transcript, live }, { ...reply, transcript, live: completed });
  const livePane = page.getByRole('region', { name: /^Live/ });
  await expect.element(livePane).toBeVisible();
  // The live view shows the transcript when nothing is chosen, so the detour through the summary
  // makes the transcript an actual choice.
  for (const tab of chosen) await page.getByRole('tab', { name: tab }).click();
  const line = page.getByText(read, { exact: true }).first();
  // In the summary case, the text appears only after the recording has ended, so it can't be
  // checked yet.
  if (chosen.length > 0) await expect.element(line).toBeInViewport();
  await expect.poll(isLoadedAgain).toBe(true);
  await service.release();
  await expect.element(livePane).not.toBeInTheDocument();
  // The last click decides which tab must stay selected, and without a click it is the summary.
  const shown = page.getByRole('tab', { name: chosen.at(-1) ?? 'Summary' });
  await expect.element(shown).toHaveAttribute('aria-selected', 'true');
  // A line can be rendered but scrolled out of sight, so this checks the viewport to prove that
  // the reading place was kept.
  await expect.element(line).toBeInViewport();
});
