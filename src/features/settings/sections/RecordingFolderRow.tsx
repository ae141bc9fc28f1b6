/*
 * Shows the folder for recordings and lets the user choose another one through the recording store
 * of the desktop host. A chosen folder is put straight into the loaded value, so the row changes
 * without reading the settings again.
 */
import { useState } from 'react';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { useTranslation } from '#texts/texts.ts';
import { FolderOpenIcon } from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { RowButton } from '../RowButton.tsx';
import { SettingsRow } from '../SettingsRow.tsx';

/** Where the desktop application keeps recordings; nothing elsewhere. */
export function RecordingFolderRow() {
  const { t } = useTranslation();
  const [recordings] = useState(getLocalRecordingStore);
  const { save } = useSaving();
  // The loader's `!` relies on the loader not running while the key is falsy, which is the case
  // without a store.
  const folder = useLoaded(
    recordings && 'folder',
    async () => (await recordings!.getSettings()).directory,
  );
  if (!recordings) return null;

  const choose = () =>
    save(async () => {
      const { directory } = await recordings.chooseDirectory();
      // Throwing ends the action before `replace`, so the row keeps the old folder.
      if (!directory) throw new Error('No folder was chosen');
      folder.replace(directory);
    }, t('settings.recordingStorageChangeFailed'));

  let value = <>{t('common.loading')}</>;
  // The folder is tested before the error, so a known folder wins if both are set.
  if (folder.value) value = <span title={folder.value}>{folder.value}</span>;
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
