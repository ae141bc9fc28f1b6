import { useEffect, useEffectEvent, useState } from 'react';
import { randomUuid } from '#base/random.ts';
import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import {
  isSpeakerCorrectionRunning,
  type SpeakerCorrectionEntry,
} from '#models/speakers/correctionEntry.ts';
import type { SpeakerCorrectionRequest } from '#models/speakers/corrections.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { useToast } from '#ui/toast/useToast.ts';

interface CorrectedSpeaker {
  runId: string;
  momentId: number;
  speakerId: string;
  /** Called once the service has corrected the speaker. It may still be changing earlier recordings. */
  onCorrected: () => void;
}

/** Returns the key of a correction of this speaker that the service hasn't answered yet. */
const findUnanswered = (
  entries: Record<string, SpeakerCorrectionEntry>,
  { momentId, speakerId }: CorrectedSpeaker,
): string | undefined =>
  Object.entries(entries).find(
    ([, { request, operation, rejected }]) =>
      !operation && !rejected && request.moment_id === momentId && request.speaker_id === speakerId,
  )?.[0];

/**
 * - `ready`: the user can send a correction, also after the service has refused one.
 * - `sending`: the correction is being sent.
 * - `running`: the service is correcting the speaker.
 * - `over`: the service has stopped working on the correction.
 */
type CorrectionState = 'ready' | 'sending' | 'running' | 'over';

/** Corrects a speaker of a running recording, and returns the state of the correction. */
export function useSpeakerCorrection(speaker: CorrectedSpeaker) {
  const { runId, momentId, speakerId, onCorrected } = speaker;
  const { t } = useTranslation();
  const toast = useToast();
  const { entries, submit } = useSpeakerCorrectionStore();
  const [key, setKey] = useState(() => findUnanswered(entries, speaker));
  const [isSending, setSending] = useState(false);
  const entry = key === undefined ? undefined : entries[key];

  const isCorrected = entry?.operation?.speaker !== undefined;
  const handleCorrected = useEffectEvent(onCorrected);
  useEffect(() => {
    if (isCorrected) handleCorrected();
  }, [isCorrected]);

  function stateNow(): CorrectionState {
    if (isSending) return 'sending';
    if (!entry || entry.rejected) return 'ready';
    return isSpeakerCorrectionRunning(entry.operation) ? 'running' : 'over';
  }

  return {
    state: stateNow(),
    entry,
    /** Returns whether the service has accepted the correction. */
    async send(
      correction: Omit<SpeakerCorrectionRequest, 'moment_id' | 'speaker_id' | 'idempotency_key'>,
    ): Promise<boolean> {
      const idempotency_key = randomUuid();
      setSending(true);
      setKey(idempotency_key);
      try {
        await submit(runId, {
          ...correction,
          moment_id: momentId,
          speaker_id: speakerId,
          idempotency_key,
        });
        return !useSpeakerCorrectionStore.getState().entries[idempotency_key]?.rejected;
      } catch (failure) {
        // Show no error if the user has cancelled the recording of the voice.
        if (isAbortError(failure)) setKey(undefined);
        else toast(t('common.saveFailed'), 'error');
        return false;
      } finally {
        setSending(false);
      }
    },
  };
}
