/*
 * Drives a rendered `ConferenceReplayPlayer` in a real browser. The tests click its buttons, move
 * its slider, seek through the shared `handle` or dispatch media events by hand, and then poll the
 * media element for the expected file, position and paused state. `beforeAll` has to find the
 * broadcast before `readAccess` can be used. Several tests wrap its responses to make addresses
 * fail, expire or carry a number, so that `answer=2` in `src` tells which response is in use.
 */
import { Activity } from 'react';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { conferenceApi } from '#models/conferences/api.ts';
import type { ConferenceReplayKind } from '#models/conferences/broadcast.ts';
import type { ConferenceReplayAccessRecord } from '#models/conferences/replayAccess.ts';
import '#ui/styles/styles.css';
import { ConferenceReplayPlayer } from './ConferenceReplayPlayer.tsx';
import type { ReplaySeekHandle } from './timeline.ts';

/**
 * Assigned in `beforeAll`, so call it only inside tests or loaders, not while the module is
 * evaluated. The first call chooses the kind, and the function it returns sends a new request each
 * time.
 */
let readAccess: (kind: ConferenceReplayKind) => () => Promise<ConferenceReplayAccessRecord>;
/**
 * Filled through `ref`. Its `seekTo` takes milliseconds in the whole recording, while
 * `currentTime` of the element is in seconds within one file.
 */
const handle: { current: ReplaySeekHandle | null } = { current: null };
/**
 * Searches again on each call, because the element can change from video to audio during a test.
 */
const player = () => document.querySelector<HTMLMediaElement>('video, audio')!;
/**
 * `paused` is already false as soon as `play` is called, even if there is no data yet. The other
 * two conditions make sure that playback can really advance.
 */
const isPlaying = () => {
  const { paused, seeking, readyState } = player();
  return !paused && !seeking && readyState >= HTMLMediaElement.HAVE_FUTURE_DATA;
};
/** Waits until the player plays, and checks that it has reached this position in its file. */
async function expectPlace(seconds: number) {
  // The wait for playback comes first, so that loading doesn't use up the short limit below. In
  // 900 ms, a player that began again at 0 gets to about 0.9, so it can't pass for one that
  // continued at 12.
  await expect.poll(isPlaying).toBe(true);
  // Chromium may play the beginning of the file for a moment, until `loadedmetadata` fires.
  await expect.poll(() => player().currentTime, { timeout: 900 }).toBeGreaterThanOrEqual(seconds);
}

beforeAll(async () => {
  const slug = 'sharing-streets';
  const { sessions } = await conferenceApi.getConference(slug);
  const { session_id } = sessions[0]!;
  const { broadcast } = await conferenceApi.getConferenceSession(slug, session_id);
  readAccess = (kind) => () =>
    conferenceApi.getConferenceBroadcastReplayAccess(
      slug,
      session_id,
      broadcast!.broadcast_id,
      kind,
    );
});
beforeEach(() => service.reset());

/** Clicks Play. Browsers play sound only after the user has clicked something. */
const press = () => page.getByRole('button', { name: 'Play' }).click();

/**
 * `about` comes last, so it can also replace a default with `undefined`. Some tests call this a
 * second time to change the props of the player that is already on the page.
 */
const show = (about: Partial<Parameters<typeof ConferenceReplayPlayer>[0]> = {}) =>
  renderElement(
    <ConferenceReplayPlayer
      ref={handle}
      audioStatus="ready"
      videoStatus="ready"
      loadAudio={readAccess('audio')}
      loadVideo={readAccess('video')}
      {...about}
    />,
  );

test('plays a broadcast in several files as one recording', async () => {
  const access = await readAccess('video')();
  const [first] = access.parts;
  show();
  await press();
  // Starts 1.5 seconds before the end of the first file, so that the change to the second file
  // comes from normal playback and not from the seek.
  handle.current!.seekTo(first!.duration_ms - 1500, { play: true });
  await expect.element(page.getByText('Part 2 of 2')).toBeVisible();
  await expectPlace(0);

  await page.getByRole('button', { name: 'Pause' }).click();
  // This position is in the first file again. Without `play`, the player has to load that file and
  // stay paused, which is why the position can be compared exactly.
  handle.current!.seekTo(20_000);
  await expect.poll(() => player().currentTime).toBe(20);
  expect(player().paused).toBe(true);
});

test('plays all files in a browser that loads nothing before the user presses "Play"', async () => {
  // Kept from before the spy is installed. Calling the method on the prototype inside the
  // replacement would call the replacement again without end.
  const { setAttribute } = Element.prototype;
  vi.spyOn(Element.prototype, 'setAttribute').mockImplementation(function (
    this: Element,
    name,
    value,
  ) {
    setAttribute.call(this, name, name === 'preload' ? 'none' : value);
  });
  onTestFinished(() => void vi.restoreAllMocks());
  const [first] = (await readAccess('video')()).parts;
  show();
  await press();
  await expectPlace(0);
  // With `preload="none"`, the second file gets no `loadedmetadata` event by itself. It plays only
  // because `loadFile` calls `play` right after it sets `src`.
  player().currentTime = first!.duration_ms / 1000 - 1;
  await expect.element(page.getByText('Part 2 of 2')).toBeVisible();
  await expectPlace(0);
});

test('requests a new address after a failure, and continues at the same position', async () => {
  const access = await readAccess('video')();
  const gone = access.parts.map((part) => ({ ...part, playback_url: `${service.address}/gone` }));
  const loadVideo = vi.fn(async () => access);
  show({ loadVideo });
  await press();
  handle.current!.seekTo(12_000, { play: true });
  await expectPlace(12);

  // The first new address doesn't work, either.
  loadVideo.mockResolvedValueOnce({ ...access, parts: gone });
  // An event made by hand leaves `element.error` empty, so `mediaError` sees no code and requests
  // new addresses. The file at `/gone` then causes a real error, which ends in `fail`. That second
  // error comes before the file was placed, so the stored 12 seconds aren't overwritten.
  player().dispatchEvent(new Event('error'));
  await expect.element(page.getByText('The video couldn’t be loaded')).toBeVisible();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expectPlace(12);
});

test('offers the sound if the video fails, and keeps the position when the sound gets a new address', async () => {
  // Without any access, a rejected request leads to `fail`, and the player then offers the sound.
  const loadVideo = () => Promise.reject(new Error('gone'));
  const expires_at = new Date(0).toISOString();
  // Each response has another signature and has already expired, so the player must use the new address each time.
  let answers = 0;
  const loadAudio = async () => {
    answers += 1;
    const { parts, ...access } = await readAccess('audio')();
    const sign = (url: string) => `${url}&answer=${answers}`;
    const signed = parts.map((part) => ({ ...part, playback_url: sign(part.playback_url) }));
    return { ...access, parts: signed, expires_at };
  };
  show({ loadVideo, loadAudio, audioStatus: 'partial' });
  await page.getByRole('button', { name: 'Play audio' }).click();
  handle.current!.seekTo(15_000, { play: true });
  await expectPlace(15);
  // The change from `partial` to `ready` brings the second response. Its address differs from the
  // first, so the file is loaded again and has to continue at 15.
  show({ loadVideo, loadAudio, audioStatus: 'ready' });
  await expect.poll(() => player().src).toContain('answer=2');
  await expectPlace(15);

  // After the first failure, the player requests a new address. After the second, it stops.
  player().dispatchEvent(new Event('error'));
  await expect.poll(() => player().src).toContain('answer=3');
  await expectPlace(15);
  player().dispatchEvent(new Event('error'));
  // `fail` has already cleared `isPlaced`, so `onPause` ignores this pause. `shouldPlay` stays
  // true, and the sound plays again after "Retry".
  player().pause();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expectPlace(15);
});

test('plays from a position that the user chooses just when the address of the sound arrives', async () => {
  const access = await readAccess('audio')();
  // Replaced by the promise's `resolve` in the next statement, so that the test decides when the
  // response arrives.
  let answer: (told: ConferenceReplayAccessRecord) => void = () => {};
  const answered = new Promise<ConferenceReplayAccessRecord>((resolve) => (answer = resolve));
  show({ loadVideo: () => Promise.reject(new Error('gone')), loadAudio: () => answered });
  await page.getByRole('button', { name: 'Play audio' }).click();
  answer(access);
  // The player has received the response, but React hasn't rendered it yet.
  await answered;
  // The access is known, but the file hasn't loaded, so `seekTo` only stores 15 in `seconds`.
  // `onLoadedMetadata` moves the element there later.
  handle.current!.seekTo(15_000, { play: true });
  await expectPlace(15);
});

test('replaces a failed address with the next one, whatever caused the request', async () => {
  let answers = 0;
  const loadVideo = vi.fn(async () => {
    answers += 1;
    const access = await readAccess('video')();
    const sign = (url: string) => `${url}&answer=${answers}`;
    const parts = access.parts.map((part) => ({ ...part, playback_url: sign(part.playback_url) }));
    return { ...access, parts };
  });
  show({ loadVideo, videoReadyPartCount: 1 });
  await press();
  await expect.poll(() => player().currentTime).toBeGreaterThan(1);

  // While the player is requesting a new address, the session reports another part. This causes a second request.
  let answerLate = () => {};
  const late = new Promise<ConferenceReplayAccessRecord>((_, reject) => (answerLate = reject));
  // This response bypasses the counting function. The request after the error therefore waits for
  // `late`, and the one caused by the new part count brings `answer=2`.
  loadVideo.mockReturnValueOnce(late);
  player().dispatchEvent(new Event('error'));
  show({ loadVideo, videoReadyPartCount: 2 });
  await expect.poll(() => player().src).toContain('answer=2');
  // Rejects the older request. `load` compares it with `newestRequest` and ignores it, so playback
  // goes on with `answer=2`.
  answerLate();
  await expectPlace(1);

  // The second failure is shown as an error. Then the session reports the last part.
  player().dispatchEvent(new Event('error'));
  await expect.element(page.getByText('The video couldn’t be loaded')).toBeVisible();
  // After `fail`, the addresses count as broken, so the response replaces them completely. A merge
  // would keep the failed address, because only its query differs from the new one. `shouldPlay`
  // is still true, so no click is needed.
  show({ loadVideo, videoReadyPartCount: 3 });
  await expect.poll(() => player().src).toContain('answer=3');
  await expectPlace(1);
});

/** Returns the files of the video. Each response has another signature, and `about` can replace its members. */
function signedVideo(about: Partial<ConferenceReplayAccessRecord> = {}) {
  // Starts at 0 for each call of `signedVideo`, so the first response in a test is `answer=1`.
  // While the access is valid, `mergeReplayAccess` keeps the old address, so a higher number in
  // `src` shows that the old one was given up.
  let answers = 0;
  return vi.fn(async () => {
    answers += 1;
    const { parts, ...access } = await readAccess('video')();
    const sign = (url: string) => `${url}&answer=${answers}`;
    const signed = parts.map((part) => ({ ...part, playback_url: sign(part.playback_url) }));
    return { ...access, parts: signed, ...about };
  });
}

test('requests a new address without a click once for each file of a video', async () => {
  show({ loadVideo: signedVideo() });
  await press();
  await expectPlace(0);
  player().dispatchEvent(new Event('error'));
  await expect.poll(() => player().src).toContain('answer=2');
  await expectPlace(0);

  const [first] = (await readAccess('video')()).parts;
  // Three seconds after the end of the first file is second 3 of the second. Opening another file
  // of a video resets `hasRenewed`, so the next error leads to a request and not to the error
  // message.
  handle.current!.seekTo(first!.duration_ms + 3000, { play: true });
  await expect.element(page.getByText('Part 2 of 2')).toBeVisible();
  await expectPlace(3);
  player().dispatchEvent(new Event('error'));
  await expect.poll(() => player().src).toContain('answer=3');
  await expectPlace(3);
});

test.each([
  ['requests new addresses if the old ones have expired', 2, 'Pause'],
  ['gives up if the addresses are still valid', 0, 'Retry'],
])('if a file of a video can’t be opened, %s', async (_, hours, button) => {
  const access = await readAccess('video')();
  const [first, second] = access.parts;
  const parts = [first!, { ...second!, playback_url: `${service.address}/gone` }];
  // Only the first response has the broken second address. Later ones work, so the case with valid
  // addresses fails just because the player doesn't ask again.
  const loadVideo = vi.fn(async () => access).mockResolvedValueOnce({ ...access, parts });
  show({ loadVideo });
  await press();
  await expectPlace(0);
  // Without fake timers, this changes only the date, and polling goes on. It has to come after the
  // first file plays, because `play` would request new addresses for a paused video whose access
  // has expired.
  vi.setSystemTime(Date.now() + hours * 3_600_000);
  onTestFinished(() => void vi.useRealTimers());
  handle.current!.seekTo(first!.duration_ms + 3000, { play: true });
  await expect.element(page.getByText('Part 2 of 2')).toBeVisible();
  if (button === 'Pause') await expectPlace(3);
  await expect.element(page.getByRole('button', { name: button })).toBeVisible();
});

/**
 * Offers the files of the video as sound, to test sound that consists of several files. Without a
 * video status, the player chooses the sound.
 */
const soundOfVideo = {
  videoStatus: undefined,
  loadAudio: async () => ({ ...(await readAccess('video')()), kind: 'audio' as const }),
};

test('keeps a video paused after an error if another player has paused it', async () => {
  show({ loadVideo: signedVideo() });
  await press();
  await expectPlace(0);
  player().pause();
  // The `pause` event arrives a little later than the call. If the error came first, `isPlaced`
  // would be false, `onPause` would ignore the event, and the video would play after the reload.
  await expect.element(page.getByRole('button', { name: 'Play' })).toBeVisible();
  player().dispatchEvent(new Event('error'));
  await expect.poll(() => player().src).toContain('answer=2');
  // Playback would start when the metadata has loaded. Checking `paused` before that would prove
  // nothing.
  await expect.poll(() => player().readyState).toBeGreaterThan(0);
  expect(player().paused).toBe(true);
});

test('pauses while its page is hidden, and can go on at the same position afterwards', async () => {
  // Both loaders are created once, outside `showPage`, so a changed prop can't be the reason for
  // the second request below.
  const loadVideo = signedVideo();
  const loadAudio = readAccess('audio');
  const showPage = (mode: 'visible' | 'hidden') =>
    renderElement(
      <Activity mode={mode}>
        <ConferenceReplayPlayer videoStatus="ready" loadAudio={loadAudio} loadVideo={loadVideo} />
      </Activity>,
    );
  showPage('visible');
  await press();
  await page.getByRole('slider').fill('12');
  await expectPlace(12);
  // A hidden `Activity` keeps the DOM and the state but detaches refs and effects. `attach`
  // therefore gets `null` and pauses the element.
  showPage('hidden');
  await expect.poll(() => player().paused).toBe(true);

  showPage('visible');
  await expect.poll(() => loadVideo.mock.calls.length).toBe(2);
  await press();
  await expectPlace(12);
});

test.each([
  ['a video plays on', {}, false],
  ['the sound pauses', soundOfVideo, true],
])('if the slider moves into another file, %s', async (_, about, isPaused) => {
  const [first] = (await readAccess('video')()).parts;
  show(about);
  await press();
  await expectPlace(0);
  // The position alone wouldn't prove the change of files, because the first file also reaches
  // second 3 after a while.
  const { src } = player();
  const seconds = first!.duration_ms / 1000 + 3;
  await page.getByRole('slider').fill(String(seconds));
  await expect.poll(() => player().src).not.toBe(src);
  await expect.poll(() => player().currentTime).toBeGreaterThanOrEqual(3);
  await expect
    .element(page.getByRole('button', { name: isPaused ? 'Play' : 'Pause' }))
    .toBeVisible();
  expect(player().paused).toBe(isPaused);
});

test('at the end of a file, "Play" continues with the next one, and a paused video stays paused', async () => {
  show();
  await press();
  await expectPlace(0);
  await page.getByRole('button', { name: 'Pause' }).click();
  // Hides the getter of the prototype, so that `start` believes the file has ended and opens the
  // next one.
  Object.defineProperty(player(), 'ended', { value: true, configurable: true });
  await press();
  // Brings the real getter back. Otherwise `onPause` would take the pause below for the end of a
  // file and ignore it.
  Reflect.deleteProperty(player(), 'ended');
  // If the first file went on, it would take a minute to reach the second.
  await expect.element(page.getByText('Part 2 of 2'), { timeout: 30_000 }).toBeVisible();
  await expectPlace(0);

  await page.getByRole('button', { name: 'Pause' }).click();
  handle.current!.seekTo(3000);
  await expect.poll(() => player().currentTime).toBe(3);
  // Has to be set before `ended` is dispatched, because the handler of that event starts loading
  // the next file.
  const loaded = new Promise((resolve) => (player().onloadedmetadata = resolve));
  // Browsers may also fire this event if the user moves a paused video to its end.
  player().dispatchEvent(new Event('ended'));
  await loaded;
  await expect.element(page.getByText('Part 2 of 2')).toBeVisible();
  expect(player().paused).toBe(true);
});

test.each([
  ['a video stays at its end', {}, 'end'],
  ['the sound returns to its start', soundOfVideo, 'start'],
])('after the last file, %s', async (_, about, place) => {
  const { duration_ms } = await readAccess('video')();
  show(about);
  await press();
  await expectPlace(0);
  handle.current!.seekTo(duration_ms - 700, { play: true });
  const slider = page.getByRole('slider');
  // The sound ends at 0, where the slider also begins. The slider has to leave 0 first, or the
  // checks below could pass before anything has played.
  await expect.element(slider).not.toHaveValue(0);
  await expect.element(page.getByRole('button', { name: 'Play' })).toBeVisible();
  const shown = (slider.element() as HTMLInputElement).valueAsNumber;
  // With a precision of 0, the slider may be up to half a second away from the expected value.
  expect(shown).toBeCloseTo(place === 'end' ? duration_ms / 1000 : 0, 0);
  expect(player().paused).toBe(true);
});

test('requests new addresses before it plays if the old ones have expired, and can be paused while it waits', async () => {
  const loadVideo = signedVideo({ expires_at: new Date(0).toISOString() });
  show({ loadVideo });
  await expect.poll(() => player().src).toContain('answer=1');
  // Takes `answer=2` in advance. The next request gets it only when `answer` is called, which
  // leaves time to press "Pause" while the player waits.
  const access = await loadVideo();
  let answer = () => {};
  loadVideo.mockReturnValueOnce(new Promise((resolve) => (answer = () => resolve(access))));
  await press();
  await page.getByRole('button', { name: 'Pause' }).click();
  answer();
  await expect.poll(() => player().src).toContain('answer=2');
  await expect.poll(() => player().readyState).toBeGreaterThan(0);
  expect(player().paused).toBe(true);

  // The second response has expired as well, so this click causes another request. This time
  // nothing cancels it, and the file plays as soon as it is loaded.
  await press();
  await expect.poll(() => player().src).toContain('answer=3');
  await expectPlace(0);
});

test('requests a new address if a visible video waits for data for 12 seconds', async () => {
  const loadVideo = signedVideo();
  show({ loadVideo });
  await press();
  await expectPlace(0);
  // Fakes only these two functions, so that 12 seconds can pass at once while the date stays real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  onTestFinished(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });
  const isWaiting = () => player().closest('[aria-busy]')!.ariaBusy;
  /** Stops the video without pausing it, as if it had no more data. */
  async function waitForData() {
    // At a rate of 0 the position stands still, but `paused` remains false, as it does when data
    // runs out.
    player().playbackRate = 0;
    player().dispatchEvent(new Event('waiting'));
    await expect.poll(isWaiting).toBe('true');
    vi.advanceTimersByTime(12_000);
    player().dispatchEvent(new Event('canplay'));
    await expect.poll(isWaiting).toBe('false');
  }
  // The hidden round comes first, so the single call is still the one from the beginning. Only the
  // visible round may add a request.
  await waitForData();
  expect(loadVideo).toHaveBeenCalledOnce();
  visibility.mockReturnValue('visible');
  await waitForData();
  await expect.poll(() => player().src).toContain('answer=2');
});

test('shows every control of the video, and keeps the height of the page while the video floats', async () => {
  renderElement(
    <>
      <ConferenceReplayPlayer
        audioStatus="ready"
        videoStatus="ready"
        loadAudio={readAccess('audio')}
        loadVideo={readAccess('video')}
      />
      <div style={{ height: '200vh' }} />
    </>,
  );
  await press();
  const controls = [...document.querySelectorAll('.vl-replay__controls button')];
  // Tests a point one pixel below the upper edge of each button. If something covers or clips the
  // button there, another element is found. `contains` also accepts the icon inside the button.
  const reached = controls.filter((control) => {
    const { left, width, top } = control.getBoundingClientRect();
    return control.contains(document.elementFromPoint(left + width / 2, top + 1));
  });
  expect(reached).toEqual(controls);

  const pageHeight = () => document.documentElement.scrollHeight;
  const before = pageHeight();
  // Scrolls the video out of view, which makes it float. The tall element below the player
  // provides the room for this.
  window.scrollTo(0, before);
  await expect.element(page.getByRole('button', { name: 'Back' })).toBeVisible();
  expect(Math.abs(pageHeight() - before)).toBeLessThan(2);
});
