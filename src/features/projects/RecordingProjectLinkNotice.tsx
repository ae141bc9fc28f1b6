import { useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useRecordingLinkFailures } from './recordingLinks.ts';
import { linkKey } from './storedLinks.ts';

/** Shows a toast for each recording that couldn't be added to its project, with a button to retry if that can help. */
export function RecordingProjectLinkNotice() {
  const { t } = useTranslation();
  const show = useToast();
  const { failed, retry } = useRecordingLinkFailures();
  /** Functions that dismiss the shown toasts, by the key of the recording's link. */
  const dismissals = useRef(new Map<string, () => void>());

  const updateToasts = useEffectEvent(() => {
    const keys = new Set(failed.map(linkKey));
    for (const [key, dismiss] of dismissals.current) {
      if (keys.has(key)) continue;
      dismiss();
      dismissals.current.delete(key);
    }
    for (const link of failed) {
      const key = linkKey(link);
      if (dismissals.current.has(key)) continue;
      const tryAgain = () => {
        dismissals.current.delete(key);
        retry();
      };
      const { name } = link.project;
      if (link.isRefused) {
        const message = t('ui2.shell.meeting.linkRefused', { name });
        dismissals.current.set(key, show(message, 'warning', { persistent: true }));
        continue;
      }
      const message = t('ui2.shell.meeting.linkFailed', { name });
      const options = { persistent: true, action: { label: t('common.retry'), onClick: tryAgain } };
      dismissals.current.set(key, show(message, 'warning', options));
    }
  });
  useEffect(() => updateToasts(), [failed]);
  return null;
}
