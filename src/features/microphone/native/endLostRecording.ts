import { singleFlight } from '#base/singleFlight.ts';
import { answerOfPhone, getNativeRecorderPlugin } from './recorderPlugin.ts';

/** No lost page is heard any more, or this one records with the phone itself. */
let isOver = false;

async function end(): Promise<void> {
  const plugin = getNativeRecorderPlugin();
  if (isOver || typeof plugin?.listSessions !== 'function') return;
  const { sessions } = await answerOfPhone(plugin.listSessions());
  if (isOver) return;
  if (sessions.some(({ active }) => active)) await answerOfPhone(plugin.stop());
  isOver = true;
}

/**
 * The system may have ended the page, and not the application: then the phone records on, and nobody would ever stop it.
 * What fails is tried again by whoever asks next.
 */
export const endLostRecording = singleFlight(() =>
  end().catch((failure) =>
    console.error('[native-recorder] could not end the recording of a lost page', failure),
  ),
);

/** From now on the recording of the phone is that of this page. */
export async function takePhoneRecorder(): Promise<void> {
  await endLostRecording();
  isOver = true;
}
