/*
 * Joins the recording that has not been opened yet with the loaded moments, and renders a text and
 * a link once its moment is among them. From then on an effect dismisses the toast, so that the
 * two don't announce the same recording.
 */
import { useEffect } from 'react';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { CheckIcon } from '#ui/icons/icons.ts';
import { useUnopenedRecording } from './unopenedRecording.ts';
import { ViewMomentButton } from './ViewMomentButton.tsx';

/** Shows a link to the last recording until the user opens it or records again. */
export function SavedRecordingNotice() {
  const { t } = useTranslation();
  const { momentId, dismissToast } = useUnopenedRecording();
  const isThere = useMomentStore(({ moments }) => moments.some(({ id }) => id === momentId));
  useEffect(() => {
    if (isThere) dismissToast?.();
  }, [isThere, dismissToast]);
  // The check for undefined also narrows the id to the number that the button needs.
  if (momentId === undefined || !isThere) return null;
  return (
    <div className="flex items-center gap-1.5 text-sm font-medium">
      <CheckIcon size={16} className="shrink-0 text-accent" />
      <span className="min-w-0">{t('record.savedToast')}</span>
      <ViewMomentButton momentId={momentId} />
    </div>
  );
}
