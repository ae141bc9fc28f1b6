/*
 * Puts together the recording settings: a card of preferences, followed by the voiceprint and
 * hotword sections. The card holds the level of summary detail, which comes from the recorder
 * store and is edited in a sheet, and the recording folder, which comes from the desktop host and
 * drops out where that host has no recording store. The rows share no state, so the panel only
 * arranges them.
 */
import { useState } from 'react';
import { HotwordSection } from '#features/personal/hotwords/HotwordSection.tsx';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { VoiceprintSection } from '#features/speakers/voiceprints/VoiceprintSection.tsx';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { ChevronRightIcon, FileSlidersIcon, FolderOpenIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { RowButton } from '../RowButton.tsx';
import { SettingsCard } from '../SettingsCard.tsx';
import { SettingsRow } from '../SettingsRow.tsx';
import { SummaryDetailSheet } from './SummaryDetailSheet.tsx';

/** Shows the folder in which the desktop application stores recordings. In a browser or on a phone, shows nothing. */
function RecordingFolderRow() {
  const { t } = useTranslation();
  // The function itself is passed, not its result: React calls it once on mount, and the row keeps
  // that store object.
  const [recordings] = useState(getLocalRecordingStore);
  const { save } = useSaving();
  const folder = useLoaded(
    recordings && 'folder',
    async () => (await recordings!.getSettings()).directory,
  );
  // Must stay below the hooks, which have to run on each render. It also lets the code after it
  // use `recordings` without a null check.
  if (!recordings) return null;

  const choose = () =>
    save(async () => {
      const { directory } = await recordings.chooseDirectory();
      // Without a directory there is nothing to show, so this becomes a failure of the save, which
      // was given the text for it.
      if (!directory) throw new Error('No folder was chosen');
      folder.replace(directory);
    }, t('settings.recordingStorageChangeFailed'));

  let value = <>{t('common.loading')}</>;
  // Three states are told apart here: a folder, a failed read with a retry, and otherwise the
  // loading text set above.
  if (folder.value) value = <span data-tooltip={folder.value}>{folder.value}</span>;
  else if (folder.error !== undefined) {
    const message = t('settings.recordingStorageReadFailed');
    value = <ErrorNotice message={message} onRetry={folder.reload} />;
  }
  return (
    <SettingsRow
      icon={FolderOpenIcon}
      label={t('settings.recordingStorage')}
      mono={Boolean(folder.value)}
      value={value}
      action={<RowButton onClick={choose}>{t('settings.recordingStorageChange')}</RowButton>}
    />
  );
}

/**
 * The sheet gets no level from here and returns none. It works on the recorder store, to which
 * this row is subscribed, so a newly stored level appears in the row by itself. `onContinue` and
 * `onClose` both just close the sheet.
 */
function SummaryDetailRow() {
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

export function RecordingPanel() {
  const { t } = useTranslation();
  return (
    <>
      <PageSection title={t('settings.preferences')}>
        <SettingsCard>
          <SummaryDetailRow />
          <RecordingFolderRow />
        </SettingsCard>
      </PageSection>
      <VoiceprintSection />
      <HotwordSection />
    </>
  );
}
