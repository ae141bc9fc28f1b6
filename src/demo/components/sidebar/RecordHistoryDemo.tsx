/*
 * Keeps three sample recordings in component state and renders them as sidebar history rows that
 * can be deleted and restored. A row's delete action runs `remove`, which waits for the dialog
 * from `useConfirm` and drops the row from `moments` only after a yes. The restore button appears
 * as soon as the list is shorter than the sample array, and puts that array back. Nothing is
 * stored outside the component, so a remount also starts with the full list.
 */
import { useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { AllHistoryLink } from '#shell/sidebar/recordings/AllHistoryLink.tsx';
import { RecordingHistoryRow } from '#shell/sidebar/recordings/RecordingHistoryRow.tsx';
import { Button } from '#ui/base/Button.tsx';
import { useFocusBesideRemoved } from '#ui/list/useFocusBesideRemoved.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { sampleMoment } from '../../sampleMoment.ts';

const recordHistorySamples = [
  sampleMoment({ id: 1, title: '本周产品讨论' }),
  sampleMoment({ id: 2, title: '导入的访谈录音', type: 'file' }),
  sampleMoment({ id: 3, title: '正在录音 · 受保护', status: 'processing' }),
];
/**
 * Must equal the id of one sample: the row with this id is the one that gets `recordingProtected`,
 * here the third.
 */
const recordingId = 3;

/** Shows how the sidebar lists the latest recordings. */
export function RecordHistoryDemo() {
  const { t } = useTranslation();
  const section = useRef<HTMLElement>(null);
  useFocusBesideRemoved(section);
  const [moments, setMoments] = useState(recordHistorySamples);
  const [confirm, dialog] = useConfirm();

  async function remove(id: number, title: string) {
    const isConfirmed = await confirm({
      title: t('timeline.deleteTitle', { title }),
      description: t('timeline.deleteHint'),
      confirmLabel: t('common.delete'),
      danger: true,
    });
    // The updater form filters the list as it is after the dialog has closed, not as it was when
    // the dialog opened. Confirming id 1 leaves 2 and 3; a refusal changes nothing.
    if (isConfirmed) setMoments((current) => current.filter((moment) => moment.id !== id));
  }

  return (
    <section ref={section}>
      <h3 className="flex h-8 items-center px-2 text-xs font-medium text-muted">
        {t('ui2.shellPages.home.recentTitle')}
      </h3>
      <ul className="flex flex-col gap-px">
        {moments.map((moment) => (
          <RecordingHistoryRow
            key={moment.id}
            moment={moment}
            title={moment.title}
            to="#sidebar"
            recordingProtected={moment.id === recordingId}
            onDelete={() => void remove(moment.id, moment.title)}
          />
        ))}
      </ul>
      {moments.length < recordHistorySamples.length && (
        <Button variant="ghost" size="sm" onClick={() => setMoments(recordHistorySamples)}>
          恢复示例记录
        </Button>
      )}
      <AllHistoryLink to="#sidebar" />
      {dialog}
    </section>
  );
}
