import { useId, useState } from 'react';
import { randomUuid } from '#base/random.ts';
import { useTranslation } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { voiceprintReviewApi } from '../review/api.ts';
import type { VoiceprintMergeInput } from '../review/calls.ts';
import { trackVoiceprintHistory } from '../voiceprints/historyStore.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { useVoiceprintStore } from '../voiceprints/store.ts';
import { VoiceMenu } from '../voiceprints/VoiceMenu.tsx';
import { voiceprintName } from '../voiceprints/voiceprintName.ts';
import { mergeBlockReason, needsSelfConfirmation, orderMergePair } from './mergeRules.ts';
import type { VoiceprintChanges } from './useVoiceprintChanges.ts';

interface MergeProps {
  /** Voiceprint from whose menu the user has opened this sheet. */
  voiceprint: Voiceprint;
  changes: VoiceprintChanges;
  onStart: () => void;
  onClose: () => void;
}

/**
 * Merge whose response was lost. A retry must send the same request, because the service may have merged the
 * voiceprints already.
 */
interface PendingMerge {
  partner: Voiceprint;
  request: VoiceprintMergeInput;
}

function mergeRequest(one: Voiceprint, other: Voiceprint): VoiceprintMergeInput {
  const [source, target] = orderMergePair(one, other);
  return {
    source_feature_id: source.feature_id,
    target_feature_id: target.feature_id,
    expected_source_content_revision: source.content_revision!,
    expected_target_content_revision: target.content_revision!,
    idempotency_key: randomUuid(),
  };
}

function MergeSheet({
  voiceprint: chosen,
  changes,
  onStart,
  onClose,
  open,
}: MergeProps & { open: boolean }) {
  const { t } = useTranslation();
  const labelId = useId();
  const voiceprints = useVoiceprintStore((store) => store.items) ?? [];
  // Use the newest known version, because the service refuses a merge of outdated voiceprints.
  const voiceprint =
    voiceprints.find(({ feature_id }) => feature_id === chosen.feature_id) ?? chosen;
  const [partnerId, setPartnerId] = useState<string>();
  const [confirmed, setConfirmed] = useState(false);
  const [pending, setPending] = useState<PendingMerge>();
  const [error, setError] = useState<string>();

  const countOf = (count: number) => t('settings.vpSampleCount', { count });
  const isOwn = voiceprint.subject === 'self';
  const others = voiceprints.filter(({ feature_id }) => feature_id !== voiceprint.feature_id);
  const partners = pending ? [pending.partner] : others;
  const partner = pending?.partner ?? others.find(({ feature_id }) => feature_id === partnerId);
  const asksForConsent = !pending && partner && needsSelfConfirmation(voiceprint, partner);
  const canMerge =
    partner && !mergeBlockReason(voiceprint, partner) && (!asksForConsent || confirmed);

  const merge = (): Promise<unknown> =>
    changes.runAlone(async () => {
      if (!partner) return;
      const attempt = pending ?? { partner, request: mergeRequest(voiceprint, partner) };
      const isSameSession = sessionGuard();
      const { load, remove, upsert } = useVoiceprintStore.getState();
      setPending(attempt);
      setError(undefined);
      onStart();
      try {
        const merged = await voiceprintReviewApi.mergeVoiceprints(attempt.request);
        if (!isSameSession()) return;
        remove(attempt.request.source_feature_id);
        upsert(merged);
        trackVoiceprintHistory(merged.history_reconciliation);
        onClose();
      } catch (failure) {
        if (!isSameSession()) return;
        if (!isRetryableError(failure)) setPending(undefined);
        setError(errorMessage(failure, t('common.saveFailed')));
      }
      await load({ force: true });
    });

  const choose = t(isOwn ? 'voiceprintReview.chooseSource' : 'voiceprintReview.chooseTarget');
  return (
    <FloatingSheet
      open={open}
      onClose={() => !changes.busy && onClose()}
      title={t('voiceprintReview.merge')}
      width="min(26rem, 100%)"
    >
      <div className="grid gap-4 text-sm">
        <p className="text-muted">
          {t(isOwn ? 'voiceprintReview.mergeIntoSelf' : 'voiceprintReview.mergeHelp', {
            name: voiceprintName(voiceprint),
          })}
        </p>
        <div className="grid gap-1.5">
          <span id={labelId} className="vl-label">
            {t(isOwn ? 'voiceprintReview.chooseSource' : 'voiceprintReview.keepTarget')}
          </span>
          <VoiceMenu
            labelId={labelId}
            text={partner ? voiceprintName(partner) : choose}
            value={partner?.feature_id ?? ''}
            disabled={changes.busy || pending !== undefined}
            onChange={(id) => {
              setPartnerId(id);
              setConfirmed(false);
            }}
          >
            {partners.map((each) => {
              const block = mergeBlockReason(voiceprint, each);
              return (
                <DropdownMenu.RadioItem
                  key={each.feature_id}
                  value={each.feature_id}
                  disabled={block !== undefined}
                >
                  <span className="min-w-0">
                    <span className="block truncate">
                      {voiceprintName(each)} · {countOf(each.sample_count)}
                    </span>
                    {block && (
                      <span className="block text-xs text-muted">
                        {t(`voiceprintReview.mergeBlocked.${block}`)}
                      </span>
                    )}
                  </span>
                </DropdownMenu.RadioItem>
              );
            })}
          </VoiceMenu>
        </div>
        {!pending && others.every((each) => mergeBlockReason(voiceprint, each)) && (
          <p className="text-muted">{t('voiceprintReview.noMergeTarget')}</p>
        )}
        {partner && (
          <p>
            {t('voiceprintReview.mergeSummary', {
              name: voiceprintName(isOwn ? voiceprint : partner),
              count: voiceprint.sample_count + partner.sample_count,
            })}
          </p>
        )}
        {asksForConsent && (
          <Checkbox checked={confirmed} onChange={setConfirmed}>
            {t('voiceprintReview.confirmSelfSamples')}
          </Checkbox>
        )}
        {error && <ErrorNotice message={error} />}
        <Button
          className="justify-self-end"
          loading={changes.busy}
          disabled={!pending && !canMerge}
          onClick={() => void merge()}
        >
          {t(pending ? 'common.retry' : 'voiceprintReview.confirmMerge')}
        </Button>
      </div>
    </FloatingSheet>
  );
}

/** Merges two voiceprints of the same person. */
export function VoiceprintMergeSheet({
  voiceprint,
  ...props
}: Omit<MergeProps, 'voiceprint'> & { voiceprint?: Voiceprint }) {
  const open = voiceprint !== undefined;
  const [last, setLast] = useState({ voiceprint, open, number: 0 });
  // Every opening gets a new number, which resets the form and its checkbox.
  if (last.open !== open)
    setLast({
      voiceprint: voiceprint ?? last.voiceprint,
      open,
      number: open ? last.number + 1 : last.number,
    });
  if (!last.voiceprint) return null;
  return <MergeSheet key={last.number} {...props} voiceprint={last.voiceprint} open={open} />;
}
