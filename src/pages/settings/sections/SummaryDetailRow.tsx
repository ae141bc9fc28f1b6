/*
 * Shows the summary detail level in a settings row whose button opens a sheet for it. The level
 * comes from the recorder store, while whether the sheet is open is known to this component alone.
 */
import { lazy, Suspense, useState } from 'react';
import { loadWithChunkReload } from '#app/chunkReload.ts';
import { useRecorderStore } from '#recording/recorderStore.ts';
import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';
import { ChevronRightIcon, FileSlidersIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { SettingsRow } from '../SettingsRow.tsx';

/**
 * Stands outside the component, since a lazy component made during a render would be a new type
 * each time and lose its state. React keeps the loaded module, so later openings do not import it
 * again.
 */
const SummaryDetailSheet = lazy(() =>
  loadWithChunkReload('summary-detail', () => import('./SummaryDetailSheet.tsx')),
);

export function SummaryDetailRow() {
  const { t } = useTranslation();
  const level = useRecorderStore((recorder) => recorder.summaryDetailLevel);
  // Falls back to false in two ways: the sheet is closed, or its content calls onContinue.
  const [open, setOpen] = useState(false);
  return (
    <>
      <SettingsRow
        icon={FileSlidersIcon}
        label={t('record.summaryDetail.label')}
        value={t(`record.summaryDetail.${level}`)}
        action={
          <Button
            variant="ghost"
            size="sm"
            className="-mr-3"
            aria-haspopup="dialog"
            onClick={() => setOpen(true)}
          >
            {t('common.edit')}
            <ChevronRightIcon size={14} />
          </Button>
        }
      />
      <FloatingSheet
        open={open}
        onClose={() => setOpen(false)}
        title={t('record.summaryDetail.label')}
        width={560}
        className="max-h-full"
      >
        <Suspense fallback={<div className="h-96" />}>
          <SummaryDetailSheet onContinue={() => setOpen(false)} />
        </Suspense>
      </FloatingSheet>
    </>
  );
}
