import { momentsApi } from '#models/moments/api.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { useMomentStore } from '../momentStore.ts';
import { withMomentTranscript } from '#models/transcripts/withMomentTranscript.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import { speakerMapApi } from '#models/speakers/map/api.ts';
import type { RunSpeaker } from '#models/speakers/map/runSpeaker.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';
import { speakerByNewName } from '#features/speakers/renamedSpeaker.ts';
import {
  mergedTranscriptSpeakers,
  speakerPatchOf,
  speakersFromTranscript,
  type SpeakerReviewChoice,
} from './candidates.ts';

/** The changes to save when the user confirms a speaker. */
export interface SpeakerSave {
  momentId: number;
  choice: SpeakerReviewChoice;
  /** Whether only the name has changed. */
  isRename: boolean;
  /** Whether the user has selected a voiceprint for the speaker. */
  hasChosenVoice: boolean;
  /** The name of the speaker when the user began to edit. Undefined if the speaker still has that name. */
  nameSeen?: string;
  /** Other names of the speaker that the user has seen. */
  seenNames: readonly string[];
  /** Returns the ids of the speakers who are confirmed after this save. */
  settledSpeakers: (detail: MomentDetail) => string[];
  /** Whether the review is still open and the user still signed in. */
  isCurrent: () => boolean;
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

function speakersWith(
  map: SpeakerMap,
  detail: MomentDetail,
  { choice, isRename, hasChosenVoice }: SpeakerSave,
): Promise<RunSpeaker[]> {
  const speakers =
    map.speakers.length > 0 ? map.speakers : mergedTranscriptSpeakers(detail, [choice]);
  return Promise.all(
    speakers.map(async (speaker) => {
      if (speaker.speaker_id !== choice.speaker_id) return speaker;
      const renamed = await speakerByNewName(speaker, choice.display_name);
      if (isRename) return renamed;
      const { voiceprint_resolution } = hasChosenVoice ? choice : renamed;
      return { ...speakerPatchOf(choice), voiceprint_resolution };
    }),
  );
}

/** Throws if the speaker now has a name that the user hasn't seen. */
function requireSeenName(map: SpeakerMap, opened: MomentDetail, save: SpeakerSave): void {
  const isSpeaker = ({ speaker_id }: { speaker_id: string }) =>
    speaker_id === save.choice.speaker_id;
  const known = speakersFromTranscript(opened).find(isSpeaker);
  const name = map.speakers.find(isSpeaker)?.display_name;
  const seen = [save.nameSeen ?? known?.display_name, save.choice.display_name, ...save.seenNames];
  if (known && name && !seen.includes(name)) throw new NamedElsewhere(name);
}

async function write(detail: MomentDetail, save: SpeakerSave, opened = detail): Promise<void> {
  const runId = detail.editable_transcript?.run_id || detail.moment.summary_run_id;
  if (!runId) throw new RunUnavailable();
  const map = await speakerMapApi.getSpeakerMap(runId);
  const speakers = await speakersWith(map, detail, save);
  if (!save.isCurrent()) throw new DOMException('Account changed', 'AbortError');
  requireSeenName(map, opened, save);
  const ids = new Set(speakers.map(({ speaker_id }) => speaker_id));
  const settled = new Set([...map.confirmed_speaker_ids, ...save.settledSpeakers(detail)]);
  const confirmed = [...settled].filter((id) => ids.has(id));
  await speakerMapApi.updateSpeakerMap(runId, speakers, confirmed, undefined, map);
  if (!ids.has(save.choice.speaker_id))
    throw new Error('The speaker map of the run does not contain the speaker');
}

/** Loads the moment again, without opening it. The user may be reading another moment. */
async function readAgain(momentId: number): Promise<MomentDetail> {
  await useMomentStore.getState().refreshMoment(momentId);
  const { currentDetail } = useMomentStore.getState();
  return currentDetail?.moment.id === momentId ? currentDetail : readReviewedMoment(momentId);
}

/**
 * Saves the details of a speaker. After a conflict with another change, the save is repeated once.
 */
export async function saveSpeaker(detail: MomentDetail, save: SpeakerSave): Promise<void> {
  try {
    await write(detail, save);
  } catch (failure) {
    if (!isStaleEditError(failure)) throw failure;
    await write(await readAgain(save.momentId), save, detail);
  }
}
