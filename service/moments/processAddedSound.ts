import { documentIdOf, runIdOf } from '../collections.ts';
import type { ServiceContext } from '../controller.ts';
import { askForReview, isEditedSince } from '../summary/results.ts';
import { liveSoundTimes } from './liveSound.ts';
import { takeRecording } from './playback.ts';
import { isStillRecording, lacksLiveAudio } from './recordingDevice.ts';
import { transcribeRest } from './transcribeMoment.ts';

/**
 * Processes a moment that got another recording, if its transcript is missing or incomplete. Returns whether the service
 * takes words from the recording that it has not heard live.
 */
export function processAddedSound(
  context: ServiceContext,
  uid: number,
  id: bigint,
  isLiveAudioIncomplete: boolean,
): boolean {
  const { collections, objects, processor } = context;
  // Read these times first, because `takeRecording` may delete the live sound.
  const soundTimes = liveSoundTimes(objects, uid, id);
  takeRecording(context, uid, id);
  // If the device is still recording, the transcript is completed at the end.
  if (isStillRecording(context, uid, id)) return false;
  if (!collections.transcripts.find(uid, id)) {
    processor.begin(uid, id);
    return isLiveAudioIncomplete;
  }
  if (!isLiveAudioIncomplete || !lacksLiveAudio(context, uid, id)) return false;
  // Transcribe the missing lines now, so that readers see them before the new summary is ready.
  transcribeRest(context, uid, id, soundTimes);
  if (isSummaryEdited(context, uid, id))
    askForReview(collections, uid, collections.runs.get(uid, runIdOf(id)));
  else processor.begin(uid, id);
  return true;
}

function isSummaryEdited({ collections }: ServiceContext, uid: number, id: bigint) {
  const document = collections.documents.find(uid, documentIdOf(id));
  return document !== undefined && isEditedSince(document, document.generatedAt!);
}
