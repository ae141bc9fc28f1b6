import { service } from '#base/testing/service.ts';
import { MemoryRouter, Route, Routes } from 'react-router';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { mapSharedMomentView } from '#models/shares/shareMappers.ts';
import { fromJson } from '#schema/runtime.ts';
import { GetShareResponseSchema } from '#schema/vorlane/sharing/v1/shared_content_pb.ts';
import { firstTexts } from '#i18n/languages.ts';
import '#ui/styles/styles.css';
import SharePage from './SharePage.tsx';
import { ShareMomentViewer } from './viewer/ShareMomentViewer.tsx';

beforeAll(() => firstTexts);

// Enums come by name or by number.
const moment = { id: 7, title: 'Tides', summary: 'Two hills of water', type: 1 };
const reply = { moment, contentMode: 'SHARE_CONTENT_MODE_FOLLOW_RECORDING' };

test('a moment of whose recording nothing is told yet shows its summary', async () => {
  const share = mapSharedMomentView(fromJson(GetShareResponseSchema, reply));
  renderElement(
    <MemoryRouter>
      <ShareMomentViewer share={share} onTabChange={() => {}} />
    </MemoryRouter>,
  );
  await expect.element(page.getByText(moment.summary).first()).toBeVisible();
});

/** Opens a link that the service itself does not know: it shows this once, later that once it is released, and nothing else. */
async function open(share: object, later?: object) {
  // Not also what hangs on it: the page of the test before may still ask for its recording.
  await service.script('GET /shares/tides', { status: 200, body: share });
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

test('a link is asked for again when the boot page waits for its answer in vain', async () => {
  window.vorlaneShare = { token: 'tides', answer: new Promise(() => {}) };
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  await open({ moment });
  await expect.poll(() => window.vorlaneShare).toBeUndefined();
  await vi.advanceTimersByTimeAsync(10_000);
  await expect.element(page.getByRole('heading', { name: moment.title })).toBeVisible();
});

test('a line cannot be played without the recording, which goes when its owner takes it back', async () => {
  const transcript = { segments: [{ segmentId: 'a', text: 'Two hills' }] };
  await service.hold('GET /shares/tides/recording');
  await open({ moment, transcript, recordingAvailable: true });
  await page.getByRole('tab', { name: 'Transcript' }).click();
  const line = page.getByText('Two hills', { exact: true });
  await expect.element(line).toBeVisible();
  await expect.element(page.getByRole('button', { name: '0:00' })).not.toBeInTheDocument();
  const recording = page.getByText('Recording', { exact: true });
  await expect.element(recording).toBeVisible();
  await service.script('GET /shares/tides', { status: 200, body: { moment, transcript } });
  await service.release();
  await expect.element(recording).not.toBeInTheDocument();
  await expect.element(page.getByText('This content doesn’t exist')).not.toBeInTheDocument();
  await expect.element(line).toBeVisible();
});

/** What a link brings along as the picture of its summary. */
const pictured = (width: number) => ({
  image: {
    contentType: 'image/svg+xml',
    inlineContent: btoa(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="20"/>`),
  },
  width,
  height: 20,
  sourceDocumentRevision: '1',
});

test('whoever comes back to what they were reading finds what its owner has made of it', async () => {
  const transcript = { segments: [{ segmentId: 'a', text: 'Two hills' }] };
  await open({ moment, transcript, executiveBrief: pictured(40) });
  // Until there is more than the first words, nothing is asked for again.
  await expect.element(page.getByRole('tab', { name: 'Transcript' })).toBeVisible();
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const comeBack = () => {
    vi.setSystemTime(Date.now() + 31_000);
    window.dispatchEvent(new Event('focus'));
  };
  const corrected = { moment: { ...moment, title: 'High water' }, executiveBrief: pictured(60) };
  const renamed = { status: 200, body: corrected };
  await service.reset();
  await service.script('GET /shares/tides', { ...renamed, held: true });
  comeBack();
  await expect.poll(() => service.requests()).not.toHaveLength(0);
  document.getSelection()!.selectAllChildren(document.querySelector('h1')!);
  await service.release();
  await new Promise((resolve) => setTimeout(resolve, 300));
  await expect.element(page.getByRole('heading', { name: moment.title })).toBeVisible();
  document.getSelection()!.removeAllRanges();
  await service.script('GET /shares/tides', renamed);
  comeBack();
  await expect.element(page.getByRole('heading', { name: 'High water' })).toBeVisible();
  await expect.poll(() => document.querySelector('img')?.naturalWidth).toBe(60);
  // The service knows of no such link.
  comeBack();
  await expect.element(page.getByText('This content doesn’t exist')).toBeVisible();
});

test('whoever gets a link before the summary is there sees it come', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  await open({ moment: { ...moment, summary: '' } });
  await expect.element(page.getByText('There is no summary yet')).toBeVisible();
  await service.script('GET /shares/tides', { status: 200, body: { moment } });
  await vi.advanceTimersByTimeAsync(60_000);
  await expect.element(page.getByText(moment.summary)).toBeVisible();
});

test('a recording that came to nothing says so, and does not seem to be connecting', async () => {
  await open({ ...reply, live: { state: 'SHARED_RECORDING_STATE_FAILED' } });
  await expect.element(page.getByText('Recording processing failed')).toBeVisible();
});

test('a link that ends while its recording is followed shows nothing more, and is not tried again', async () => {
  const live = { state: 'SHARED_RECORDING_STATE_RECORDING' };
  await open({ ...reply, live });
  await expect.element(page.getByText('This content doesn’t exist')).toBeVisible();
  await expect.element(page.getByText('Try again')).not.toBeInTheDocument();
});

test('a guest whose network lets no live connection through still reads what is being said', async () => {
  const live = (text: string) => ({
    state: 'SHARED_RECORDING_STATE_RECORDING',
    transcript: { segments: [{ segmentId: 'a', text }] },
  });
  await open({ ...reply, live: live('Two hills') }, { ...reply, live: live('Two hills of water') });
  await expect.element(page.getByText('Two hills', { exact: true })).toBeVisible();
  // However often the page looks again, the link is still there.
  const later = { ...reply, live: live('Two hills of water') };
  await service.script('GET /shares/tides', { status: 200, body: later }, 99);
  await service.release();
  await expect.element(page.getByText('Two hills of water', { exact: true })).toBeVisible();
});

/** Whoever follows a recording looks again what the link shows. */
async function isAskedAgain() {
  const calls = await service.requests();
  return calls.filter(({ path }) => path === '/shares/tides').length > 1;
}

test.each<[string, string[], string]>([
  ['summary', [], moment.summary],
  ['words that they have chosen, where they were', ['Summary', 'Transcript'], 'Wave 80'],
])('after a recording its guest goes on with the %s', async (_what, chosen, read) => {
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
  for (const tab of chosen) await page.getByRole('tab', { name: tab }).click();
  const line = page.getByText(read, { exact: true }).first();
  if (chosen.length > 0) await expect.element(line).toBeInViewport();
  await expect.poll(isAskedAgain).toBe(true);
  await service.release();
  await expect.element(livePane).not.toBeInTheDocument();
  const shown = page.getByRole('tab', { name: chosen.at(-1) ?? 'Summary' });
  await expect.element(shown).toHaveAttribute('aria-selected', 'true');
  await expect.element(line).toBeInViewport();
});
