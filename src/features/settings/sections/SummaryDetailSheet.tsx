/*
 * Keeps the chosen length as a draft while the user compares samples, and writes it to the
 * recorder store on saving. The picker changes only the draft, so closing the sheet without saving
 * leaves the store as it was.
 */
import { useState } from 'react';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { SummaryDetailPicker } from './SummaryDetailPicker.tsx';

/** Lets the user choose the length of summaries. The choice is stored only after a confirmation. */
export function SummaryDetailSheet({ onContinue }: { onContinue: () => void }) {
  const { t } = useTranslation();
  const [confirm, dialog] = useConfirm();
  // `getState` reads without subscribing, so a change in the store alone doesn't render the sheet
  // again.
  const { summaryDetailLevel, setSummaryDetailLevel } = useRecorderStore.getState();
  const [chosen, setChosen] = useState(summaryDetailLevel);

  async function save(): Promise<void> {
    // An unchanged level needs neither a question nor a write, and saving goes straight on to
    // `onContinue`.
    if (chosen !== summaryDetailLevel) {
      const confirmed = await confirm({
        title: t('record.summaryDetail.saveTitle'),
        description: t('record.summaryDetail.saveDescription'),
        confirmLabel: t('common.save'),
      });
      // After a refusal the sheet stays open with the draft intact.
      if (!confirmed) return;
      setSummaryDetailLevel(chosen);
    }
    onContinue();
  }

  return (
    <div className="grid gap-5">
      <SummaryDetailPicker value={chosen} onChange={setChosen} />
      <footer className="vl-sheet-foot flex justify-end">
        <Button onClick={save}>{t('common.save')}</Button>
      </footer>
      {dialog}
    </div>
  );
}
