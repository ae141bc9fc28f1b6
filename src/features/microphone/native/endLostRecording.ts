import { answerOfPhone, getNativeRecorderPlugin } from './recorderPlugin.ts';

async function end(): Promise<void> {
  const plugin = getNativeRecorderPlugin();
  if (typeof plugin?.listSessions !== 'function') return;
  const { sessions } = await answerOfPhone(plugin.listSessions());
  if (sessions.some(({ active }) => active)) await answerOfPhone(plugin.stop());
}

let ended: Promise<void> | undefined;

/**
 * The system may have ended the page, and not the application: then the phone records on, and nobody would ever stop it.
 * Once for each page, before that records itself.
 */
export const endLostRecording = (): Promise<void> =>
  (ended ??= end().catch((failure) =>
    console.error('[native-recorder] could not end the recording of a lost page', failure),
  ));
