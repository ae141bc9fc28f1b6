import { useState } from 'react';
import { randomUuid } from '#base/random.ts';
import { speakerByNewName } from '#features/speakers/renamedSpeaker.ts';
import {
  type SpeakerMapApi,
  useSpeakerCorrectionStore,
} from '#features/speakers/speakerCorrectionStore.ts';
import { useNotYouToast } from '#features/speakers/useNotYouToast.ts';
import { t } from '#i18n/texts.ts';
import { speakerOfSegment } from '#models/live/segmentSpeakers.ts';
import type { RunSpeaker } from '#models/speakers/map/runSpeaker.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { errorStatus, isRetryableError, isStaleEditError } from '#transport/failures/errors.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { type Save, useSaving } from '#ui/toast/useSaving.ts';

/** Returns the map with this speaker, marked as confirmed by the user. */
function withConfirmedSpeaker(map: SpeakerMap, speaker: RunSpeaker): SpeakerMap {
  const { speaker_id: id } = speaker;
  const isListed = map.speakers.some(({ speaker_id }) => speaker_id === id);
  return {
    ...map,
    speakers: isListed
      ? map.speakers.map((each) => (each.speaker_id === id ? speaker : each))
      : [...map.speakers, speaker],
    confirmed_speaker_ids: [...new Set([...map.confirmed_speaker_ids, id])],
  };
}

/** A changed speaker map, and the key by which the service recognises it if it is sent again. */
interface MapChange {
  key: string;
  map: SpeakerMap;
}

/** Whether the change can be sent again with the same key. */
const canSendAgain = (failure: unknown): boolean =>
  !isStaleEditError(failure) && (isRetryableError(failure) || (errorStatus(failure) ?? 0) >= 500);

const failureText = (failure: unknown): string =>
  t(isStaleEditError(failure) ? 'speakerReview.conflictRetry' : 'common.saveFailed');

interface SpeakerRename {
  segment: LiveTranscriptSegment;
  runId: string;
  api: SpeakerMapApi;
  save: Save;
  onSaved: () => void;
}

/** Loads the speaker of a line, and returns it with a function that renames it. */
export function useSpeakerRename({ segment, runId, api, save, onSaved }: SpeakerRename) {
  const { loadMap, receiveMap } = useSpeakerCorrectionStore.getState();
  const loaded = useLoaded(runId, () => loadMap(runId, api));
  const map = loaded.error === undefined ? loaded.value : undefined;
  const speaker = map && speakerOfSegment(segment, map, runId);
  /** A change whose response was lost. It is sent again with the same key, so that the service applies it only once. */
  const [unansweredChange, setUnansweredChange] = useState<MapChange>();
  const showNotYou = useNotYouToast();
  // The user can press the toast's button while the next name is being saved.
  const { save: saveRestored } = useSaving();

  async function send(change: MapChange): Promise<void> {
    const { key, map: changed } = change;
    try {
      const { speakers, confirmed_speaker_ids } = changed;
      const saved = await api.updateSpeakerMap(
        runId,
        speakers,
        confirmed_speaker_ids,
        key,
        changed,
      );
      receiveMap(runId, {
        ...changed,
        revision: saved.speaker_map_revision,
        document_revision: String(saved.document_revision),
      });
    } catch (failure) {
      setUnansweredChange(canSendAgain(failure) ? change : undefined);
      if (isStaleEditError(failure)) void loaded.reload();
      throw failure;
    }
  }

  /** Saves the speaker as the user again, with the current name. */
  async function restoreUser(user: RunSpeaker): Promise<void> {
    const newest = await loadMap(runId, api);
    const { display_name } = newest.speakers.find(
      ({ speaker_id }) => speaker_id === user.speaker_id,
    )!;
    await send({
      key: randomUuid(),
      map: withConfirmedSpeaker(newest, { ...user, display_name }),
    });
  }

  /** Returns whether the name was saved. */
  async function rename(displayName: string): Promise<boolean> {
    if (!map || !speaker) return false;
    const createChange = async (): Promise<MapChange> => ({
      key: randomUuid(),
      map: withConfirmedSpeaker(map, await speakerByNewName(speaker, displayName, map.speakers)),
    });
    let change = unansweredChange;
    const isSaved = await save(async () => {
      change ??= await createChange();
      await send(change);
    }, failureText);
    if (!isSaved) return false;
    loadMap(runId, api).catch(() => {});
    onSaved();
    const renamed = change!.map.speakers.find(
      ({ speaker_id }) => speaker_id === speaker.speaker_id,
    );
    if (speaker.subject === 'self' && renamed?.subject !== 'self')
      showNotYou(displayName, () => saveRestored(() => restoreUser(speaker), failureText));
    return true;
  }

  return { loaded, speaker, mustSendAgain: unansweredChange !== undefined, rename };
}
