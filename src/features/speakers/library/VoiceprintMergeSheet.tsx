/*
 * Lets the user pick a second voiceprint and merge it with the one for which the sheet was opened.
 * The sheet takes the current voiceprints from the store and passes them to the form, which holds
 * the picked id and the consent. The same block rule disables menu items and the merge button, and
 * the hook performs the merge and reports a partner whose merge is still unsettled.
 */
import { useId, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useVoiceprintStore } from '../voiceprints/store.ts';
import { VoiceMenu } from '../voiceprints/VoiceMenu.tsx';
import { voiceprintName } from '../voiceprints/voiceprintName.ts';
import { mergeBlockReason, needsSelfConfirmation } from './mergeRules.ts';
import { type MergeOptions, useVoiceprintMerge } from './useVoiceprintMerge.ts';

/**
 * The two roles differ: `voiceprint` is the one for which the sheet is open, `partner` a candidate
 * from the menu.
 */
interface MergePair {
  voiceprint: Voiceprint;
  partner: Voiceprint;
}

/** Shows a voiceprint in the menu, with the reason if it can't be merged. */
function PartnerItem({ voiceprint, partner }: MergePair) {
  const { t } = useTranslation();
  // The reason is also the last part of a text key, so a new reason needs a text under
  // `voiceprintReview.mergeBlocked`.
  const block = mergeBlockReason(voiceprint, partner);
  return (
    <DropdownMenu.RadioItem value={partner.feature_id} disabled={block !== undefined}>
      <span className="min-w-0">
        <span className="block truncate">
          {voiceprintName(partner)} · {t('settings.vpSampleCount', { count: partner.sample_count })}
        </span>
        {block && (
          <span className="block text-xs text-muted">
            {t(`voiceprintReview.mergeBlocked.${block}`)}
          </span>
        )}
      </span>
    </DropdownMenu.RadioItem>
  );
}

/** The user's own voiceprint always remains, so the user chooses the one that is added to it. */
const texts = {
  self: {
    help: 'voiceprintReview.mergeIntoSelf',
    label: 'voiceprintReview.chooseSource',
    choose: 'voiceprintReview.chooseSource',
  },
  other: {
    help: 'voiceprintReview.mergeHelp',
    label: 'voiceprintReview.keepTarget',
    choose: 'voiceprintReview.chooseTarget',
  },
} as const;

interface MergeFormProps extends MergeOptions {
  voiceprint: Voiceprint;
  /**
   * Must not contain `voiceprint` itself, which the sheet filters out by id.
   */
  others: readonly Voiceprint[];
}

/**
 * The sheet sets the voiceprint's id as `key`, so the picked partner and the consent start afresh
 * for another voiceprint.
 */
function MergeForm({ voiceprint, others, ...options }: MergeFormProps) {
  const { t } = useTranslation();
  const labelId = useId();
  const { merge, error, pendingPartner } = useVoiceprintMerge(voiceprint, options);
  // Keeps just the id, so each render looks up the newest version of the partner. If it disappears
  // from `others`, the form again has no partner.
  const [partnerId, setPartnerId] = useState<string>();
  const [confirmed, setConfirmed] = useState(false);
  const { busy } = options.changes;
  // Decides which voiceprint the summary names as the result: the user's own if the sheet was
  // opened for it, otherwise the partner. With 3 and 2 samples, the summary gives a count of 5.
  const isOwn = voiceprint.subject === 'self';
  const { help, label, choose } = texts[isOwn ? 'self' : 'other'];

  // After a lost response, only the same merge can be repeated, so the partner can't change.
  const partner = pendingPartner ?? others.find(({ feature_id }) => feature_id === partnerId);
  // A pending merge doesn't ask again, because the user has already started it.
  const asksForConsent = !pendingPartner && partner && needsSelfConfirmation(voiceprint, partner);
  // Applies to a first attempt. The button skips this check while a partner is pending, so that
  // neither the block rules nor the checkbox can prevent the retry.
  const canMerge =
    partner && !mergeBlockReason(voiceprint, partner) && (!asksForConsent || confirmed);
  // `every` is also true for an empty list, so the hint about missing merge targets appears when
  // there are no other voiceprints at all.
  return (
    <div className="grid gap-4 text-sm">
      <p className="text-muted">{t(help, { name: voiceprintName(voiceprint) })}</p>
      <div className="grid gap-1.5">
        <span id={labelId} className="vl-label">
          {t(label)}
        </span>
        <VoiceMenu
          labelId={labelId}
          text={partner ? voiceprintName(partner) : t(choose)}
          value={partner?.feature_id ?? ''}
          disabled={busy || pendingPartner !== undefined}
          onChange={(id) => {
            setPartnerId(id);
            // Consent given for one partner must not count for the next.
            setConfirmed(false);
          }}
        >
          {others.map((each) => (
            <PartnerItem key={each.feature_id} voiceprint={voiceprint} partner={each} />
          ))}
        </VoiceMenu>
      </div>
      {!pendingPartner && others.every((each) => mergeBlockReason(voiceprint, each)) && (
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
        loading={busy}
        disabled={!pendingPartner && !canMerge}
        onClick={() => partner && void merge(partner)}
      >
        {t(pendingPartner ? 'common.retry' : 'voiceprintReview.confirmMerge')}
      </Button>
    </div>
  );
}

/** Merges two voiceprints of the same person. `voiceprint` is the one from whose menu the user has opened the sheet. */
export function VoiceprintMergeSheet({
  voiceprint: chosen,
  ...options
}: MergeOptions & { voiceprint?: Voiceprint }) {
  const { t } = useTranslation();
  // Until the store has items, the form falls back to `chosen` and offers no partners.
  const voiceprints = useVoiceprintStore((store) => store.items) ?? [];
  const isChosen = ({ feature_id }: Voiceprint) => feature_id === chosen?.feature_id;
  // While a change is running, a request to close is ignored, so the form stays to show an error
  // or the retry.
  return (
    <FloatingSheet
      open={chosen !== undefined}
      onClose={() => !options.changes.busy && options.onClose()}
      title={t('voiceprintReview.merge')}
      width="min(26rem, 100%)"
    >
      {chosen && (
        <MergeForm
          key={chosen.feature_id}
          {...options}
          // Use the newest known version, because the service refuses a merge of outdated voiceprints.
          voiceprint={voiceprints.find(isChosen) ?? chosen}
          others={voiceprints.filter((each) => !isChosen(each))}
        />
      )}
    </FloatingSheet>
  );
}
