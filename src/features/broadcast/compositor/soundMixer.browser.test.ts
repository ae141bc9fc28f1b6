/*
 * Checks that removing a sound silences the mixed track, even after the same track was also passed
 * to `mixLate`.
 */
import { expect, onTestFinished, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { loudness, playingStream } from '#features/microphone/sources/testSound.ts';
import { SoundMixer } from './soundMixer.ts';

test('a sound that is heard already is not heard a second time, later', async () => {
  // Browsers play nothing before the user has done something.
  await userEvent.click(document.body);
  const mixer = new SoundMixer();
  onTestFinished(() => mixer.stop());
  const sound = playingStream();
  const heard = () => loudness(new MediaStream([mixer.track]));
  mixer.mix([sound]);
  mixer.mixLate(sound.getAudioTracks()[0]!, 10);
  // Proves that the sound arrives at all, without which the silence expected below would mean
  // nothing.
  await expect.poll(heard).toBeGreaterThan(0.1);
  mixer.mix([]);
  await expect.poll(heard).toBe(0);
});
