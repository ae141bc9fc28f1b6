import { useEffect, useState } from 'react';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { useTranslation } from '#texts/texts.ts';
import { FolderOpenIcon } from '#ui/icons/icons.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { RowButton } from '../RowButton.tsx';
import { SettingsRow } from '../SettingsRow.tsx';

/** Where the desktop application keeps recordings; nothing elsewhere. */
export function RecordingFolderRow() {
  const { t } = useTranslation();
  const reportFailure = useErrorToast();
  const [recordings] = useState(getLocalRecordingStore);
  const [folder, setFolder] = useState('');
  const [unreadable, setUnreadable] = useState(false);

  useEffect(() => {
    let shown = true;
    recordings?.getSettings().then(
      ({ directory }) => shown && setFolder((chosen) => chosen || directory),
      () => shown && setUnreadable(true),
    );
    return () => void (shown = false);
  }, [recordings]);

  if (!recordings) return null;

  const choose = async () => {
    try {
      const { directory } = await recordings.chooseDirectory();
      if (!directory) throw new Error('No folder was chosen');
      setFolder(directory);
      setUnreadable(false);
    } catch (failure) {
      reportFailure(failure, undefined, { message: t('settings.recordingStorageChangeFailed') });
    }
  };

  return (
    <SettingsRow
      icon={FolderOpenIcon}
      label={t('settings.recordingStorage')}
      mono={folder !== ''}
      value={
        folder ? (
          <span title={folder}>{folder}</span>
        ) : (
          t(unreadable ? 'settings.recordingStorageReadFailed' : 'common.loading')
        )
      }
      action={<RowButton onClick={choose}>{t('settings.recordingStorageChange')}</RowButton>}
    />
  );
}
