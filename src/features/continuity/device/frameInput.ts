import { fromJson } from '#schema/runtime.ts';
import {
  type RecordingAudioInput,
  RecordingAudioInputSchema,
} from '#schema/vorlane/recording/v1/audio_pb.ts';
import type { NewPcmFrame } from './continuityDatabase.ts';

/** Caches the messages of frames in memory, because creating them from JSON costs more than sending them. */
const inputs = new WeakMap<NewPcmFrame['input'], RecordingAudioInput>();

/** Keeps the message of a new frame, so that `inputOf` needn't create it again. */
export const rememberInput = ({ input }: NewPcmFrame, message: RecordingAudioInput): void =>
  void inputs.set(input, message);

/** Returns the message by which the service identifies a stored frame. */
export function inputOf({ input }: NewPcmFrame): RecordingAudioInput {
  const parsedInput =
    inputs.get(input) ?? fromJson(RecordingAudioInputSchema, input, { lenient: true });
  inputs.set(input, parsedInput);
  return parsedInput;
}
