import { singleFlight } from '#base/singleFlight.ts';
import { untilVisible } from '#base/untilSeen.ts';
import { answerOfPhone, getNativeRecorderPlugin } from './recorderPlugin.ts';

/** Set when the recording of a lost page has ended, or when this page uses the phone's recorder itself. */
let isOver = false;

async function end(): Promise<void> {
  const plugin = getNativeRecorderPlugin();
  if (isOver || typeof plugin?.listSessions !== 'function') return;
  // If the system reloads the page while the phone is locked, the phone must continue to record until the user is back.
  await untilVisible();
  const { sessions } = await answerOfPhone(plugin.listSessions());
  if (isOver) return;
  if (sessions.some(({ active }) => active)) await answerOfPhone(plugin.stop());
  isOver = true;
}

/** Ends a recording whose page was lost, because the phone's recorder would continue without the page. */
export const endLostRecording = singleFlight(() =>
  end().catch((failure) =>
    console.error('[native-recorder] could not end the recording of a lost page', failure),
  ),
);

/** Reserves the phone's recorder for this page. Ends the recording of a lost page first. */
export async function takePhoneRecorder(): Promise<void> {
  await endLostRecording();
  isOver = true;
}
