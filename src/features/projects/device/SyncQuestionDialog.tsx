import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { ConfirmDialog } from '#ui/sheet/ConfirmDialog.tsx';
import { useDesktopProjectStore } from './desktopProjectStore.ts';
import { useFolderSyncs } from './folderSyncs.ts';

/**
 * Asks the user before a sync uploads or deletes many files. If the user leaves the page, the sync still waits for an
 * answer.
 */
export function SyncQuestionDialog({ projectId }: { projectId: string }) {
  const { t } = useTranslation();
  const folder = useDesktopProjectStore(({ bindings }) => bindings[projectId]?.folderName);
  const question = useFolderSyncs(({ syncs }) => syncs[projectId]?.question);
  // Keep the last question, because the dialog shows it while it closes.
  const [shown, setShown] = useState(question);
  if (question && question !== shown) setShown(question);
  if (!shown) return null;

  const { doubt, count } = shown;
  return (
    <ConfirmDialog
      key={doubt}
      open={question !== undefined}
      title={t(`projects.cloud.${doubt}.title`, { count, folder })}
      description={t(`projects.cloud.${doubt}.description`, { count, folder })}
      confirmLabel={t(`projects.cloud.${doubt}.confirm`)}
      // Reading a large folder takes time, so the question may open just as the user presses Enter.
      danger
      onConfirm={() => question?.answer(true)}
      onCancel={() => question?.answer(false)}
    />
  );
}
