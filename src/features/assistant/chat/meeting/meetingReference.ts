import { isMomentReadyAsReference } from '#features/moments/momentReference.ts';
import { type MeetingReference, recordingOf } from '#features/projects/workspaceMeetingStore.ts';
import { momentAssetsApi } from '#models/assets/api.ts';
import { momentsApi } from '#models/moments/api.ts';
import { isNoSpeechFailure } from '#models/moments/noSpeech.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import type { ChatInputPart, ChatInputReference } from '../input.ts';
import { liveTranscriptSnapshot } from './liveTranscriptSnapshot.ts';
import { rememberMeetingFile } from './meetingFiles.ts';

/** Thrown if a meeting has no text yet that the assistant could read. */
export class MeetingNotReadyError extends Error {
  override name = 'MeetingNotReadyError';
}

export const momentIdOf = (meeting?: MeetingReference): number | undefined =>
  meeting?.kind === 'moment' ? meeting.id : recordingOf(meeting)?.momentId;

const textFile = (title: string, text: string) =>
  new File([text], `${title.replaceAll(/[\\/]/g, '-')}.txt`, { type: 'text/plain' });

/**
 * Returns a meeting as a part of a message. If the assistant can't read the moment yet, this is a text file with the
 * transcript so far. Returns undefined if nobody has spoken in the meeting.
 */
export async function buildMeetingReference(
  meeting: MeetingReference,
  shownTitle: string,
  signal: AbortSignal,
): Promise<{ content: ChatInputPart; reference: ChatInputReference } | undefined> {
  const recording = recordingOf(meeting);
  const snapshot = recording && liveTranscriptSnapshot(recording);
  const momentId = momentIdOf(meeting);
  const title = (meeting.kind === 'moment' && meeting.title) || shownTitle;

  if (momentId !== undefined && (!recording || recording.phase === 'ended')) {
    const detail = await momentsApi.getMoment(momentId).catch((failure: unknown) => {
      // If the moment was deleted on another device, don't send its transcript from this device.
      if (!recording || isNotFoundError(failure)) throw failure;
      return undefined;
    });
    if (isMomentReadyAsReference(detail))
      return {
        content: { type: 'moment', moment_id: momentId },
        reference: { kind: 'moment', moment_id: momentId, title: detail!.moment.title || title },
      };
    if (!snapshot && detail && isNoSpeechFailure(detail.moment)) return undefined;
  }

  if (!snapshot) throw new MeetingNotReadyError();
  signal.throwIfAborted();
  const asset = await momentAssetsApi.uploadMomentAsset(textFile(title, snapshot), 'file', {
    signal,
  });
  const reference = { kind: 'moment', moment_id: momentId, title } as const;
  // The service doesn't store which meeting the file contains, so store this on the device.
  rememberMeetingFile(asset.id, reference);
  return { content: { type: 'file', asset_id: asset.id }, reference };
}
