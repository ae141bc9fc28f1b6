/*
 * Plays generated sound in a real audio element, to check where a clip starts and stops and what
 * happens if its sound can't be loaded.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { encodePcmWav } from '#features/microphone/audio/wav.ts';
import { SpeakerClipPlayer } from './SpeakerClipPlayer.tsx';

const button = page.getByRole('button', { name: 'Listen' });
const audio = () => document.querySelector('audio')!;

/**
 * By default, the clip starts at 1 s and lasts 0.2 s, which is below the player's minimum of 0.5
 * s.
 */
function drawClip(url: string, more = {}) {
  const onUnavailable = vi.fn(async () => {});
  const clip = { url, startMs: 1000, durationMs: 200, label: 'Listen', onUnavailable, ...more };
  renderElement(<SpeakerClipPlayer {...clip} />);
  return onUnavailable;
}

test('plays a clip for at least half a second, and then returns to its start', async () => {
  // 240,000 samples at 8,000 per second give 30 s of silence, so the sound itself doesn't end near
  // the clip's end.
  const url = URL.createObjectURL(encodePcmWav([new Int16Array(30 * 8000)], 8000));
  drawClip(url);
  // Wait for the metadata, after which the player moves to the start.
  await expect.poll(() => audio().currentTime).toBe(1);
  const heard: number[] = [];
  const listen = () => heard.push(audio().currentTime);
  // Capture the event, to read the time before the player returns to the start.
  document.addEventListener('timeupdate', listen, { capture: true });
  onTestFinished(() => document.removeEventListener('timeupdate', listen, { capture: true }));
  await button.click();
  // The end is 1 + max(0.5, 0.2) = 1.5 s. Before the first event, the maximum is -Infinity, so
  // polling goes on.
  await expect.poll(() => Math.max(...heard)).toBeGreaterThanOrEqual(1.5);
  await expect.poll(() => [audio().paused, audio().currentTime]).toEqual([true, 1]);
});

test('reports a sound that cannot be loaded', async () => {
  const onUnavailable = drawClip('data:audio/wav;base64,AAAA');
  await expect.poll(() => onUnavailable.mock.calls.length).toBe(1);
  await expect.element(page.getByRole('alert')).toBeVisible();
});
