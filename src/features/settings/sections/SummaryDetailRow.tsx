import { useState } from 'react';
import { lazyPart, type StandInProps } from '#ui/page/lazyPart.tsx';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { useTranslation } from '#texts/texts.ts';
import { ChevronRightIcon, FileSlidersIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { RowButton } from '../RowButton.tsx';
import { SettingsRow } from '../SettingsRow.tsx';

/**
 * Keeps a fixed height, so the sheet has a body even while there is nothing to show. `!!` makes a
 * boolean of the failure, because React would print a falsy value such as 0.
 */
const StandIn = ({ failure, onRetry }: StandInProps) => (
  <div className="h-96">{!!failure && <LoadFailedView cause={failure} onRetry={onRetry} />}</div>
);

/**
 * The dynamic import lets a bundler split off the sheet's code. The module has a named export, so
 * the loader picks it out.
 */
const SummaryDetailSheet = lazyPart(
  'summary-detail',
  async () => (await import('./SummaryDetailSheet.tsx')).SummaryDetailSheet,
  StandIn,
);

export function SummaryDetailRow() {
  const { t } = useTranslation();
  const level = useRecorderStore((recorder) => recorder.summaryDetailLevel);
  const [open, setOpen] = useState(false);
  return (
    <>
      <SettingsRow
        icon={FileSlidersIcon}
        label={t('record.summaryDetail.label')}
        value={t(`record.summaryDetail.${level}`)}
        action={
          <RowButton aria-haspopup="dialog" onClick={() => setOpen(true)}>
            {t('common.edit')}
            <ChevronRightIcon size={14} />
          </RowButton>
        }
      />
      <FloatingSheet
        open={open}
        onClose={() => setOpen(false)}
        title={t('record.summaryDetail.label')}
        width={560}
        className="max-h-full"
      >
        <SummaryDetailSheet onContinue={() => setOpen(false)} />
      </FloatingSheet>
    </>
  );
}
