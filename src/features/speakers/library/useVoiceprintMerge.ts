/*
 * Merges two voiceprints through the review API and keeps the store in line with the result.
 * `merge` runs inside `changes.runAlone`, which it shares with the other voiceprint changes. It
 * picks a new or pending request, sends it, then updates the store or sets `error`. `pending`
 * outlives a failed attempt only if the failure is retryable, and `pendingPartner` tells the view
 * whom that attempt concerns.
 */
import { useState } from 'react';
import { randomUuid } from '#base/random.ts';
import { t } from '#i18n/texts.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { voiceprintReviewApi } from '../review/api.ts';
import type { VoiceprintMergeInput } from '../review/calls.ts';
import { trackVoiceprintHistory } from '../voiceprints/historyStore.ts';
import { useVoiceprintStore } from '../voiceprints/store.ts';
import { orderMergePair } from './mergeRules.ts';
import type { VoiceprintChanges } from './useVoiceprintChanges.ts';

/**
 * Merge whose response was lost. A retry must send the same request, because the service may have merged the
 * voiceprints already.
 */
interface PendingMerge {
  partner: Voiceprint;
  request: VoiceprintMergeInput;
}

export interface MergeOptions {
  changes: VoiceprintChanges;
  onStart: () => void;
  /** Called when the voiceprints have been merged. */
  onClose: () => void;
}

function mergeRequest(one: Voiceprint, other: Voiceprint): VoiceprintMergeInput {
  // The order matters: the source voiceprint leaves the store after the merge, and the target's id
  // remains.
  const [source, target] = orderMergePair(one, other);
  return {
    source_feature_id: source.feature_id,
    target_feature_id: target.feature_id,
    expected_source_content_revision: source.content_revision!,
    expected_target_content_revision: target.content_revision!,
    idempotency_key: randomUuid(),
  };
}

/** Merges a voiceprint with another one of the same person, and keeps the request for a retry. */
export function useVoiceprintMerge(
  voiceprint: Voiceprint,
  { changes, onStart, onClose }: MergeOptions,
) {
  const [pending, setPending] = useState<PendingMerge>();
  const [error, setError] = useState<string>();

  const merge = (partner: Voiceprint): Promise<unknown> =>
    changes.runAlone(async () => {
      // A pending request wins over the argument: if a merge with A is pending, `merge(B)` sends
      // A's request again, with its old key and revisions.
      const attempt = pending ?? { partner, request: mergeRequest(voiceprint, partner) };
      const isSameSession = sessionGuard();
      const { load, remove, upsert } = useVoiceprintStore.getState();
      setPending(attempt);
      setError(undefined);
      onStart();
      try {
        const merged = await voiceprintReviewApi.mergeVoiceprints(attempt.request);
        // After a change of account, neither the store nor the state of this hook may be touched,
        // so the final load is skipped too.
        if (!isSameSession()) return;
        remove(attempt.request.source_feature_id);
        upsert(merged);
        trackVoiceprintHistory(merged.history_reconciliation);
        onClose();
      } catch (failure) {
        if (!isSameSession()) return;
        // A final failure drops the request, so the next attempt gets a new key and reads the
        // revisions again.
        if (!isRetryableError(failure)) setPending(undefined);
        setError(errorMessage(failure, t('common.saveFailed')));
      }
      // Reached after success and after failure, because the `catch` block doesn't rethrow.
      await load({ force: true });
    });

  return { merge, error, pendingPartner: pending?.partner };
}
