import { momentsApi } from '#models/moments/api.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { useMomentStore } from '../momentStore.ts';
import { withMomentTranscript } from '#models/transcripts/withMomentTranscript.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import { speakerMapApi } from '#models/speakers/map/api.ts';
import type { RunSpeaker } from '#models/speakers/map/runSpeaker.ts';
import { speakersFromTranscript } from './candidates.ts';
import { mergedTranscriptSpeakers, type SpeakerReviewChoice } from './speakerChoice.ts';

/** A change of one speaker. */
export interface SpeakerSave {
  momentId: number;
  /** The speaker as the user saw them before the change. */
  speaker: SpeakerReviewChoice;
  /** Returns the new details of the speaker. `speakers` are all speakers of the moment. */
  entryOf: (current: RunSpeaker, speakers: readonly RunSpeaker[]) => Promise<RunSpeaker>;
  /** The name of the speaker when the user began to edit. Undefined if the speaker still has that name. */
  nameSeen?: string;
  /** Names that the user has entered or seen during this review, for any of its speakers. */
  seenNames: readonly string[];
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

/** Thrown if somebody else has renamed the speaker and the user hasn't seen the new name. */
export class NamedElsewhere extends Error {
  constructor(readonly displayName: string) {
    super(`Somebody else has renamed the speaker to ${displayName}`);
  }
}

/** Loads the parts of a moment that its speaker review needs. */
export const readReviewedMoment = async (momentId: number): Promise<MomentDetail> =>
  withMomentTranscript(
    await momentsApi.getMoment(momentId, ['transcript', 'speaker_map', 'recording_url']),
  );

/** Throws if the speaker now has a name that the user hasn't seen. */
function requireSeenName({ before, after }: SavedSpeaker, opened: MomentDetail, save: SpeakerSave) {
  const { speaker_id, display_name: name } = before;
  const shown = speakersFromTranscript(opened).find((each) => each.speaker_id === speaker_id);
  const seen = [save.nameSeen ?? shown?.display_name, after.display_name, ...save.seenNames];
  if (shown && name && !seen.includes(name)) throw new NamedElsewhere(name);
}

/** Writes the change into the speaker map. `opened` is the moment as the user saw it when they entered the change. */
async function write(
  detail: MomentDetail,
  opened: MomentDetail,
  save: SpeakerSave,
): Promise<SavedSpeaker> {
  const runId = detail.editable_transcript?.run_id || detail.moment.summary_run_id;
  if (!runId) throw new RunUnavailable();
  const map = await speakerMapApi.getSpeakerMap(runId);
  const speakers =
    map.speakers.length > 0 ? map.speakers : mergedTranscriptSpeakers(detail, [save.speaker]);
  const before = speakers.find(({ speaker_id }) => speaker_id === save.speaker.speaker_id);
  if (!before) throw new Error('The speaker map of the run does not contain the speaker');
  const saved = { before, after: await save.entryOf(before, speakers) };
  if (!save.isSameSession()) throw new DOMException('Account changed', 'AbortError');
  requireSeenName(saved, opened, save);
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
export async function saveSpeaker(opened: MomentDetail, save: SpeakerSave): Promise<SavedSpeaker> {
  try {
    return await write(opened, opened, save);
  } catch (failure) {
    if (!isStaleEditError(failure)) throw failure;
    return write(await readAgain(save.momentId), opened, save);
  }
}
