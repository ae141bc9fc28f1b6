/*
 * Chooses what the summary tab shows for the moment that is open in the moment store. During
 * processing, a live preview or a placeholder is shown. Afterwards, an error stands above a
 * summary that still has content, or takes the place of the offer to generate one. The preview is
 * built from the recorder store and from the live fields of the moment. A callback that is
 * undefined removes the button that would call it.
 */
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { SummarySkeleton } from '#features/summary/SummarySkeleton.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { AsyncButton } from '#ui/base/AsyncButton.tsx';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { FileTextIcon, WandSparklesIcon } from '#ui/icons/icons.ts';
import { useMomentStore } from '../../momentStore.ts';
import { hasSummaryContent, summaryBodyUnavailable } from '../rules/content.ts';
import {
  hasLiveSummaryBegun,
  momentLiveSummaryPreview,
  recordedSummaryForMoment,
} from '../rules/liveSummary.ts';
import { canGenerateMomentSummary } from '../rules/summaryActions.ts';
import { PastLiveSummary } from './PastLiveSummary.tsx';
import { SummaryDocumentView, type SummaryDocumentViewProps } from './SummaryDocumentView.tsx';
import { SummaryFailure } from './SummaryFailure.tsx';
import { useSummaryLanguage } from './useSummaryLanguage.ts';

interface MomentSummaryBodyProps extends Omit<SummaryDocumentViewProps, 'detail' | 'languages'> {
  /** Set when the page already shows the progress of the processing. */
  progressShown: boolean;
  processing: boolean;
  /** Undefined if the user may not generate a summary. */
  onGenerate?: () => Promise<void>;
  onRegenerate?: () => Promise<void>;
  onJumpToSegment: (segmentId: string) => void;
}

function BodyUnavailable({ onRegenerate }: { onRegenerate?: () => Promise<void> }) {
  const { t } = useTranslation();
  return (
    <output className="mb-5 block">
      <Notice
        action={
          onRegenerate && (
            <AsyncButton size="sm" variant="outline" onClick={onRegenerate}>
              <WandSparklesIcon size={14} />
              {t('detail.regenerateSummary')}
            </AsyncButton>
          )
        }
      >
        {t('detail.summaryBodyUnavailable')}
      </Notice>
    </output>
  );
}

/**
 * If the moment can be summarized but the user may not do it, only the title appears, because a
 * hint about generating would lead nowhere. A moment that can't be summarized gets the other hint
 * and no button.
 */
function NoSummary({ detail, onGenerate }: { detail: MomentDetail; onGenerate?: () => void }) {
  const { t } = useTranslation();
  const canGenerate = canGenerateMomentSummary(detail);
  if (canGenerate && !onGenerate)
    return <EmptyState icon={FileTextIcon} title={t('detail.noSummary')} />;
  return (
    <EmptyState
      icon={FileTextIcon}
      title={t('detail.noSummary')}
      hint={t(canGenerate ? 'detail.noSummaryHint' : 'detail.attachmentOnlyHint')}
      action={canGenerate && <Button onClick={onGenerate}>{t('detail.generate')}</Button>}
    />
  );
}

/** Shows the summary tab of the open moment: the summary, its progress, an error, or an offer to generate a summary. */
export function MomentSummaryBody(props: MomentSummaryBodyProps) {
  const detail = useMomentStore(({ currentDetail }) => currentDetail);
  return detail ? <SummaryOfMoment {...props} detail={detail} /> : null;
}

/**
 * Separate from MomentSummaryBody because the hooks here need a loaded moment, and hooks can't be
 * called after an early return.
 */
function SummaryOfMoment({
  detail,
  progressShown,
  processing,
  onGenerate,
  onRegenerate,
  onJumpToSegment,
  ...view
}: MomentSummaryBodyProps & { detail: MomentDetail }) {
  const languages = useSummaryLanguage(detail);
  const { moment, live_summary_markdown, live_summary_snapshot } = detail;
  const recorded = useRecorderStore((recorder) => recordedSummaryForMoment(recorder, moment.id));
  const preview = momentLiveSummaryPreview(recorded, live_summary_markdown, live_summary_snapshot);
  const live = preview && <PastLiveSummary summary={preview} onJumpToSegment={onJumpToSegment} />;
  // Without a preview, nothing is shown if the page already displays the progress, so that the
  // user doesn't see two signs of the same work.
  if (processing) return live ?? (progressShown ? null : <SummarySkeleton />);

  // The failed status is checked first, so a failed moment whose summary body is also unavailable
  // shows one message, with the retry button.
  const failure =
    moment.status === 'failed' ? (
      <SummaryFailure failure={moment.processing_error} onRetry={onGenerate} />
    ) : summaryBodyUnavailable(detail) ? (
      <BodyUnavailable onRegenerate={onRegenerate} />
    ) : undefined;
  // Without summary content, the live summary stays visible above the error or the empty state,
  // but only if the recorder store has one that has begun. A preview from the moment's own fields
  // isn't enough here.
  return hasSummaryContent(detail) ? (
    <>
      {failure}
      <SummaryDocumentView {...view} detail={detail} languages={languages} />
    </>
  ) : (
    <>
      {recorded && hasLiveSummaryBegun(recorded) && live}
      {failure ?? <NoSummary detail={detail} onGenerate={onGenerate} />}
    </>
  );
}
