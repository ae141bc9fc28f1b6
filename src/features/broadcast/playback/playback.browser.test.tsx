/*
 * Plays the sound of up to three participants in a real browser and checks that one guard keeps
 * their audio elements in step. The single test walks through the viewer's states in order:
 * refused by the browser, resumed but muted, paused, unmuted while paused, and playing. Each step
 * starts from the state that the step before left behind, so the order matters. Most checks poll,
 * because the media events that make the group correct an element arrive later.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { ConferenceRemoteAudio } from '../feeds/ConferenceRemoteAudio.tsx';
import { ConferencePlaybackGuard } from './ConferencePlaybackGuard.tsx';

/** Creates the sound track of a participant in a media room. */
function voice() {
  const context = new AudioContext();
  const { stream } = context.createMediaStreamDestination();
  return {
    attach: (element: HTMLMediaElement) => void (element.srcObject = stream),
    detach: (element: HTMLMediaElement) => void (element.srcObject = null),
  };
}

const startAudio = vi.fn(async () => {});
const show = (voices: ReturnType<typeof voice>[]) =>
  renderElement(
    <ConferencePlaybackGuard active startAudio={startAudio}>
      {voices.map((track, index) => (
        <ConferenceRemoteAudio key={index} track={track} />
      ))}
    </ConferencePlaybackGuard>,
  );
const elements = () => [...document.querySelectorAll('audio')];
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();

test('mutes and pauses all elements together, even new ones and those that start by themselves', async () => {
  const voices = [voice(), voice(), voice()];
  // Browsers refuse to play before the first click on the page. Another test may have clicked already, so simulate the
  // refusal.
  const refusal = new DOMException('', 'NotAllowedError');
  // Both elements must be mounted while this spy is active, since their rejected `play()` is what
  // sets `blocked`. The name of the exception counts too: an `AbortError` would be ignored.
  const refused = vi.spyOn(HTMLMediaElement.prototype, 'play').mockRejectedValue(refusal);
  show(voices.slice(0, 2));
  await expect.element(page.getByRole('status')).toHaveTextContent('Press play to watch');
  // The real `play()` has to be back before the click, or resuming would be refused again.
  refused.mockRestore();
  await press('Resume');
  await expect.poll(() => elements().map(({ paused }) => paused)).toEqual([false, false]);
  expect(elements().every(({ muted }) => muted)).toBe(true);
  // No system player is open here, so the group takes this as a change made by the browser and
  // restores the mute.
  elements()[0]!.muted = false;
  await expect.poll(() => elements()[0]!.muted).toBe(true);

  await press('Pause');
  show(voices);
  await expect.poll(() => elements().map(({ paused }) => paused)).toEqual([true, true, true]);
  // This bypasses the group. Its `play` listener pauses the element again, which can reject the
  // promise, hence the empty `catch`.
  await elements()[0]!
    .play()
    .catch(() => {});
  await expect.poll(() => elements()[0]!.paused).toBe(true);

  await press('Unmute');
  expect(startAudio).toHaveBeenCalledOnce();
  // An element gives false here only if it is both unmuted and paused: turning the sound on must
  // not resume a paused view.
  expect(elements().map(({ muted, paused }) => muted || !paused)).toEqual([false, false, false]);

  await press('Resume');
  await expect.poll(() => elements().map(({ paused }) => paused)).toEqual([false, false, false]);
  await expect.element(page.getByRole('status')).toHaveTextContent('Live');
});
