/*
 * Checks which ended audio tracks may interrupt a recording. Takes are built directly around a
 * playing test stream, without the usual start, and the loss of the microphone is an event sent to
 * its track.
 */
import { expect, test } from 'vitest';
import { playingStream } from '#features/microphone/sources/testSound.ts';
import type { TakeSound } from '#features/recorderState/currentTake.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { Take } from '../take/take.ts';
import { watchTracks } from './interruptions.ts';

/** Returns a recording whose microphone can be unplugged. */
function record() {
  const stream = playingStream();
  const take = new Take({ askedAt: Date.now(), source: 'microphone', mimeType: 'audio/webm' });
  watchTracks({ stream } as TakeSound, take.inputsSignal);
  take.enter('recording', { error: undefined });
  return {
    take,
    unplug: () => stream.getAudioTracks()[0]!.dispatchEvent(new Event('ended')),
  };
}

test('only the microphone of the current recording interrupts it', () => {
  const earlier = record();
  // Closing the inputs has to remove the track listeners. The handler looks up whichever take is
  // running, so a listener left on the earlier track would interrupt the current recording.
  earlier.take.closeInputs();
  const current = record();
  earlier.unplug();
  expect(current.take.phase).toBe('recording');
  current.unplug();
  expect(current.take.phase).toBe('stopping');
  expect(useRecorderStore.getState().error).toBe(t('errors.micDisconnected'));
});

test('shows no error if a headset is unplugged after the end of the recording', () => {
  const { take, unplug } = record();
  // A take that is stopping needs no inputs any more, so the handler returns before it shows an
  // error.
  take.enter('stopping');
  unplug();
  expect(useRecorderStore.getState().error).toBeUndefined();
});
