/*
 * Runs the player in a real browser against a test service, and checks what the user would notice:
 * position, speed, focus, messages and which file is playing. The tests share one moment with a
 * recording of 114 seconds, read once after signing in, and pass changed copies of it to the
 * player. Two signs recur: the number of download URL requests, and the duration of the audio
 * element, which tells the service's file from a copy on the device. The service is reset before
 * each test, so those counts start at zero.
 */
import {
  BufferTarget,
  EncodedAudioPacketSource,
  EncodedPacket,
  Mp3OutputFormat,
  Output,
} from 'mediabunny';
import { service } from '#base/testing/service.ts';
import { createRef } from 'react';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { encodePcmWav } from '#features/microphone/audio/wav.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastContext } from '#ui/toast/useToast.ts';
import { momentAssetsApi } from '#models/assets/api.ts';
import { uploadMomentAsset } from '#models/assets/uploadMomentAsset.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { MomentRecording } from '#models/moments/recording.ts';
import type { PlaybackSource } from './localCopy.ts';
import { RecordingPlayer, type RecordingPlayerHandle } from './RecordingPlayer.tsx';

let momentId: number;
let recording: MomentRecording;
/**
 * The first audio element on the page. A test with two players has to query them itself.
 */
const player = () => document.querySelector('audio')!;
const inSeconds = (seconds: number) => new Date(Date.now() + seconds * 1000).toISOString();
/**
 * Counts every logged call to the asset endpoints, so uploads and downloads that a test makes
 * itself count too.
 */
const renewals = async () =>
  (await service.requests()).filter(({ call }) => call.includes('/moment-assets/')).length;
/**
 * The comparison is strict, so a player that was only moved to the position doesn't pass: playback
 * must have gone on from there.
 */
const expectPlayingFrom = (seconds: number) =>
  expect.poll(() => !player().paused && player().currentTime > seconds).toBe(true);

// The tokens must be stored before the first call that needs a session. Tests spread `recording`
// into a new object instead of changing it, because all of them share it.
beforeAll(async () => {
  storeTokens(await service.signIn());
  const { moments } = await momentsApi.listMoments({ query: 'how tides work' });
  momentId = moments[0]!.id;
  recording = (await momentsApi.getMoment(momentId, ['recording_url'])).recording!;
});
beforeEach(() => service.reset());

test('renews a URL that is about to expire before playing, and continues at the same position', async () => {
  // Twenty seconds are left, so the URL still works but is close to its end. The added `#` leads
  // to the same file, yet makes the old URL differ from a renewed one when `src` is compared.
  const old = {
    ...recording,
    expires_at: inSeconds(20),
    download_url: `${recording.download_url}#`,
  };
  renderElement(<RecordingPlayer momentId={momentId} recording={old} initialPositionMs={30_000} />);
  await expect.poll(() => player().currentTime).toBe(30);
  await page.getByRole('button', { name: 'Play the recording' }).click();
  await expectPlayingFrom(30);
  // The upper limit shows that playback went on from 30 and didn't jump ahead.
  expect(player().currentTime).toBeLessThan(40);
  expect(player().src).not.toBe(old.download_url);
  expect(await renewals()).toBe(1);
});

test('renews the URL with `renewRecording` if the listener has no access to the asset', async () => {
  const old = { ...recording, asset: { ...recording.asset, id: 0 }, expires_at: inSeconds(20) };
  // Returns the same asset with the later expiry of the shared recording. The count of zero at the
  // end shows that this callback took the place of the asset endpoint.
  const renewRecording = vi.fn(async () => ({ ...recording, asset: old.asset }));
  renderElement(
    <RecordingPlayer momentId={momentId} recording={old} renewRecording={renewRecording} />,
  );
  await page.getByRole('button', { name: 'Play the recording' }).click();
  await expectPlayingFrom(0);
  expect(renewRecording).toHaveBeenCalledOnce();
  expect(await renewals()).toBe(0);
});

test('renews a broken URL once, and keeps a working one', async () => {
  const broken = { ...recording, download_url: `${service.address}/objects/gone` };
  renderElement(<RecordingPlayer momentId={momentId} recording={broken} />);
  // A duration can only come from a working file, so the renewal has happened before any click.
  // The player must still be paused then.
  await expect.poll(() => player().duration).toBeGreaterThan(60);
  expect(player().paused).toBe(true);
  await page.getByRole('button', { name: 'Play the recording' }).click();
  await expectPlayingFrom(0);
  // Still one: the click didn't renew the URL that works.
  expect(await renewals()).toBe(1);
});

test('after a click that plays from a line, the space bar pauses, but after a key press the focus stays on the line', async () => {
  const handle = createRef<RecordingPlayerHandle>();
  renderElement(
    <>
      <button onClick={() => handle.current!.seekTo(30_000, { play: true })}>0:30</button>
      <RecordingPlayer ref={handle} momentId={momentId} recording={recording} />
    </>,
  );
  const line = page.getByRole('button', { name: '0:30' });
  await line.click();
  await expectPlayingFrom(30);
  // The key goes to whatever has the focus. It pauses only if the mouse click on the line has
  // moved the focus to the play button.
  await userEvent.keyboard(' ');
  await expect.poll(() => player().paused).toBe(true);
  // Goes back from the play button to the line and presses it by key. This time the focus must
  // stay, so that keyboard users don't lose their place in the text.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}{Enter}');
  await expectPlayingFrom(30);
  await expect.element(line).toHaveFocus();
});

test('pauses a recording when another one starts', async () => {
  renderElement(
    <>
      <RecordingPlayer momentId={momentId} recording={recording} />
      <RecordingPlayer momentId={momentId} recording={recording} />
    </>,
  );
  const play = page.getByRole('button', { name: 'Play the recording' });
  await play.first().click();
  await expectPlayingFrom(0);
  // The first button is now called something else because its player is running, so the name
  // matches only the second one.
  await play.click();
  await expect
    .poll(() => [...document.querySelectorAll('audio')].map(({ paused }) => paused))
    .toEqual([true, false]);
});

test('seeks by some seconds with the arrow keys', async () => {
  renderElement(
    <RecordingPlayer momentId={momentId} recording={recording} initialPositionMs={30_000} />,
  );
  await expect.poll(() => player().currentTime).toBe(30);
  page.getByRole('slider').element().focus();
  // Each press seeks by five seconds: 30 + 5 + 5 - 5 = 35.
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{ArrowLeft}');
  await expect.poll(() => player().currentTime).toBe(35);
});

test("doesn't read out each second while the slider has the focus", async () => {
  renderElement(<RecordingPlayer momentId={momentId} recording={recording} />);
  const slider = page.getByRole('slider');
  await slider.fill('30');
  const spoken = () => slider.element().getAttribute('aria-valuetext');
  expect(spoken()).toMatch(/^0:30/);
  // Moves the audio without the slider, as normal playback does. The slider's value follows to 40,
  // but the spoken text stays at 0:30 until the slider loses the focus.
  player().currentTime = 40;
  await expect.element(slider).toHaveValue('40');
  expect(spoken()).toMatch(/^0:30/);
  slider.element().blur();
  await expect.poll(spoken).toMatch(/^0:40/);
});

test('continues at the same speed when the page passes a new URL', async () => {
  // Every position that the player reports, in milliseconds.
  const times: number[] = [];
  const show = (download_url: string) =>
    renderElement(
      <RecordingPlayer
        momentId={momentId}
        recording={{ ...recording, download_url }}
        onTimeChange={(time) => times.push(time)}
      />,
    );
  show(recording.download_url);
  await expect.poll(() => player().readyState).toBeGreaterThan(0);
  await page.getByRole('button', { name: 'Playback speed 1×' }).click();
  await page.getByRole('slider').fill('50');
  await page.getByRole('button', { name: 'Play the recording' }).click();
  await expectPlayingFrom(50);
  show(`${recording.download_url}#`);
  await expectPlayingFrom(50);
  // One click on the speed button has led from 1 to 1.25. A newly loaded URL would otherwise start
  // at normal speed.
  expect(player().playbackRate).toBe(1.25);
  // Loading a new URL puts an audio element back to the start. A reported 0 in between would make
  // the page jump, so no time below 50 seconds may appear.
  expect(times.findLast((time) => time < 50_000)).toBe(undefined);
});

test('continues at the same position when the uploaded recording replaces the live audio', async () => {
  // Another asset ID makes the live audio a different asset from the uploaded recording, so the
  // position has to survive more than a new URL for the same asset.
  const live = { ...recording, asset: { ...recording.asset, id: 999_999 } };
  const show = (shown: MomentRecording) =>
    renderElement(<RecordingPlayer momentId={momentId} recording={shown} />);
  show(live);
  await expect.poll(() => player().readyState).toBeGreaterThan(0);
  await page.getByRole('slider').fill('50');
  await page.getByRole('button', { name: 'Play the recording' }).click();
  await expectPlayingFrom(50);
  // The service has already deleted the live audio, but the page hasn't loaded the moment again.
  show({ ...live, download_url: `${service.address}/objects/gone` });
  await expectPlayingFrom(50);
  show({ ...recording, download_url: `${recording.download_url}#` });
  await expectPlayingFrom(50);
});

// Each row has the sound, the duration stored with the copy and the duration expected in the
// player. 16,000 bytes at 8,000 samples of two bytes are one second, so a result of 1 means the
// copy on the device and 114 means the service's file. The copy counts as complete by its stored
// duration, not by its real length.
test.each([
  ['this device if it is complete', new Uint8Array(16_000), 114, 1],
  ['the service if the one on this device is damaged', undefined, 114, 114],
  ['the service if the one on this device is too short', new Uint8Array(16_000), 1, 114],
  [
    'the service if the one on this device has no known duration',
    new Uint8Array(16_000),
    undefined,
    114,
  ],
])('plays the copy of %s', async (_copy, sound, durationSec, seconds) => {
  // Registered before the shell is installed, so that later tests run without it even if this one
  // fails.
  onTestFinished(() => void Reflect.deleteProperty(window, 'appshell'));
  installDesktopShell();
  // Plain text under the name of a WAV file stands for the damaged copy.
  const file = sound ? encodePcmWav([sound], 8000) : new Blob(['no sound']);
  const bytes = new Uint8Array(await file.arrayBuffer());
  const input = { filename: 'kept.wav', mimeType: 'audio/wav', managedMomentId: momentId };
  await getLocalRecordingStore()!.save({ ...input, durationSec, bytes });
  renderElement(<RecordingPlayer momentId={momentId} recording={recording} />);
  await expect.poll(() => Math.round(player().duration)).toBe(seconds);
});

test('continues at the same position when the copy on this device is found late', async () => {
  onTestFinished(() => void Reflect.deleteProperty(window, 'appshell'));
  installDesktopShell();
  // Assigned at once, because a promise runs its function while it is being created. The test can
  // thus decide when the search ends.
  let find: (copy: PlaybackSource) => void;
  const search = new Promise<PlaybackSource>((resolve) => (find = resolve));
  vi.spyOn(getLocalRecordingStore()!, 'playbackForMoment').mockReturnValue(search);
  renderElement(<RecordingPlayer momentId={momentId} recording={recording} />);
  // Waits for the service's file to load, which proves that playback doesn't wait for the search.
  await expect.poll(() => player().readyState).toBeGreaterThan(0);
  await page.getByRole('slider').fill('50');
  await page.getByRole('button', { name: 'Play the recording' }).click();
  await expectPlayingFrom(50);
  // 960,000 bytes at 16,000 a second are 60 seconds, enough to go on from 50. The stored duration
  // of 114 makes the copy count as complete.
  const url = URL.createObjectURL(encodePcmWav([new Uint8Array(960_000)], 8000));
  find!({ url, filename: 'kept.wav', durationSec: 114 });
  await expect.poll(() => player().src).toBe(url);
  await expectPlayingFrom(50);
});

/** Creates an MP3 of silence that was cut off: its header says five minutes, but it contains only one. */
async function brokenOffMp3() {
  const output = new Output({ format: new Mp3OutputFormat(), target: new BufferTarget() });
  const track = new EncodedAudioPacketSource('mp3');
  output.addAudioTrack(track);
  await output.start();
  const frame = new Uint8Array(417);
  frame.set([0xff, 0xfb, 0x90, 0xc4]);
  // An MP3 frame holds 1,152 samples, so it lasts about 0.026 seconds, and 300 seconds take about
  // 11,500 frames.
  const seconds = 1152 / 44_100;
  const decoderConfig = { codec: 'mp3', numberOfChannels: 1, sampleRate: 44_100 };
  for (let time = 0; time < 300; time += seconds)
    await track.add(new EncodedPacket(frame, 'key', time, seconds), { decoderConfig });
  // The target has no buffer until the output is finalized, and the header must cover all frames
  // before the file is cut.
  await output.finalize();
  // 1,000,000 bytes hold about 2,400 frames of 417 bytes, or some 63 seconds of the 300.
  return new File([output.target.buffer!.slice(0, 1_000_000)], 'part.mp3', { type: 'audio/mpeg' });
}

test('can play an incomplete file again after a seek into its missing part', async () => {
  const { id } = await uploadMomentAsset(await brokenOffMp3(), 'audio', { durationSec: 300 });
  const broken = await momentAssetsApi.getMomentAssetDownload(id);
  renderElement(<RecordingPlayer momentId={momentId} recording={broken} />);
  const play = page.getByRole('button', { name: 'Play the recording' });
  await play.click();
  await expectPlayingFrom(0);
  const slider = page.getByRole('slider');
  // 250 lies within the promised 300 seconds but far behind the last frame. The player goes back
  // to the start, from where the next click can play.
  await slider.fill('250');
  await expect.element(slider).toHaveValue('0');
  await play.click();
  await expectPlayingFrom(0);
  expect(player().currentTime).toBeLessThan(60);
});

test('keeps its position when the network is lost', async () => {
  const { id } = await uploadMomentAsset(await brokenOffMp3(), 'audio', { durationSec: 300 });
  const broken = await momentAssetsApi.getMomentAssetDownload(id);
  const looks = vi.fn<() => void>();
  // Taken before the spy replaces it, because the mock passes other requests on and would
  // otherwise call itself.
  const { fetch } = window;
  const network = vi.spyOn(window, 'fetch').mockImplementation((input, init) => {
    // Only the request for `/` fails, which is how the player finds out whether the network is
    // there. `looks` counts these requests.
    if (input !== '/') return fetch(input, init);
    looks();
    return Promise.reject(new TypeError('Failed to fetch'));
  });
  onTestFinished(() => network.mockRestore());
  renderElement(<RecordingPlayer momentId={momentId} recording={broken} />);
  await page.getByRole('button', { name: 'Play the recording' }).click();
  await expectPlayingFrom(0);
  await page.getByRole('slider').fill('250');
  await expect.poll(() => looks.mock.calls).toHaveLength(1);
  await expect.element(page.getByRole('button', { name: 'Play the recording' })).toBeVisible();
  // The same seek in the same file leads back to 0 when the network is there. Without it the
  // position is kept, because the file may not be to blame.
  await expect.element(page.getByRole('slider')).toHaveValue('250');
});

test('shows the duration that the service has measured if the browser reports a different one', async () => {
  const asset = { ...recording.asset, duration_sec: 60 };
  renderElement(<RecordingPlayer momentId={momentId} recording={{ ...recording, asset }} />);
  // The browser has to report its own 114 first. Otherwise the 60 could simply be the value shown
  // before the file has loaded.
  await expect.poll(() => Math.round(player().duration)).toBe(114);
  await expect.element(page.getByRole('slider')).toHaveAttribute('max', '60');
});

test('shows a message if a recording cannot be played, and tries again on the next click', async () => {
  const showToast = vi.fn(() => () => {});
  const broken = { ...recording, download_url: `${service.address}/objects/gone` };
  const renewal = `GET /moment-assets/${recording.asset.id}/download-url`;
  // Three failures: one is used up on loading and two by the first click. The second click then
  // gets a working URL.
  await service.script(renewal, { status: 400 }, 3);
  renderElement(
    <ToastContext value={showToast}>
      <RecordingPlayer momentId={momentId} recording={broken} />
    </ToastContext>,
  );
  await expect.poll(renewals).toBe(1);
  const play = page.getByRole('button', { name: 'Play the recording' });
  await play.click();
  await expect.poll(renewals).toBe(3);
  // Exactly one message, so the failure before the click was silent.
  await expect
    .poll(() => showToast.mock.calls)
    .toEqual([['The recording can’t be played', 'error']]);
  await expect.element(play).toBeVisible();
  await play.click();
  await expectPlayingFrom(0);
});

test('shows a message if the browser does not support the format', async () => {
  const showToast = vi.fn(() => () => {});
  const file = new File(['sounds like nothing'], 'lossless.m4a', { type: 'audio/mp4' });
  const { id } = await uploadMomentAsset(file, 'audio', { durationSec: 5 });
  const unplayable = await momentAssetsApi.getMomentAssetDownload(id);
  // Before the click, the player has already noticed the error and requests a new URL.
  await service.reset();
  // Set after the reset, and held until after the click, so that the click comes while the renewal
  // is still under way. The message must then appear although the error came before the click.
  await service.hold('GET /moment-assets/*/download-url');
  renderElement(
    <ToastContext value={showToast}>
      <RecordingPlayer momentId={momentId} recording={unplayable} />
    </ToastContext>,
  );
  const play = page.getByRole('button', { name: 'Play the recording' });
  await expect.poll(renewals).toBe(1);
  await play.click();
  await service.release();
  await expect
    .poll(() => showToast.mock.calls)
    .toEqual([['The recording can’t be played', 'error']]);
  await expect.element(play).toBeVisible();
});

test('stays paused after the system has paused it', async () => {
  const show = (download_url: string) =>
    renderElement(
      <RecordingPlayer momentId={momentId} recording={{ ...recording, download_url }} />,
    );
  show(recording.download_url);
  const play = page.getByRole('button', { name: 'Play the recording' });
  await play.click();
  await expectPlayingFrom(0);
  // Pauses the element itself and not through the button, as the system would. A new URL must not
  // start it again.
  player().pause();
  await expect.element(play).toBeVisible();
  show(`${recording.download_url}#`);
  await expect.poll(() => player().readyState).toBeGreaterThan(0);
  expect(player().paused).toBe(true);
});

test('renews the URL each time it has expired, also after headphones have resumed playback', async () => {
  onTestFinished(() => void vi.useRealTimers());
  let address = recording.download_url;
  const renewRecording = vi.fn(async () => {
    // Each renewal gives another address for the same file, so `src` shows which renewal the
    // player is using.
    address += '#';
    return { ...recording, download_url: address, expires_at: inSeconds(3600) };
  });
  renderElement(
    <RecordingPlayer momentId={momentId} recording={recording} renewRecording={renewRecording} />,
  );
  await page.getByRole('button', { name: 'Play the recording' }).click();
  await expectPlayingFrom(0);
  player().pause();
  await expect.element(page.getByRole('button', { name: 'Play the recording' })).toBeVisible();
  // Starts the element directly, as headphones do, so the player learns of it only through the
  // element's events.
  await player().play();
  await expectPlayingFrom(0);
  // Only the date is faked. The timers stay real, because polling and playback need them.
  vi.useFakeTimers({ toFake: ['Date'] });
  for (const times of [1, 2]) {
    // Two hours go by in each round, while a renewed URL lasts one hour by the same faked clock.
    // It has therefore expired again in the second round.
    vi.setSystemTime(Date.now() + 7_200_000);
    const { currentTime } = player();
    player().dispatchEvent(new Event('error'));
    await expect.poll(() => player().getAttribute('src')).toBe(address);
    expect(renewRecording).toHaveBeenCalledTimes(times);
    await expectPlayingFrom(currentTime);
  }
});

test('continues with the file of the service if the copy on this device is lost', async () => {
  onTestFinished(() => void Reflect.deleteProperty(window, 'appshell'));
  installDesktopShell();
  // 160,000 bytes are ten seconds of sound, so a duration of 10 shows that the copy is playing,
  // and 114 that the service's file has taken over.
  const bytes = new Uint8Array(await encodePcmWav([new Uint8Array(160_000)], 8000).arrayBuffer());
  const input = { filename: 'kept.wav', mimeType: 'audio/wav', managedMomentId: momentId };
  await getLocalRecordingStore()!.save({ ...input, durationSec: 114, bytes });
  renderElement(
    <RecordingPlayer momentId={momentId} recording={recording} initialPositionMs={5000} />,
  );
  await expect.poll(() => Math.round(player().duration)).toBe(10);
  await page.getByRole('button', { name: 'Play the recording' }).click();
  await expectPlayingFrom(5);
  player().dispatchEvent(new Event('error'));
  await expect.poll(() => Math.round(player().duration)).toBe(114);
  await expectPlayingFrom(5);
  // Playback went on near second 5 and didn't jump ahead in the longer file.
  expect(player().currentTime).toBeLessThan(20);
});
