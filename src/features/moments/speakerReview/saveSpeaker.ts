import { momentsApi } from '#models/moments/api.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { speakerMapApi } from '#models/speakers/map/api.ts';
import type { RunSpeaker } from '#models/speakers/map/runSpeaker.ts';
import { withMomentTranscript } from '#models/transcripts/withMomentTranscript.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import { useMomentStore } from '../momentStore.ts';
import { mergedTranscriptSpeakers, type SpeakerReviewChoice } from './speakerChoice.ts';

/** A change of one speaker. */
export interface SpeakerSave {
  momentId: number;
  /** The speaker as the user saw them before the change. */
  speaker: SpeakerReviewChoice;
  /** Returns the new details of the speaker. `speakers` are all speakers of the moment. */
  entryOf: (current: RunSpeaker, speakers: readonly RunSpeaker[]) => Promise<RunSpeaker>;
  /** Returns the ids of the speakers who need no confirmation after this save. */
  reviewedIds: (detail: MomentDetail) => string[];
  /** Whether the user is still signed in. */
  isSameSession: () => boolean;
}

/** The details of a speaker before and after a change. */
export interface SavedSpeaker {
  before: RunSpeaker;
  after: RunSpeaker;
}

/** Thrown if the moment has no summary run, because the names of the speakers are stored in the run. */
export class RunUnavailable extends Error {
  override name = 'RunUnavailable';
}

/** Loads the parts of a moment that its speaker review needs. */
export const readReviewedMoment = async (momentId: number): Promise<MomentDetail> =>
  withMomentTranscript(
    await momentsApi.getMoment(momentId, ['transcript', 'speaker_map', 'recording_url']),
  );

/** Writes the change into the speaker map. */
async function write(detail: MomentDetail, save: SpeakerSave): Promise<SavedSpeaker> {
  const runId = detail.editable_transcript?.run_id || detail.moment.summary_run_id;
  if (!runId) throw new RunUnavailable();
  const map = await speakerMapApi.getSpeakerMap(runId);
  const speakers =
    map.speakers.length > 0 ? map.speakers : mergedTranscriptSpeakers(detail, [save.speaker]);
  const before = speakers.find(({ speaker_id }) => speaker_id === save.speaker.speaker_id);
  if (!before) throw new Error('The speaker map of the run does not contain the speaker');
  const saved = { before, after: await save.entryOf(before, speakers) };
  if (!save.isSameSession()) throw new DOMException('Account changed', 'AbortError');
  const confirmedIds = new Set([...map.confirmed_speaker_ids, ...save.reviewedIds(detail)]);
  await speakerMapApi.updateSpeakerMap(
    runId,
    speakers.map((speaker) => (speaker === before ? saved.after : speaker)),
    speakers.map(({ speaker_id }) => speaker_id).filter((id) => confirmedIds.has(id)),
    // A new idempotency key is created.
    undefined,
    map,
  );
  return saved;
}

/** Loads the moment again, without opening it. The user may be reading another moment. */
async function readAgain(momentId: number): Promise<MomentDetail> {
  await useMomentStore.getState().refreshMoment(momentId);
  const { currentDetail } = useMomentStore.getState();
  return currentDetail?.moment.id === momentId ? currentDetail : readReviewedMoment(momentId);
}

/**
 * Saves a change of a speaker. After a conflict with another change, the save is repeated once.
 */
export async function saveSpeaker(detail: MomentDetail, save: SpeakerSave): Promise<SavedSpeaker> {
  try {
    return await write(detail, save);
  } catch (failure) {
    if (!isStaleEditError(failure)) throw failure;
    return write(await readAgain(save.momentId), save);
  }
}
